#pragma once
#include "base/Event.h"
#include "engine/audio/SoundService.h"
#include "platform/audio/Audio.h"
#include "platform/scene/Handle.h"
#include "platform/ui/Slider.h"

namespace screens {
using namespace base;

/// The volume of the music or of the effects, with a way to silence them. What it sets is heard and saved at once.
class SoundUiController final : public platform::Component {
public:
    /// Shows `params`, which `sounds` has of that type.
    void Initialize(engine::SoundType type, engine::SoundParams params, engine::ISoundService& sounds,
                    platform::Audio& audio);

    platform::Handle<platform::Toggle> Sounds;   // off: muted
    platform::Handle<platform::Slider> VolumeSlider;
    std::string TestSoundEvent = "event:/UI/info_tap";
    BOOST_DESCRIBE_CLASS(SoundUiController, (), (Sounds, VolumeSlider, TestSoundEvent), (), ())

protected:
    void OnDisable() override;

private:
    Subscription _onToggle, _onVolume;
    platform::SoundInstance _test;
};

}   // namespace screens
