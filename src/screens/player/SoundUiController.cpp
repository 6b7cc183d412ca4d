#include "screens/player/SoundUiController.h"

namespace screens {

void SoundUiController::Initialize(engine::SoundType type, engine::ISoundService& sounds, platform::Audio& audio) {
    _onToggle.Remove();
    _onVolume.Remove();
    const auto params = sounds.GetSoundParams(type);
    VolumeSlider->SetValue(params.Volume);
    Sounds->SetOn(!params.Mute);
    _onToggle = Sounds->Changed.Subscribe([type, &sounds](bool isOn) { sounds.SetMute(type, !isOn); });
    _onVolume = VolumeSlider->Changed.Subscribe([this, type, &sounds, &audio](float volume) {
        sounds.SetMute(type, volume <= 0);
        sounds.SetVolume(type, volume);
        if (Sounds->IsOn() != (volume > 0)) Sounds->SetOn(volume > 0);
        if (_test.State() != platform::PlaybackState::Stopped) return;   // one is enough to hear it
        _test = audio.Create(TestSoundEvent);
        _test.SetVolume(volume);   // of the music, too, which has another bus
        _test.Start();
        _test.Release();
    });
}

}   // namespace screens
