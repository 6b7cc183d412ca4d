#pragma once
#include <climits>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/ContentName.h"
#include "base/Random.h"
#include "platform/assets/ContentPaths.h"
#include "rules/Enums.h"
#include "rules/map/TilePosition.h"
#include "rules/view/IBattleScene.h"

namespace base {
class Container;
}
namespace platform {
class ContentCheck;
}

namespace battle {

/// How a hero is shown: a line of content/config/HeroViews.json.
struct HeroSkinView {
    std::string HeroId, SkinId;   // the first one of a hero is his own look
    FigureName Figure;
    TemplateName Template = "units/Hero";
    BOOST_DESCRIBE_CLASS(HeroSkinView, (), (HeroId, SkinId, Figure, Template), (), ())
};

/// How a kind of enemy is shown: a line of content/config/EnemyViews.json. Of several for one kind and mode one is
/// drawn for each unit.
struct EnemyLook {
    EnemyType Type{};
    battle::EnemyMode EnemyMode = battle::EnemyMode::Default;
    std::string Dungeon;   // only where the dungeon's look names this word; such lines go before the others
    FigureName Figure;
    TemplateName Template = "units/Enemy";
    GridSize Size{1, 1};
    float Height = 1.76f;               // where its plate stands
    PictureName DamageIcon = "sword";   // beside its damage; none for what hits nobody

    bool RandomRotation90 = false;
    float MaxRotation = 0;   // degrees to either side

    float AdditionalAnimationTimeOut = 0.3f, AdditionalRangeAttackMoveSpeed = 7;

    // Sound events; an empty one is silent
    SoundName AttackSound = "event:/Combat/Enemies/swing", AbilitySound = "event:/Combat/Abilities/magic_cast";
    std::vector<SoundName> AdditionalSounds;
    SoundName DamageSound = "event:/Combat/Enemies/hit", DeathSound = "event:/Combat/Enemies/bones",
              VictorySound = "event:/Combat/Enemies/cheer", SpawnSound = "event:/Combat/Enemies/appear";
    SoundName AimSound;   // where it will hit later
    // As long as it moves
    SoundName MoveSound = "event:/Combat/Enemies/skeleton_walk", RollSound = "event:/Combat/Hero/slide", SpinSound;

    /// Elites that have no line of their own wear the figure's form for them.
    std::string FigureOf(battle::EnemyMode mode) const {
        const bool isLineOfAll = mode == battle::EnemyMode::Elite && EnemyMode == battle::EnemyMode::Default;
        return Figure + (isLineOfAll ? " elite" : "");
    }

    BOOST_DESCRIBE_CLASS(EnemyLook, (),
                         (Type, EnemyMode, Dungeon, Figure, Template, Size, Height, DamageIcon, RandomRotation90,
                          MaxRotation, AdditionalAnimationTimeOut, AdditionalRangeAttackMoveSpeed, AttackSound,
                          AbilitySound, AdditionalSounds, DamageSound, DeathSound, SpawnSound, VictorySound, AimSound,
                          MoveSound, RollSound, SpinSound),
                         (), ())
};

/// How a kind of obstacle is shown: a line of content/config/ObstacleViews.json. Of several one is drawn for each.
struct ObstacleLook {
    ObstacleType Type{};
    std::string Dungeon;   // as with enemies
    FigureName Figure;
    TemplateName Template = "units/Obstacle";
    GridSize Size{1, 1};
    int UsingLimit = INT_MAX;   // how often it may stand in a room, which is built within one frame
    bool RandomRotation90 = false;
    float MaxRotation = 0;   // degrees to either side
    SoundName EntrySound;
    std::vector<std::string> EntryEffectIds;   // one after the other, when somebody steps onto it
    MarkType DamageMark = MarkType::EnemyDamage, AimMark = MarkType::EnemyAim;

    BOOST_DESCRIBE_CLASS(ObstacleLook, (),
                         (Type, Dungeon, Figure, Template, Size, UsingLimit, RandomRotation90, MaxRotation, EntrySound,
                          EntryEffectIds, DamageMark, AimMark),
                         (), ())
};

/// The tables of all views. Lines stay where they are as long as the program runs. A missing one raises a sentence that
/// names its file.
class UnitLooks final : public virtual Object {
public:
    explicit UnitLooks(platform::ContentPaths paths);

    const HeroSkinView& Hero(const HeroLook& look) const;
    const std::vector<HeroSkinView>& Heroes() const noexcept { return _heroes; }
    /// The dungeon's own lines first; without one for elites they have that of the others.
    const EnemyLook& Enemy(EnemyType type, EnemyMode mode, std::string_view dungeon, Random& chance) const;
    bool HasPresenter(EnemyType type) const noexcept;   // a look of that kind, whatever its mode
    const ObstacleLook& Obstacle(ObstacleType type, std::string_view dungeon, std::uint64_t frame, Random& chance);

private:
    std::vector<HeroSkinView> _heroes;
    std::vector<EnemyLook> _enemies;
    std::vector<ObstacleLook> _obstacles;
    std::unordered_map<const ObstacleLook*, int> _usingCounter;   // within the frame
    std::uint64_t _countedFrame = 0;
};

/// Finds enemies, obstacles and statuses that could not be shown.
void AddUnitCheck(platform::ContentCheck& check, Container& services);

}   // namespace battle
