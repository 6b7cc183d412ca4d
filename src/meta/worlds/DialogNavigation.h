#pragma once
#include "base/tasks/Frames.h"
#include "engine/save/SaveProvider.h"
#include "meta/worlds/Dialogs.h"

namespace engine {
class IPrecedentNavigation;
}

namespace meta {

struct DialogState;

/// Plays the dialogs of the story and remembers which ones the player has seen to their end. Belongs to the flow whose
/// screens it opens.
class DialogNavigation final : public virtual Object {
public:
    DialogNavigation(const DialogGlobalConfig& dialogs, engine::SaveProvider<DialogState>& save,
                     engine::IPrecedentNavigation& navigation, Frames& frames)
        : _dialogs(dialogs), _save(save), _navigation(navigation), _frames(frames) {}

    /// The dungeon's dialog, if it has one. With `afterDungeonComplete` only one that belongs there and is new.
    Task<> ShowDialogByDungeonId(std::string dungeonId, CancellationToken ct, bool afterDungeonComplete);
    Task<> ShowDialog(std::string id, CancellationToken ct);

    void SetDialogAsWatched(const std::string& id);
    bool IsDialogWatched(std::string_view id) const;

private:
    Task<> ShowDialog(const DialogConfig& dialog, CancellationToken ct);

    const DialogGlobalConfig& _dialogs;
    engine::SaveProvider<DialogState>& _save;
    engine::IPrecedentNavigation& _navigation;
    Frames& _frames;
};

}   // namespace meta
