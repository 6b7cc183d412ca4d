/*
 * Keeps the controllers of one unit's statuses and drives them through its turns. A new record is
 * matched to a row of the table, whose factory makes the controller that is stored and started.
 * Turn passes run over a copy of the list and note what has ended in a second list, which is
 * applied when the pass is left. Until then an ended controller is still stored, and the counting
 * and display queries skip it. Dispose sets a flag that refuses new statuses and stops a running
 * pass before its next controller.
 */
#include "rules/records/Status.h"

#include <algorithm>

#include "base/log/EngineLog.h"
#include "rules/records/ActionPoints.h"
#include "rules/records/Stun.h"
#include "rules/turns/PlayStep.h"

namespace battle {

namespace {

/// An altar's curse is shown as what it does: it takes points.
std::string_view ShownAs(const IStatus& status) {
    // Only the shown name changes; Kind, and with it every lookup, stays that of the altar.
    const auto* altar = dynamic_cast<const AltarApBuffStatus*>(&status);
    return altar && altar->GetAp() < 0 ? "RollbackStatus" : status.ClassName();
}

}   // namespace

Task<> StatusPresenter::TryAddStatus(Ref<IStatus> status, CancellationToken ct) {
    if (_disposed) co_return;
    const TypeKey kind = status->Kind();
    const auto row = std::ranges::find(ControllersTypes, kind, &ControllerTable::value_type::first);
    if (row == ControllersTypes.end()) {
        EngineLog::Warning("Not found controller for " + std::string(status->ClassName()) + " status");
        co_return;
    }
    // Tested before a controller is made, so a resisted stun leaves nothing behind but the event.
    if (kind == KeyOf<StunStatus>() && HasStatus<StunResistanceStatus>()) {
        _stunResist.Raise();
        co_return;
    }
    // A repeat lengthens the held record and makes no second controller, so OnStatusStart does not
    // run again. The count leaves out what ended in this pass: if that was the only one, the
    // newcomer gets a controller of its own.
    if (const auto* repeated = dynamic_cast<const IModifiableTunableStatus*>(status.Get());
        repeated && GetStatusCount(kind) > 0) {
        dynamic_cast<IModifiableTunableStatus&>(*FindStatus(kind)).IncreaseDuration(*repeated);
        co_return;
    }
    const Ref<IStatusController> controller = row->second(status);
    // Stored before the start is awaited, so lookups find it meanwhile, and it stays held even if
    // its start fails.
    _controllers.push_back(controller);
    co_await controller->OnStatusStart(std::move(ct));
}

Task<> StatusPresenter::OnTurnStart(CancellationToken ct) {
    return MakePass(&IStatusController::OnTurnStart, std::move(ct));
}

Task<> StatusPresenter::OnTurnEnd(CancellationToken ct) {
    return MakePass(&IStatusController::OnTurnEnd, std::move(ct));
}

Task<> StatusPresenter::MakePass(PassStep step, CancellationToken ct) {
    // What has ended leaves on every way out: a status that ended twice would take its points back twice.
    struct Leave {
        StatusPresenter& Presenter;
        ~Leave() { Presenter.RemoveEnded(); }
    } leave{*this};
    // A copy: a hit in the middle of the pass may bring a new status, whose first turn is the next one.
    const auto controllers = _controllers;
    for (const auto& controller : controllers) {
        // Dispose may be called while a step is awaited, so the flag is read again before each
        // controller.
        if (_disposed) co_return;
        // One that fails must not hold up the others: a stun behind it would never end.
        co_await PlayStep(PassOf(controller, step), ct, std::string(controller->Status().ClassName()));
    }
}

Task<> StatusPresenter::PassOf(Ref<IStatusController> controller, PassStep step) {
    if (!co_await (controller.Get()->*step)()) co_return;
    // Marked before the end is awaited: queries made meanwhile no longer count it, and it leaves
    // even if OnStatusEnd fails.
    _controllersToRemove.push_back(controller);
    co_await controller->OnStatusEnd();
}

// Also finds a status that has ended in the running pass, unlike GetStatusCount.
IStatus* StatusPresenter::FindStatus(TypeKey kind) const noexcept {
    for (const auto& controller : _controllers) {
        if (controller->Status().Kind() == kind) return &controller->Status();
    }
    return nullptr;
}

std::vector<HeldStatus> StatusPresenter::Held() const {
    std::vector<HeldStatus> held;
    for (const auto& controller : _controllers) {
        if (!HasEnded(*controller) && controller->IsActing())
            held.push_back({ShownAs(controller->Status()), controller->TurnsLeft()});
    }
    return held;
}

int StatusPresenter::GetStatusCount(TypeKey kind) const noexcept {
    return static_cast<int>(std::ranges::count_if(_controllers, [&](const auto& controller) {
        return controller->Status().Kind() == kind && !HasEnded(*controller);
    }));
}

void StatusPresenter::Dispose() {
    if (std::exchange(_disposed, true)) return;
    // The copy keeps the loop valid, and the controllers alive, if disposing one of them changes
    // the list.
    const auto controllers = _controllers;
    for (const auto& controller : controllers) controller->Dispose();
}

bool StatusPresenter::HasEnded(const IStatusController& controller) const noexcept {
    // Compares addresses, so two controllers of the same kind are told apart.
    return std::ranges::find(_controllersToRemove, &controller, &Ref<IStatusController>::Get) !=
           _controllersToRemove.end();
}

void StatusPresenter::RemoveEnded() {
    // Must come before the clear, because HasEnded reads the list that is cleared. The rest keep
    // their order.
    std::erase_if(_controllers, [&](const auto& controller) { return HasEnded(*controller); });
    _controllersToRemove.clear();
}

}   // namespace battle
