#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "platform/assets/TextLines.h"

namespace platform {

enum class ContentKind { Template, Picture, Sound, Text, Clip, Animator, Figure, Effect, Config, Scene };

/// The name of something authored, as a member of a component or record. It reads like a text; its kind lets the
/// content check find names that lead nowhere, by file and line.
template <ContentKind Kind>
struct ContentName : std::string {
    using std::string::string;
    ContentName(std::string name) : std::string(std::move(name)) {}
};
using TemplateName = ContentName<ContentKind::Template>;   // "battle/Tile": content/templates/battle/Tile.xml
using PictureName = ContentName<ContentKind::Picture>;
using SoundName = ContentName<ContentKind::Sound>;
using TextName = ContentName<ContentKind::Text>;   // a term of the language table
using ClipName = ContentName<ContentKind::Clip>;
using AnimatorName = ContentName<ContentKind::Animator>;
using FigureName = ContentName<ContentKind::Figure>;
using EffectName = ContentName<ContentKind::Effect>;
using SceneName = ContentName<ContentKind::Scene>;   // "World1/3": a picture of content/scenes/World1.scene
using ConfigName = ContentName<ContentKind::Config>;

/// Where a name was written.
struct ContentMention {
    ContentKind Kind;
    std::string Name;
    TextPlace Place;
};

}   // namespace platform
