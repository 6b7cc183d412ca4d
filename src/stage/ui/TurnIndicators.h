#pragma once
#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/tween/Tweens.h"

namespace platform {
class CanvasGroup;
}

namespace battle {
using namespace base;

/// Lies over the battle while the enemies act.
class EnemyTurnEffect final : public platform::Component {
public:
    explicit EnemyTurnEffect(platform::Tweens& tweens) : _tweens(tweens) {}
    Task<> ShowAsync(CancellationToken token);
    Task<> HideAsync(CancellationToken token);
    void Show();
    void Hide();

private:
    platform::Tweens& _tweens;
    platform::Tween _fade;
    platform::Handle<platform::CanvasGroup> _canvasGroup;
    float _translateDuration = 0.5f;   // seconds
    BOOST_DESCRIBE_CLASS(EnemyTurnEffect, (), (), (), (_canvasGroup, _translateDuration))
};

/// Slides a thing in from beyond the right edge of the viewport to the place where its template has it, and out again.
class ShowFromViewportAnimation final : public platform::Component {
public:
    explicit ShowFromViewportAnimation(platform::Tweens& tweens) : _tweens(tweens) {}
    Task<> ShowAsync(CancellationToken token);
    Task<> HideAsync(CancellationToken token);
    void Show();
    void Hide();

protected:
    void OnCreate() override;

private:
    glm::vec3 HidePosition() const;   // asked for each time: the window may have changed

    platform::Tweens& _tweens;
    platform::Tween _slide;
    platform::Handle<platform::SceneObject> _rect, _viewport;
    float _translateDuration = 0.3f;   // seconds
    glm::vec3 _showPosition{0};
    BOOST_DESCRIBE_CLASS(ShowFromViewportAnimation, (), (), (), (_rect, _viewport, _translateDuration))
};

}   // namespace battle
