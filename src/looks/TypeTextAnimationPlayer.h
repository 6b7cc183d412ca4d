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

/// Reveals the words of its text bit by bit, with the sound of a pen. The text itself is set by the caller.
class TypeTextAnimationPlayer final : public platform::Component {
public:
    TypeTextAnimationPlayer(Frames& frames, platform::Audio& audio) : _frames(frames), _audio(audio) {}

    /// Ends when all of it can be seen. Cancelling shows the rest at once and is no error.
    Task<> StartAnimation(std::string text, CancellationToken token);
    /// The reader has had enough: the next tap may close. The words keep coming at their pace.
    void Cancel() noexcept { _skipped = true; }
    bool IsSkipped() const noexcept { return _skipped || IsCompleted(); }
    bool IsCompleted() const noexcept { return _completed; }

protected:
    void OnDestroy() override;

private:
    Frames& _frames;
    platform::Audio& _audio;
    platform::Handle<platform::Text> _text;
    platform::SoundName _textSoundEvent;
    int _numberOfSymbols = 3;   // of each frame
    bool _skipped = false, _completed = false;
    int _run = 0;   // the latest one drives the text
    platform::SoundInstance _textSoundInstance;

    BOOST_DESCRIBE_CLASS(TypeTextAnimationPlayer, (), (), (), (_text, _textSoundEvent, _numberOfSymbols))
};

}   // namespace battle
