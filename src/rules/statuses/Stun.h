#pragma once
#include "rules/records/Stun.h"
#include "rules/statuses/LastingEffect.h"

namespace battle {

/// Shows the stun. That the holder does not act is the rule of its turn.
class StunStatusController final : public TunableStatusOnTurnEndController<StunStatus> {
public:
    StunStatusController(Ref<StunStatus> status, IEffectPresenter& effects, IAnimationsPresenter& animations,
                         const IHealthServiceReadOnly& health, const StatusPresenter& statuses);
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<> OnStatusEnd() override;
    void Dispose() override { _effect.End(); }   // the next enemy may get the view of a dead one

private:
    IEffectPresenter& _effects;
    IAnimationsPresenter& _animations;
    const IHealthServiceReadOnly& _health;
    const StatusPresenter& _statuses;
    LastingEffect _effect;
};

/// Shows that a stun was refused, unless the holder is a mere thing.
class StunResistanceStatusController final : public StatusController<StunResistanceStatus> {
public:
    StunResistanceStatusController(Ref<StunResistanceStatus> status, StatusPresenter& statuses,
                                   IEffectPresenter& effects, const IEnemyModel& model);
    Task<> OnStatusStart(CancellationToken ct) override;
    void Dispose() override { _resist.Remove(); }

private:
    StatusPresenter& _statuses;
    IEffectPresenter& _effects;
    const IEnemyModel& _model;
    Subscription _resist;
};

}   // namespace battle
