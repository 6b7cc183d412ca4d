#pragma once
#include <boost/describe/class.hpp>
#include <string>

#include "base/tasks/Task.h"
#include "engine/Fwd.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Colour.h"

namespace platform {
class ComponentTable;
class Text;
}   // namespace platform

namespace engine {

class SingleAnimationPlayer;

/// The colours of a gain and of a loss.
struct AnimatedValueUiConfig {
    platform::Colour PositiveColor{0x00FF00}, NegativeColor{0xFF0000};
    const platform::Colour& GetColor(bool isPositive) const noexcept {
        return isPositive ? PositiveColor : NegativeColor;
    }
    BOOST_DESCRIBE_CLASS(AnimatedValueUiConfig, (), (PositiveColor, NegativeColor), (), ())
};

/// A number that shows how it has changed: the old value, the difference and the new one. For purses and ratings; see
/// the template ui/Counter.
class AnimatedValueText final : public platform::Component {
public:
    explicit AnimatedValueText(platform::Tweens& tweens) : _tweens(tweens) {}

    /// At once and without a word: the first value. Nothing of an earlier change stays in sight.
    void SetValue(int newValue);
    int CurrentValue() const noexcept { return _currentValue; }
    /// Ends when the new value has its usual colour again, at once if nothing changes. A cancelled token only cuts the
    /// animation short. `keepAnimationAfter` leaves the last picture, colours included.
    Task<> ChangeValueWithDeltaAsync(int newValue, CancellationToken token, bool keepAnimationAfter);

protected:
    void OnCreate() override { ResetTexts(); }
    void OnRestored() override { ResetTexts(); }

private:
    void ResetTexts();
    Task<> PlayAnimation(bool keepAnimationAfter, CancellationToken token);

    platform::Tweens& _tweens;
    platform::Handle<platform::Text> _currentValueText, _deltaValueText, _oldValueText;
    platform::Handle<SingleAnimationPlayer> _valueAnimationPlayer;
    platform::Colour _defaultColor;
    AnimatedValueUiConfig _animatedValueUiConfig;
    int _currentValue = 0;
    int _plays = 0;   // of two that overlap, the later one has the texts

    BOOST_DESCRIBE_CLASS(AnimatedValueText, (), (), (),
                         (_currentValueText, _deltaValueText, _oldValueText, _valueAnimationPlayer, _defaultColor,
                          _animatedValueUiConfig))
};

/// Counts to its number, fast at first: what a run has brought.
class CountingText final : public platform::Component {
public:
    explicit CountingText(platform::Tweens& tweens) : _tweens(tweens) {}

    void SetValue(int value);
    /// From what it shows now. Ends with the exact number.
    platform::Tween CountTo(int value, CancellationToken token = {});

private:
    platform::Tweens& _tweens;
    std::string _textFormat = "{0}";
    float _seconds = 0.7f;
    int _shown = 0;
    platform::Tween _counting;
    BOOST_DESCRIBE_CLASS(CountingText, (), (), (), (_textFormat, _seconds))
};

void RegisterCounters(platform::ComponentTable& table);

}   // namespace engine
