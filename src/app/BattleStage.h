#pragma once
#include "meta/fight/BattleGameplay.h"

namespace app {

using namespace base;

/// The battle that a player sees: its scene, its HUD and what opens over them.
class BattleStage final : public virtual battle::IBattleStage {
public:
    void Prepare(Container& battle, engine::PrecedentContext& context) override;
    void Bind(Container& battle) override;
};

}   // namespace app
