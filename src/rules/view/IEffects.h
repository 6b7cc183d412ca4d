#pragma once
#include <any>
#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <glm/gtc/quaternion.hpp>

#include "base/tasks/Task.h"
#include "rules/Disposable.h"
#include "rules/map/TileMapRectTransform.h"

namespace platform {
class SceneObject;
}

namespace battle {

/// What an effect does at a moment of its own, such as the blast in the middle of an explosion. Rules rely on it: every
/// effect runs all actions it is given, in their order.
using EffectAction = std::function<Task<>()>;

/// Named values that an effect is shown with, such as {"hp", -5}. Numbers are passed as `int`, texts as `std::string`,
/// actions as `EffectAction`.
class EffectParameters {
public:
    EffectParameters() = default;
    EffectParameters(std::initializer_list<std::pair<std::string, std::any>> values) : _values(values) {}

    /// None when the name is missing or holds something else.
    template <class T>
    const T* TryGet(std::string_view name) const noexcept {
        for (const auto& [known, value] : _values) {
            if (known == name) return std::any_cast<T>(&value);
        }
        return nullptr;
    }

    const std::vector<std::pair<std::string, std::any>>& Values() const noexcept { return _values; }

private:
    std::vector<std::pair<std::string, std::any>> _values;
};

/// An effect that was started. It shows until it has ended, or until `Dispose` for one that lasts; a dropped handle
/// leaves it there. Outlives the scene harmlessly.
class IEffectHandler : public virtual IDisposable {
public:
    virtual Task<> ShowingEnds() = 0;   // raises what the show failed with
    /// The effect goes by itself when its show ends, however it ends: well, failed or cancelled.
    virtual void DisposeAfterShow() = 0;
    /// Tells an effect of several stages to go on; effects that know no such event ignore it.
    virtual Task<> TriggerEventAsync(std::string eventId) = 0;
};

/// An effect with a place of its own in the scene.
class ISpawnedEffectHandler : public virtual IEffectHandler {
public:
    virtual void Detach() = 0;   // stays where it is when what it was spawned on moves on
    virtual void SetRotation(WorldRotation rotation) = 0;
    /// What flies when the effect is thrown; none where there is no picture.
    virtual platform::SceneObject* SceneObject() const = 0;
};

/// Plays the effects of one unit by their id. All calls return at once; an unknown id raises.
class IEffectPresenter : public virtual Object {
public:
    /// An effect that is part of the unit's model.
    virtual Ref<IEffectHandler> PlayEffectAsync(std::string_view effectId, CancellationToken ct,
                                                EffectParameters parameters = {}) = 0;
    /// On a place of the map, without a rotation if none is given.
    virtual Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, const TileMapRectTransform& position,
                                                        std::optional<WorldRotation> rotation, CancellationToken ct,
                                                        EffectParameters parameters = {}) = 0;
    /// At a point of the world; without a rotation as its template stands.
    virtual Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, const WorldPoint& location,
                                                        std::optional<WorldRotation> rotation, CancellationToken ct,
                                                        EffectParameters parameters = {}) = 0;
    /// On something in the scene, and moves with it.
    virtual Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, platform::SceneObject& parent,
                                                        CancellationToken ct, EffectParameters parameters = {}) = 0;
    /// On a named anchor of the unit's model, such as "hand"; moves with it.
    virtual Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, std::string_view transformId,
                                                        CancellationToken ct, EffectParameters parameters = {}) = 0;
};

/// Starts an effect that nobody needs a hand on. The task ends with its show and may be dropped.
inline Task<> PlayOnce(const Ref<IEffectHandler>& effect) {
    effect->DisposeAfterShow();
    return effect->ShowingEnds();
}

/// Sounds by event path. An empty path is silent.
class IBattleSounds : public virtual Object {
public:
    virtual void PlaySound(std::string_view eventPath, CancellationToken ct) = 0;          // cancelling fades it out
    virtual Task<> PlaySoundAsync(std::string_view eventPath, CancellationToken ct) = 0;   // until it has ended
    /// Plays until it is disposed, which fades it out. A sound that ends by itself may do so.
    virtual Ref<IDisposable> StartLoop(std::string_view eventPath) = 0;
};

/// The music and ambience of the battle's world.
class IBattleSoundController : public virtual Object {
public:
    virtual void Play() = 0;
    virtual void Stop() = 0;   // fades it out
};

}   // namespace battle
