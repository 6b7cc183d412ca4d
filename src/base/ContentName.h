#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace base {

enum class ContentKind {
    Template,
    Picture,
    Sound,
    Text,
    Clip,
    Animator,
    Figure,
    Effect,
    Config,
    Scene,
    Style,
    Bus,
    World,
    Dungeon,
    Room,
    Message
};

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
using BusName = ContentName<ContentKind::Bus>;       // of Audio.h
using StyleName = ContentName<ContentKind::Style>;   // of content/ui/styles.json
// Records of the tables, by their ids
using WorldName = ContentName<ContentKind::World>;
using DungeonName = ContentName<ContentKind::Dungeon>;
using RoomName = ContentName<ContentKind::Room>;
using MessageName = ContentName<ContentKind::Message>;

/// Notes what authored JSON mentions and which files were read as their type, as long as it lives. The content check
/// has one while it starts the game's services; the game itself has none, and pays nothing.
class ContentNotes {
public:
    struct Mention {
        ContentKind Kind;
        // Interned, as there are thousands of the same.
        std::string_view Name, File;
        int Line;
    };

    ContentNotes() noexcept : _outer(std::exchange(_current, this)) {}
    ~ContentNotes() { _current = _outer; }
    ContentNotes(const ContentNotes&) = delete;

    std::vector<Mention> Mentions;
    std::vector<std::string> FilesRead;

    static ContentNotes* Current() noexcept { return _current; }

private:
    inline static thread_local ContentNotes* _current = nullptr;
    ContentNotes* _outer;
};

}   // namespace base
