#pragma once
// Worlds written down fight by fight. The game's own dungeons draw their rooms instead (DungeonTemplate.h), so nothing
// reads these yet.
#include <vector>

#include "rules/map/TileMapPreset.h"
#include "rules/run/BattleRun.h"

namespace meta {

struct LevelInfo {
    battle::TileMapPreset MapPreset;
    battle::TilePosition HeroSpawnPosition;
    std::vector<battle::SpawnInfo> EnemySpawnInfos;
    BOOST_DESCRIBE_CLASS(LevelInfo, (), (MapPreset, HeroSpawnPosition, EnemySpawnInfos), (), ())
};
struct WorldConfig {
    int WorldIndex = 0;
    std::vector<LevelInfo> LevelInfos;
    BOOST_DESCRIBE_CLASS(WorldConfig, (), (WorldIndex, LevelInfos), (), ())
};
struct WorldsConfig {
    std::vector<WorldConfig> WorldConfigs;
    BOOST_DESCRIBE_CLASS(WorldsConfig, (), (WorldConfigs), (), ())
};

}   // namespace meta
