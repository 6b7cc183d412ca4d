#pragma once
#include "meta/fight/BattleGameplay.h"
#include "rules/still/StillScreen.h"

namespace battle {

/// A battle that nobody watches, with the real rules. `Resurrection` is what the player answers to the offers.
class StillStage : public virtual IBattleStage {
public:
    std::function<ResurrectionAnswer()> Resurrection = [] { return ResurrectionAnswer{}; };

    void Prepare(Container& battle, engine::PrecedentContext& context) override;
    void Bind(Container&) override {}
};

}   // namespace battle
