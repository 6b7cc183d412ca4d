#pragma once
#include <list>
#include <string_view>

#include "base/Random.h"
#include "meta/worlds/DungeonTemplate.h"
#include "rules/run/BattleRun.h"

namespace platform {
class ContentCheck;
}
namespace engine {
class SettingsAssets;
}

namespace meta {

struct DungeonLevelState;

/// How the battles of some dungeons look.
struct DungeonVisualDef {
    std::string Id;
    std::vector<TemplateName> Backgrounds;   // each battle draws one
    std::string ObstacleViewsConfig, EnemyTemplatesOverride;
    battle::SpawnVisualSettings SpawnVisualSettings;
    BOOST_DESCRIBE_CLASS(DungeonVisualDef, (),
                         (Id, Backgrounds, ObstacleViewsConfig, EnemyTemplatesOverride, SpawnVisualSettings), (), ())
};

/// All dungeons as they are authored, content/config/Dungeons.json. A name that does not exist raises
/// `std::out_of_range`.
class DungeonGeneratorSettings final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    const DungeonTemplate& GetDungeonTemplate(std::string_view id) const;
    const DungeonStructure& GetDungeonStructure(std::string_view id) const;
    /// With a background of its own. Music and the boss's looks are the caller's.
    DungeonVisual GetVisual(std::string_view id, Random& random) const;

    std::vector<DungeonTemplate> DungeonTemplates;
    std::vector<DungeonStructure> DungeonStructures;
    std::vector<DungeonVisualDef> DungeonVisuals;
    BOOST_DESCRIBE_CLASS(DungeonGeneratorSettings, (), (DungeonTemplates, DungeonStructures, DungeonVisuals), (), ())
};

/// The authored rooms, the table `LevelTemplate`. First passes are fought in them as they are; repeats add the floor's
/// level to all levels and some random enemies.
class LevelTemplates final : public virtual Object {
public:
    explicit LevelTemplates(engine::IJsonSettingLoader& loader);
    const LevelTemplate& Get(std::string_view id) const;   // raises `std::out_of_range`
    const std::vector<LevelTemplate>& All() const noexcept { return _rooms; }

private:
    std::vector<LevelTemplate> _rooms;
};

namespace DungeonStructureUtils {
/// What kind of room each one is in a new run: the first is a plain fight, the last the boss, and of the others as many
/// as the template says are peaceful, hard or a surprise.
std::list<DungeonLevelState> Generate(const DungeonStructure& structure, const DungeonTemplate& dungeon,
                                      bool isBattleTutorial, Random& random);
}   // namespace DungeonStructureUtils

}   // namespace meta
