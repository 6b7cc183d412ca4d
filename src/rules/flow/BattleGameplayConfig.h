#pragma once
#include "rules/run/BattleRun.h"

namespace battle {

/// The pace of all battles. Written in content/config/BattleGameplayConfig.json.
struct BattleGameplayConfig : public virtual Object {
    float DefaultBattleSpeed = 1;   // units' clips are written for 3, see platform/animation/FigureClips.h
    battle::SpawnVisualSettings SpawnVisualSettings;
    BOOST_DESCRIBE_CLASS(BattleGameplayConfig, (), (DefaultBattleSpeed, SpawnVisualSettings), (), ())
};

}   // namespace battle
