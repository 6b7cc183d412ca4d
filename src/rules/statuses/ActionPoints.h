#pragma once
#include "rules/records/ActionPoints.h"
#include "rules/statuses/LastingEffect.h"

namespace battle {

/// More (or fewer) points from the first turn start to the last one: `Duration` 2 is exactly one turn.
class ApStatusController : public TunableStatusOnTurnStartController<IChangeApStatus> {
public:
    ApStatusController(Ref<IChangeApStatus> status, ActionPointsService& points, IEffectPresenter& effects,
                       INotificationView& toasts);
    Task<bool> OnTurnStart() override;

protected:
    IEffectPresenter& Effects() const noexcept { return _effects; }
    virtual NotificationType Toast() const = 0;   // tells the change at the start of each changed turn

private:
    ActionPointsService& _points;
    IEffectPresenter& _effects;
    INotificationView& _toasts;
};

class AltarApBuffStatusController final : public ApStatusController {
public:
    using ApStatusController::ApStatusController;

private:
    NotificationType Toast() const override {
        return Status().GetAp() < 1 ? NotificationType::AltarDeBuff : NotificationType::AltarBuff;
    }
};

class ConcentrationStatusController final : public ApStatusController {
public:
    using ApStatusController::ApStatusController;
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<bool> OnTurnStart() override;
    Task<> OnStatusEnd() override;

private:
    NotificationType Toast() const override { return NotificationType::Concentration; }
    LastingEffect _effect;
};

/// Gives or takes points once at each turn start.
class ChangeApStatusController : public TunableStatusOnTurnEndController<IChangeApStatus> {
public:
    ChangeApStatusController(Ref<IChangeApStatus> status, ActionPointsService& points)
        : TunableStatusOnTurnEndController(std::move(status)), _points(points) {}
    Task<bool> OnTurnStart() override;

private:
    ActionPointsService& _points;
};

/// What the titans' wrath costs in the next turn.
class RollbackStatusController final : public ChangeApStatusController {
public:
    RollbackStatusController(Ref<RollbackStatus> status, ActionPointsService& points, INotificationView& toasts,
                             IHeroView& view)
        : ChangeApStatusController(std::move(status), points), _toasts(toasts), _view(view) {}
    Task<bool> OnTurnStart() override;

private:
    INotificationView& _toasts;
    IHeroView& _view;
};

/// Lasts for the whole battle, whatever its `Duration`.
class ChangeMaxApStatusController final : public StatusController<ChangeMaxApStatus> {
public:
    ChangeMaxApStatusController(Ref<ChangeMaxApStatus> status, ActionPointsService& points)
        : StatusController(std::move(status)), _points(points) {}
    Task<> OnStatusStart(CancellationToken ct) override;

private:
    ActionPointsService& _points;
};

/// Shows the discount; the cost of a card looks for the record.
class UltimateMagicStatusController final : public TunableStatusOnTurnEndController<UltimateMagicStatus> {
public:
    UltimateMagicStatusController(Ref<UltimateMagicStatus> status, IEffectPresenter& effects, INotificationView& toasts)
        : TunableStatusOnTurnEndController(std::move(status)), _effects(effects), _toasts(toasts) {}
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<> OnStatusEnd() override;

private:
    IEffectPresenter& _effects;
    INotificationView& _toasts;
    LastingEffect _effect;
};

}   // namespace battle
