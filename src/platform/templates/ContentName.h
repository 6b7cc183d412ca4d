/*
 * Makes the content names of `base` usable in `platform` without their namespace, and adds the
 * record in which Filling::Mention notes a name with its kind and place.
 */
#pragma once
#include "base/ContentName.h"
#include "platform/assets/TextLines.h"

namespace platform {

using base::AnimatorName;
using base::ClipName;
using base::ConfigName;
using base::ContentKind;
using base::ContentName;
using base::EffectName;
using base::FigureName;
using base::PictureName;
using base::SceneName;
using base::SoundName;
using base::StyleName;
using base::TemplateName;
using base::TextName;

/// Where a name was written.
struct ContentMention {
    ContentKind Kind;
    std::string Name;
    TextPlace Place;
};

}   // namespace platform
