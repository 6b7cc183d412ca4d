#pragma once
#include "rules/records/Defence.h"
#include "rules/records/Units.h"
#include "rules/statuses/LastingEffect.h"

namespace battle {

/// Shield points. Look and sound stop when they are used up, also before the status ends.
class ShieldStatusController final : public TunableStatusOnTurnStartController<ShieldStatus> {
public:
    ShieldStatusController(Ref<ShieldStatus> status, HealthService& health, IEffectPresenter& effects,
                           IBattleSounds& sounds);
    bool IsActing() const override;
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<> OnStatusEnd() override;
    void Dispose() override;

private:
    void StopEffects();

    HealthService& _health;
    IEffectPresenter& _effects;
    IBattleSounds& _sounds;
    LastingEffect _effect;
    Ref<IDisposable> _sound;
    Subscription _healthChanged;
};

/// Shows the stance between the hero's turns; the hero's damage calculator does the blocking.
class BlockFrontDamageStatusController final : public TunableStatusOnTurnStartController<BlockFrontDamageStatus> {
public:
    BlockFrontDamageStatusController(Ref<BlockFrontDamageStatus> status, IHeroView& view,
                                     const StatusPresenter& statuses);
    Task<bool> OnTurnEnd() override;
    Task<bool> OnTurnStart() override;

private:
    IHeroView& _view;
    const StatusPresenter& _statuses;
    bool _blockPoseEnabled = false;
    LastingEffect _effect;
};

/// Heals at each turn start.
class KingOfUndeadAuraStatusController final : public TunableStatusOnTurnStartController<IKingOfUndeadAuraStatus> {
public:
    KingOfUndeadAuraStatusController(Ref<IKingOfUndeadAuraStatus> status, IDamageable& holder)
        : TunableStatusOnTurnStartController(std::move(status)), _holder(holder) {}
    Task<bool> OnTurnStart() override;

private:
    IDamageable& _holder;
};

}   // namespace battle
