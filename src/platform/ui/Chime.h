#pragma once
#include "platform/audio/Audio.h"
#include "platform/scene/Component.h"
#include "platform/templates/ContentName.h"

namespace platform {

/// Is heard each time its object appears. What loops, such as the music of a page, ends when the object is hidden.
class Chime final : public Component {
public:
    explicit Chime(Audio& audio) : _audio(audio) {}

protected:
    void OnEnable() override {
        if (_sound.empty()) return;
        _heard = _audio.Create(_sound);
        _heard.Start();
    }
    void OnDisable() override { _heard.Release(); }

private:
    Audio& _audio;
    SoundName _sound;
    SoundInstance _heard;

    BOOST_DESCRIBE_CLASS(Chime, (), (), (), (_sound))
};

}   // namespace platform
