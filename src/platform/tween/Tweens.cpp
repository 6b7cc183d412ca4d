/*
 * Runs every movement through one coroutine, which waits for a frame, adds its time and hands the
 * eased share to a step function. The public methods differ only in the step they build: most note
 * the starting value when called and blend from there to the target. On wraps such a step so that
 * it reports a destroyed object, which ends the tween. Each tween has its own kill source beside
 * the caller's token, and which of the two was cancelled decides how it ends.
 */
#include "platform/tween/Tweens.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtc/quaternion.hpp>

namespace platform {

using base::CancellationSource;
using base::CancellationToken;
using base::OperationCancelled;
using base::Task;

namespace {

glm::quat Turned(glm::vec3 degrees) {
    const glm::vec3 angle = glm::radians(degrees);
    // The rightmost factor acts first: the turn about z, then x, then y.
    return glm::angleAxis(angle.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angle.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(angle.z, glm::vec3(0, 0, 1));
}

using Kill = std::shared_ptr<CancellationSource>;

/// Killed by its handle a tween ends well; cancelled by the caller's token it ends as cancelled.
Task<> RunTween(base::Frames& frames, float seconds, std::function<bool(float)> step, CancellationToken ct, Kill kill,
                TweenOptions options) {
    constexpr float kGrace = 0.0005f;   // ten frames of 0.1 s are one second, whatever rounding says
    const CancellationSource either(ct, kill->Token());
    try {
        float passed = 0, share = 0;
        while (share < 1) {
            co_await frames.NextAsync(either.Token());
            passed += frames.DeltaTime(options.Clock);
            // With 0 seconds the first frame already satisfies the comparison, so there is no
            // division by zero.
            share = passed + kGrace >= seconds ? 1 : passed / seconds;
            // The last step gets exactly 1 without asking Way, so the target is reached even if an
            // easing function does not end there.
            if (!step(share < 1 ? options.Way(share) : 1)) co_return;
        }
    } catch (const OperationCancelled&) {
        // A kill alone is swallowed and the task completes normally. If the caller's token is
        // cancelled as well, the cancellation wins and goes on to whoever awaits.
        if (!kill->IsCancelled() || ct.IsCancelled()) throw;
    }
}

/// Calls `place` with the object's transform as long as there is one.
template <class Place>
std::function<bool(float)> On(SceneObject& object, Place place) {
    return [object = Handle<SceneObject>(object), place](float share) {
        if (!object) return false;
        place(object->Place(), share);
        return true;
    };
}

}   // namespace

Tween Tweens::Run(float seconds, std::function<bool(float)> step, CancellationToken ct, TweenOptions options) {
    // Written as a negation so that NaN is refused too, as every comparison with it is false.
    if (!(seconds >= 0)) throw std::invalid_argument("A tween cannot last less than no time.");
    // Shared by the coroutine and the returned Tween, so that it outlives a Tween that is dropped
    // early.
    auto kill = std::make_shared<CancellationSource>();
    auto task = RunTween(_frames, seconds, std::move(step), std::move(ct), kill, options);
    return {std::move(task), std::move(kill)};
}

Tween Tweens::MoveLocal(SceneObject& object, glm::vec3 to, float seconds, CancellationToken ct, TweenOptions options) {
    const auto place = [from = object.Place().LocalPosition(), to](Transform& at, float share) {
        at.SetLocalPosition(glm::mix(from, to, share));
    };
    return Run(seconds, On(object, place), std::move(ct), options);
}

Tween Tweens::Move(SceneObject& object, glm::vec3 to, float seconds, CancellationToken ct, TweenOptions options) {
    const auto place = [from = object.Place().Position(), to](Transform& at, float share) {
        at.SetPosition(glm::mix(from, to, share));
    };
    return Run(seconds, On(object, place), std::move(ct), options);
}

Tween Tweens::MoveAtSpeed(SceneObject& object, glm::vec3 to, float speed, CancellationToken ct, TweenOptions options) {
    if (!(speed > 0)) throw std::invalid_argument("A speed must be above 0.");
    // Replaces the caller's easing, since only an even share keeps the speed constant. A distance
    // of 6 at speed 3 takes 2 seconds.
    options.Way = EaseLinear;
    return Move(object, to, glm::distance(object.Place().Position(), to) / speed, std::move(ct), options);
}

Tween Tweens::Jump(SceneObject& object, glm::vec3 to, float height, float seconds, CancellationToken ct,
                   TweenOptions options) {
    options.Way = EaseLinear;   // what is thrown does not slow down along the ground
    const auto place = [from = object.Place().Position(), to, height](Transform& at, float share) {
        // The parabola is 0 at both ends and reaches height at the middle: with height 2, a share
        // of 0.25 gives 1.5 and 0.5 gives 2.
        at.SetPosition(glm::mix(from, to, share) + glm::vec3(0, 4 * height * share * (1 - share), 0));
    };
    return Run(seconds, On(object, place), std::move(ct), options);
}

Tween Tweens::Scale(SceneObject& object, glm::vec3 to, float seconds, CancellationToken ct, TweenOptions options) {
    const auto place = [from = object.Place().LocalScale(), to](Transform& at, float share) {
        at.SetLocalScale(glm::mix(from, to, share));
    };
    return Run(seconds, On(object, place), std::move(ct), options);
}

Tween Tweens::Rotate(SceneObject& object, glm::vec3 from, glm::vec3 to, float seconds, CancellationToken ct,
                     TweenOptions options) {
    const auto place = [from, to](Transform& at, float share) {
        // Blends the degrees, not the quaternions, which would take a short way round: from 0 to
        // 720 the object stands at 360 halfway and turns twice.
        at.SetLocalRotation(Turned(glm::mix(from, to, share)));
    };
    return Run(seconds, On(object, place), std::move(ct), options);
}

Tween Tweens::ShakeRotation(SceneObject& object, float seconds, Shake shake, CancellationToken ct,
                            TweenOptions options) {
    options.Way = EaseLinear;
    const auto place = [rest = object.Place().LocalRotation(), seconds, shake](Transform& at, float share) {
        // Without fading the swing need not be 0 at the end, so the rest rotation is set outright.
        if (share == 1) return at.SetLocalRotation(rest);
        // The axes swing at slightly different speeds, so that the movement never looks like a circle.
        const float turn = glm::pi<float>() * shake.SwingsPerSecond * seconds * share;
        // Half a sine wave counts as one swing. With fading, a strength of 10 degrees allows at
        // most 5 halfway through.
        const glm::vec3 swing = glm::sin(turn * glm::vec3(0.87f, 1.13f, 1)) * (shake.Fades ? 1 - share : 1);
        at.SetLocalRotation(rest * Turned(shake.Strength * swing));
    };
    return Run(seconds, On(object, place), std::move(ct), options);
}

}   // namespace platform
