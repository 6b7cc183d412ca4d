/*
 * Plays a dialog by opening its messages one at a time, each closed by a click or by the clock.
 * Both public ways in look up a config and end in the private `ShowDialog`, which marks the dialog
 * as watched after its last message.
 */
#include "meta/worlds/DialogNavigation.h"
#include "meta/worlds/State.h"

#include "meta/Screens.h"

namespace meta {
namespace {

constexpr float kMessageSeconds = 3;

}   // namespace

Task<> DialogNavigation::ShowDialogByDungeonId(std::string dungeonId, CancellationToken ct, bool afterDungeonComplete) {
    const auto* dialog = _dialogs.TryGetDialogByDungeonId(dungeonId);
    if (!dialog) co_return;
    // Just the call after a dungeon filters; without the flag a watched dialog plays again.
    if (afterDungeonComplete && (!dialog->TriggerAfterPassing || IsDialogWatched(dialog->Id))) co_return;
    co_await ShowDialog(*dialog, ct);
}

Task<> DialogNavigation::ShowDialog(std::string id, CancellationToken ct) {
    if (const auto* dialog = _dialogs.TryGetDialog(id)) co_await ShowDialog(*dialog, ct);
}

Task<> DialogNavigation::ShowDialog(const DialogConfig& dialog, CancellationToken ct) {
    // A dialog run by the clock blocks input even when its config has `BlockInput` false, since
    // clicks do not move it on.
    const MessageShowParams params{.BlockInput = dialog.BlockInput || !dialog.ContinueByClick,
                                   .HideOnClick = dialog.ContinueByClick,
                                   .EnableTypeAnimation = dialog.EnableTypeAnimation};
    for (const auto& id : dialog.MessageIds) {
        const auto message = TutorialMessageScreen.Open(_navigation, ct, id, params);
        if (dialog.ContinueByClick) {
            co_await engine::WaitExitAsync(message);
        } else {
            co_await _frames.DelayAsync(kMessageSeconds, ct);
            message->Dispose();
        }
        // Leaves before the dialog is marked, so one cancelled halfway still counts as new.
        ct.ThrowIfCancelled();
    }
    SetDialogAsWatched(dialog.Id);
}

void DialogNavigation::SetDialogAsWatched(const std::string& id) {
    if (IsDialogWatched(id)) return;
    _save.State.WatchedDialogIds.push_back(id);
    _save.Save();
}

bool DialogNavigation::IsDialogWatched(std::string_view id) const {
    return std::ranges::count(_save.State.WatchedDialogIds, id) > 0;
}

}   // namespace meta
