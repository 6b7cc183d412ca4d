#include "stage/view/effects/EffectHandler.h"

namespace battle {

EffectHandler::EffectHandler(Task<> showing, std::function<void()> release, EffectPlayer& player, CancellationToken ct)
    : _player(player), _release(std::move(release)), _ct(std::move(ct)) {
    ForgetCosmetic(Follow(std::move(showing)), "an effect");
}

Task<> EffectHandler::Follow(Task<> showing) {
    std::exception_ptr failure;
    try {
        co_await showing;
    } catch (...) {
        failure = std::current_exception();   // cancellation included: whoever awaits the show gets it
    }
    if (failure) _ends.TrySetException(failure);
    else _ends.TrySetResult();
    // Also when the show has failed or was cancelled: nobody else holds an effect that was played and forgotten.
    if (_disposeAfterShow) Dispose();
}

void EffectHandler::DisposeAfterShow() {
    _disposeAfterShow = true;
    if (_ends.IsDone()) Dispose();
}

Task<> EffectHandler::TriggerEventAsync(std::string eventId) {
    return _player ? _player->TriggerEventAsync(std::move(eventId), _ct) : Task<>::Done();
}

void EffectHandler::Dispose() {
    if (const auto release = std::exchange(_release, nullptr)) release();
}

void SpawnedEffectHandler::Detach() {
    if (auto* object = SceneObject()) object->SetParent(nullptr, /*keepWorldPlace=*/true);
}

void SpawnedEffectHandler::SetRotation(WorldRotation rotation) {
    if (auto* object = SceneObject()) object->Place().SetRotation(rotation);
}

platform::SceneObject* SpawnedEffectHandler::SceneObject() const { return _player ? &_player->Owner() : nullptr; }

}   // namespace battle
