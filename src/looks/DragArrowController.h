#pragma once
#include <functional>
#include <optional>

#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/tween/Tweens.h"
#include "rules/Disposable.h"

namespace platform {
class CanvasGroup;
}

namespace battle {

class DragArrowController;

/// One showing of the arrow, as the script that asked for it steers it.
class DragArrowHandler final : public virtual IDisposable {
public:
    DragArrowHandler(DragArrowController& controller, Frames& frames);

    /// From the frame in which the condition holds, the arrow waits at its end point.
    void EnableOn(std::function<bool()> condition);
    /// It goes on as before.
    void Dispose() override;

private:
    Task<> WatchAsync(std::function<bool()> condition, CancellationToken ct);

    platform::Handle<DragArrowController> _controller;
    Frames& _frames;
    CancellationSource _watch;
};

/// Shows how to drag: a hand presses at the start, goes to the end, lets go there, and begins again until it is hidden.
class DragArrowController final : public platform::Component {
public:
    DragArrowController(platform::Tweens& tweens, Frames& frames) : _tweens(tweens), _frames(frames) {}

    /// In the space of the arrow's parent. A showing that runs ends first.
    void Show(glm::vec2 start, glm::vec2 end);
    Ref<DragArrowHandler> ShowWithHandler(glm::vec2 start, glm::vec2 end);
    /// Between two places of the scene. It never waits at the end point.
    void ShowInWorldSpace(glm::vec3 start, glm::vec3 end);
    void Hide();

    /// While set, it presses on at the end point instead of going back.
    bool StopOnEnd = false;

protected:
    void OnDisable() override;

private:
    void Begin(glm::vec3 start, glm::vec3 end, bool inWorldSpace);
    Task<> ShowAsync(glm::vec3 start, glm::vec3 end, CancellationToken ct);
    Task<> PositionAnimationAsync(CancellationToken ct);
    Task<> LeaveEndAsync(CancellationToken ct);
    platform::Tween Fade(float alpha, CancellationToken ct);
    void StandAt(glm::vec3 place);

    platform::Tweens& _tweens;
    Frames& _frames;
    platform::Handle<platform::SceneObject> _arrow;
    platform::Handle<platform::CanvasGroup> _canvasGroup;
    int _animationTimes = 2;                                                   // it presses so often at each end
    float _pressDuration = 0.5f, _moveDuration = 0.7f, _fadeDuration = 0.2f;   // seconds
    float _pressScale = 0.86f;
    std::optional<CancellationSource> _cts;
    bool _inWorldSpace = false;   // the places of the present showing

    BOOST_DESCRIBE_CLASS(DragArrowController, (), (), (),
                         (_arrow, _canvasGroup, _animationTimes, _pressDuration, _moveDuration, _fadeDuration,
                          _pressScale))
};

}   // namespace battle
