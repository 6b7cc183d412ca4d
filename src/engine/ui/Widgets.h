#pragma once
#include <boost/describe/class.hpp>
#include <initializer_list>
#include <string>

#include "base/tasks/Task.h"
#include "engine/Fwd.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Colour.h"

namespace platform {
class Animator;
class Button;
class ComponentTable;
class Image;
class Slider;
class Text;
}   // namespace platform

namespace engine {

/// A text with places for numbers, authored as "{0}/{1}".
class ParamText final : public platform::Component {
public:
    void SetValues(std::initializer_list<std::string> values);

private:
    std::string _textFormat;
    platform::Handle<platform::Text> _text;
    BOOST_DESCRIBE_CLASS(ParamText, (), (), (), (_textFormat, _text))
};

/// A bar with its figures on it.
class TextSlider final : public platform::Component {
public:
    void SetValues(int currentValue, int maxValue);
    void SetValue(float value, bool showText);

private:
    platform::Handle<ParamText> _text;
    platform::Handle<platform::Slider> _slider;
    BOOST_DESCRIBE_CLASS(TextSlider, (), (), (), (_text, _slider))
};

/// Shows one of two objects.
class SceneObjectSwitch final : public platform::Component {
public:
    void SetState(bool active);

private:
    platform::Handle<platform::SceneObject> _active, _disactive;
    BOOST_DESCRIBE_CLASS(SceneObjectSwitch, (), (), (), (_active, _disactive))
};

/// Plays its one clip when it is asked to. Its animator works only meanwhile, so a page full of counters costs nothing.
class SingleAnimationPlayer final : public platform::Component {
public:
    /// Ends with the clip, which then rests in its last picture. An earlier play ends first. With `keepAnimationAfter`
    /// the animator goes on working, also when the token has ended the wait.
    Task<> PlayAnimation(CancellationToken token, bool keepAnimationAfter = false);
    void SetAnimatorEnabled(bool enabled);
    /// From now on the token no longer stops the animator.
    void DisposeRegistration() noexcept { _registration.Remove(); }

protected:
    void OnCreate() override { SetAnimatorEnabled(false); }
    void OnRestored() override { SetAnimatorEnabled(false); }
    void OnDestroy() override { DisposeRegistration(); }

private:
    platform::ClipName _clip;
    platform::Handle<platform::Animator> _animator;
    bool _keepAnimationAfter = false;
    int _plays = 0;
    CancellationRegistration _registration;
    BOOST_DESCRIBE_CLASS(SingleAnimationPlayer, (), (), (), (_clip, _animator))
};

/// Makes a text paler while its button can't be touched, where the text has a colour of its own and no panel gives it
/// one.
class TextColorTransition final : public platform::Component {
protected:
    void OnStart() override;
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    platform::Handle<platform::Text> _textComponent;
    platform::Colour _notInteractableColor{glm::vec4(0.5f, 0.5f, 0.5f, 1)};
    platform::Handle<platform::Button> _button;   // none: the one on the same object
    platform::Colour _defaultColor;
    BOOST_DESCRIBE_CLASS(TextColorTransition, (), (), (), (_textComponent, _notInteractableColor, _button))
};

/// Puts its object at a fixed place of the world, at its own size, whatever stands above it.
class WorldAnchor final : public platform::Component {
protected:
    void OnStart() override;

private:
    glm::vec3 _worldPosition{0}, _worldRotation{0};   // degrees
    BOOST_DESCRIBE_CLASS(WorldAnchor, (), (), (), (_worldPosition, _worldRotation))
};

/// Blends from the picture of `dummy` to that of `origin`, which lies in the same place. The dummy is gone afterwards.
Task<> ChangeImageAsync(platform::Tweens& tweens, platform::Image& origin, platform::Image& dummy, float seconds,
                        CancellationToken token);

/// Everything of the framework that a template may name.
void RegisterWidgets(platform::ComponentTable& table);

}   // namespace engine
