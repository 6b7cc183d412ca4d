#pragma once
#include <optional>

#include <boost/describe/class.hpp>

#include "base/tasks/Frames.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Colour.h"

namespace platform {
class Text;
}

namespace battle {
using namespace base;

/// A mark on a card of the hand that pulses while it is shown.
class BuffIndicator final : public platform::Component {
public:
    explicit BuffIndicator(Frames& frames) : _frames(frames) {}

    void SetActiveEffect(bool state) { Owner().SetActive(state); }
    void SetText(const std::string& text);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Task<> PulseAsync(CancellationToken ct);
    void UpdateView(float value, bool forward);

    Frames& _frames;
    platform::Colour _targetColor{0x00FF00};
    float _changingAlphaDuration = 0.5f;            // seconds of each half of a pulse
    float _targetAlpha = 0.3f, _textScale = 1.1f;   // at its low point
    platform::Handle<platform::Text> _text;
    std::optional<CancellationSource> _tokenSource;   // while it pulses

    BOOST_DESCRIBE_CLASS(BuffIndicator, (), (), (),
                         (_targetColor, _changingAlphaDuration, _targetAlpha, _textScale, _text))
};

}   // namespace battle
