/*
 * Ties a toggle and a slider to one sound type, and plays a test sound as the slider moves.
 */
#include "screens/player/SoundUiController.h"

namespace screens {

void SoundUiController::Initialize(engine::SoundType type, engine::SoundParams params, engine::ISoundService& sounds,
                                   platform::Audio& audio) {
    // Dropped first, so that setting the controls below can't reach handlers of an earlier call.
    _onToggle.Remove();
    _onVolume.Remove();
    VolumeSlider->SetValue(params.Volume);
    Sounds->SetOn(!params.Mute);
    _onToggle = Sounds->Changed.Subscribe([type, &sounds](bool isOn) { sounds.SetMute(type, !isOn); });
    _onVolume = VolumeSlider->Changed.Subscribe([this, type, &sounds, &audio](float volume) {
        // At 0 the type is muted and the toggle goes off; at 0.3 both are undone.
        sounds.SetMute(type, volume <= 0);
        sounds.SetVolume(type, volume);
        if (Sounds->IsOn() != (volume > 0)) Sounds->SetOn(volume > 0);
        if (!_test.IsValid()) _test = audio.Create(TestSoundEvent);
        if (_test.State() != platform::PlaybackState::Stopped) return;   // one is enough to hear it
        if (type == engine::SoundType::Music) _test.SetVolume(volume);   // it has the bus of the effects
        _test.Start();
    });
}

void SoundUiController::OnDisable() { _test.Release(); }

}   // namespace screens
