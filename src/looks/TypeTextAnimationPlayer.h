#pragma once
#include <boost/describe/class.hpp>

#include "base/tasks/Frames.h"
#include "platform/audio/Audio.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/templates/ContentName.h"

namespace platform {
class Text;
}

namespace battle {
using namespace base;

/// content/config/TypeTextAnimationConfig.json
class TypeTextAnimationConfig : public virtual Object {
public:
    /// Seconds. Which of them a player holds tells whether its reader has had enough; the pace is one step a frame.
    float Delay = 0.6f, DelayWhenSkip = 0.1f;
    int NumberOfSymbols = 3;   // of each step
    BOOST_DESCRIBE_CLASS(TypeTextAnimationConfig, (), (Delay, DelayWhenSkip, NumberOfSymbols), (), ())
};

/// Reveals the words of its text bit by bit, with the sound of a pen. The text itself is set by the caller.
class TypeTextAnimationPlayer final : public platform::Component {
public:
    TypeTextAnimationPlayer(Frames& frames, platform::Audio& audio, TypeTextAnimationConfig& config)
        : _frames(frames), _audio(audio), _config(config) {}

    /// Ends when all of it can be seen. Cancelling shows the rest at once and is no error.
    Task<> StartAnimation(std::string text, CancellationToken token);
    /// The reader has had enough: the next tap may close. The words keep coming at their pace.
    void Cancel() noexcept { _delay = _config.DelayWhenSkip; }
    bool IsSkipped() const noexcept { return _delay == _config.DelayWhenSkip || IsCompleted(); }
    bool IsCompleted() const noexcept { return _completed; }

protected:
    void OnDestroy() override;

private:
    Frames& _frames;
    platform::Audio& _audio;
    TypeTextAnimationConfig& _config;
    platform::Handle<platform::Text> _text;
    platform::SoundName _textSoundEvent;
    float _delay = 0;
    bool _completed = false;
    int _run = 0;   // the latest one drives the text
    platform::SoundInstance _textSoundInstance;

    BOOST_DESCRIBE_CLASS(TypeTextAnimationPlayer, (), (), (), (_text, _textSoundEvent))
};

}   // namespace battle
