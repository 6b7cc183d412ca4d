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

namespace platform {
class Animator;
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

/// Plays its one clip when it is asked to.
class SingleAnimationPlayer final : public platform::Component {
public:
    /// Ends with the clip, which then rests in its last picture. An earlier play ends first.
    Task<> PlayAnimation(CancellationToken token);

private:
    platform::ClipName _clip;
    platform::Handle<platform::Animator> _animator;
    BOOST_DESCRIBE_CLASS(SingleAnimationPlayer, (), (), (), (_clip, _animator))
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
