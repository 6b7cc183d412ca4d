#pragma once
#include <functional>
#include <glm/glm.hpp>

#include "base/tasks/Frames.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"

namespace platform {

// From 0 to 1 over time.
inline float EaseOutQuadratic(float share) noexcept { return share * (2 - share); }
inline float EaseLinear(float share) noexcept { return share; }

struct TweenOptions {
    float (*Way)(float share) = EaseOutQuadratic;
    base::TimeKind Clock = base::TimeKind::Game;
};

/// A movement under way. Dropping it does not stop it.
///
///     co_await tweens.Move(card, place, 0.3f, ct);    cancelled with `ct`, and the card stays where it is
///     _pulse = tweens.Scale(...);  _pulse.Kill();     ends without going on to its end; who awaits it goes on
class [[nodiscard]] Tween {
public:
    Tween() = default;
    Tween(base::Task<> task, std::shared_ptr<base::CancellationSource> kill)
        : _task(std::move(task)), _kill(std::move(kill)) {}

    /// Everything stays as it is now.
    void Kill() {
        if (IsRunning()) _kill->Cancel();
    }
    bool IsRunning() const noexcept { return _task && !_task.IsDone(); }
    const base::Task<>& GetTask() const noexcept { return _task; }
    auto operator co_await() const noexcept { return _task.operator co_await(); }

private:
    base::Task<> _task;
    std::shared_ptr<base::CancellationSource> _kill;
};

/// Moves things over time. The first step comes one frame after the start, the last one at exactly the end; a duration
/// of 0 ends with the first step. A tween whose object is destroyed ends by itself. Of two on one thing, the later
/// wins.
class Tweens final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    explicit Tweens(base::Frames& frames) : _frames(frames) {}

    /// Calls `step` with the eased share of the way; it answers whether its object still lives.
    Tween Run(float seconds, std::function<bool(float share)> step, base::CancellationToken ct = {},
              TweenOptions options = {});

    /// Any value that can be blended: `tweens.Change(1.f, 0.f, 0.3f, [group](float alpha) { ... }, ct)`.
    template <class T, class Set>
    Tween Change(T from, T to, float seconds, Set set, base::CancellationToken ct = {}, TweenOptions options = {}) {
        return Run(
            seconds, [=](float share) mutable { return set(from + (to - from) * share), true; }, std::move(ct),
            options);
    }

    Tween MoveLocal(SceneObject& object, glm::vec3 to, float seconds, base::CancellationToken ct = {},
                    TweenOptions options = {});
    Tween Move(SceneObject& object, glm::vec3 to, float seconds, base::CancellationToken ct = {},
               TweenOptions options = {});
    /// In a straight line, in units of the world per second.
    Tween MoveAtSpeed(SceneObject& object, glm::vec3 to, float speed, base::CancellationToken ct = {},
                      TweenOptions options = {});
    /// One hop, `height` above the straight line at its middle.
    Tween Jump(SceneObject& object, glm::vec3 to, float height, float seconds, base::CancellationToken ct = {},
               TweenOptions options = {});
    Tween Scale(SceneObject& object, glm::vec3 to, float seconds, base::CancellationToken ct = {},
                TweenOptions options = {});
    /// Local degrees about x, y and z; each goes the way that the numbers say, also more than once round.
    Tween Rotate(SceneObject& object, glm::vec3 from, glm::vec3 to, float seconds, base::CancellationToken ct = {},
                 TweenOptions options = {});

    struct Shake {
        glm::vec3 Strength{0, 0, 10};   // degrees about each axis
        float SwingsPerSecond = 10;
        bool Fades = true;
    };
    /// Trembles around its local rotation and ends there.
    Tween ShakeRotation(SceneObject& object, float seconds, Shake shake, base::CancellationToken ct = {},
                        TweenOptions options = {});

private:
    base::Frames& _frames;
};

}   // namespace platform
