#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/ContentName.h"
#include "base/Object.h"
#include "meta/Enums.h"
#include "meta/worlds/DungeonTemplate.h"

namespace meta {

class IWorldModel;

class IDungeonModel : public virtual Object {
public:
    virtual const DungeonDef& Def() const = 0;
    virtual const DungeonTemplate& Template() const = 0;
    virtual IWorldModel& World() const = 0;
    virtual bool Open() const = 0;
    virtual bool Passed() const = 0;
    virtual int ThroughNumber() const = 0;
    virtual std::optional<int> MinTurnsMade() const = 0;   // none: never passed
    virtual int MaxLevelsCompleted() const = 0;

    bool BattleTutorialDungeon() const { return Def().Id == "TutorialDungeon0"; }
    bool IsFirstDungeon() const { return Def().Id == "Dungeon0.1"; }
    int FloorsCount() const { return static_cast<int>(Template().Floors.size()); }
    int GetPassSoftDrop(bool isFirstPass) const {
        return isFirstPass ? Def().FirstPassSoftDrop : Def().OtherPassSoftDrop;
    }
    int CardRewardForPass() const {
        return Passed() ? Def().OtherPassCardDrop
                        : Def().FirstPassCardDrop + static_cast<int>(Def().FirstPassCard.size());
    }
};

class IWorldModel : public virtual Object {
public:
    virtual const WorldDef& Def() const = 0;
    virtual const std::vector<Ref<IDungeonModel>>& Dungeons() const = 0;
    virtual bool Open() const = 0;
    virtual IWorldModel* Next() const = 0;   // of those on the map, or none
    virtual IWorldModel* Prev() const = 0;
    bool IsLastWorld() const { return !Next(); }
    bool Passed() const { return !Dungeons().empty() && Dungeons().back()->Passed(); }
    IDungeonModel* LastOpenDungeon() const {   // or none
        IDungeonModel* last = nullptr;
        for (const auto& dungeon : Dungeons()) {
            if (dungeon->Open()) last = dungeon.Get();
        }
        return last;
    }
};

class IUniverseService : public virtual Object {
public:
    virtual const std::vector<Ref<IWorldModel>>& Worlds() const = 0;
    virtual const std::vector<Ref<IDungeonModel>>& Dungeons() const = 0;   // of all worlds, hidden ones too
    // Those on the map
    std::vector<Ref<IWorldModel>> VisiblyWorlds() const;
    std::vector<Ref<IDungeonModel>> VisiblyDungeons() const;
    virtual IWorldModel& LastOpenWorld() const = 0;
    virtual IWorldModel* LastSelectedWorld() const = 0;
    virtual void SetLastSelectedWorld(IWorldModel& world) = 0;
    virtual IDungeonModel* LastPassedDungeon() const = 0;               // or none
    virtual IDungeonModel* GetDungeon(std::string_view id) const = 0;   // or none
    bool IsDungeonPassed(std::string_view id) const {
        const auto* dungeon = GetDungeon(id);
        return dungeon && dungeon->Passed();
    }

    virtual void MarkDungeonPass(IDungeonModel& dungeon) = 0;
    /// A run has ended after so many floors and turns.
    virtual void UpdateStats(IDungeonModel& dungeon, int floors, int turns, bool passed) = 0;
};

/// The comics that the game itself asks for, by the names of these values.
enum class ComicsEnum { Intro = 0, RedBook = 1, SkeletonsRevival = 2, KingOfUndead = 3, KillingTheKing = 4 };
BOOST_DESCRIBE_ENUM(ComicsEnum, Intro, RedBook, SkeletonsRevival, KingOfUndead, KillingTheKing)

/// A comic plays the pictures of the scene file with its name.
struct ComicsConfig {
    std::string Id;
    DungeonName DungeonId = "None";
    bool TriggerAfterPassing = false;   // when the player comes back from that dungeon
    bool IndependentFrames = true;      // false: the first picture alone, which lives by itself...
    float AnimationDuration = 0;        // ... for so many seconds
    SoundName SfxEvent, MusicEvent;
    BOOST_DESCRIBE_CLASS(ComicsConfig, (),
                         (Id, DungeonId, TriggerAfterPassing, IndependentFrames, AnimationDuration, SfxEvent,
                          MusicEvent),
                         (), ())
};
/// The widest shape for which all comics are composed: wider ones show more of them at the sides. 0: each picture is as
/// wide as the screen.
struct ComicsViewport {
    int Width = 0, Height = 0;
    BOOST_DESCRIBE_CLASS(ComicsViewport, (), (Width, Height), (), ())
};
struct ComicsModel : ComicsConfig {
    bool IsWatched = false;
};
class IComicsService : public virtual Object {
public:
    virtual const ComicsViewport& ViewportSize() const = 0;
    virtual const ComicsModel& GetComics(std::string_view id) const = 0;   // raises for an unknown one
    virtual const ComicsModel* TryGetComicsByDungeonId(std::string_view dungeonId) const = 0;
    virtual void SetComicsAsWatched(std::string_view id) = 0;
    bool IsComicsWatched(std::string_view id) const { return GetComics(id).IsWatched; }
};

}   // namespace meta
