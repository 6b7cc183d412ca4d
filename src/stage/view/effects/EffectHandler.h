/*
 * Follows one show from its start and keeps the means to end its display. The constructor starts
 * Follow, which passes the outcome, failure and cancellation included, to whoever awaits
 * ShowingEnds. The end of the show disposes of the effect only if that was asked for.
 */
#pragma once
#include <functional>

#include "base/tasks/Sources.h"
#include "rules/view/IEffects.h"
#include "stage/view/effects/EffectPlayer.h"

namespace battle {

/// One show of a player.
class EffectHandler : public virtual IEffectHandler {
public:
    /// `release` takes the effect out of sight; it is called at most once.
    EffectHandler(Task<> showing, std::function<void()> release, EffectPlayer& player, CancellationToken ct);

    Task<> ShowingEnds() override { return _ends.GetTask(); }
    // May be called before or after the end: before, it leaves the flag for Follow; after, it
    // disposes at once.
    void DisposeAfterShow() override;
    Task<> TriggerEventAsync(std::string eventId) override;
    void Dispose() override;

protected:
    platform::Handle<EffectPlayer> _player;

private:
    Task<> Follow(Task<> showing);

    // Emptied before it is called, so a second Dispose finds nothing to do.
    std::function<void()> _release;
    CancellationToken _ct;
    CompletionSource<> _ends;
    bool _disposeAfterShow = false;
};

class SpawnedEffectHandler final : public EffectHandler, public virtual ISpawnedEffectHandler {
public:
    using EffectHandler::EffectHandler;

    void Detach() override;
    void SetRotation(WorldRotation rotation) override;
    platform::SceneObject* SceneObject() const override;
};

}   // namespace battle
