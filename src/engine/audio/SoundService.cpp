/*
 * Keeps volume and mute for the sound types in the saved state and pushes the combined values to
 * the audio buses. A setter changes the stored entry first, because Apply reads it back through
 * GetSoundParams, and saves last. The constructor runs Apply for Master, which covers all the
 * listed buses.
 */
#include "engine/audio/SoundService.h"

#include "platform/audio/Audio.h"

namespace engine {

std::vector<SoundsSettings::SoundInfo> SoundsSettings::GetInfos(SoundType type) const {
    std::vector<SoundInfo> infos;
    for (const SoundInfo& info : SoundInfos) {
        if (type == SoundType::Master || info.Type == type) infos.push_back(info);
    }
    return infos;
}

SoundService::SoundService(SoundsSettings& settings, SaveProvider<SoundStates>& saveProvider, platform::Audio& audio)
    : _settings(settings), _saveProvider(saveProvider), _audio(audio) {
    Apply(SoundType::Master);
}

SoundParams SoundService::GetSoundParams(SoundType type) const {
    // A type without an entry counts as unmuted at full volume, and reading it adds no entry;
    // StateOf does that when a setter needs one.
    const SoundState* state = _saveProvider.State.States.Find(type);
    return state ? SoundParams{state->Mute, state->Value} : SoundParams{false, 1};
}

void SoundService::SetVolume(SoundType type, float volume) {
    StateOf(type).Value = volume;
    Apply(type);
    _saveProvider.Save();
}

void SoundService::SetMute(SoundType type, bool mute) {
    StateOf(type).Mute = mute;
    Apply(type);
    _saveProvider.Save();
}

void SoundService::Apply(SoundType type) {
    const SoundParams master = GetSoundParams(SoundType::Master);
    for (const auto& info : _settings.GetInfos(type)) {
        // A Master bus takes 1 here because the master volume is already a factor: at master 0.5
        // it gets 0.5, not 0.25, while a Music bus at 0.8 gets 0.4.
        const SoundParams own =
            info.Type == SoundType::Master ? SoundParams{.Mute = false, .Volume = 1} : GetSoundParams(info.Type);
        _audio.SetBusVolume(info.BusPath, master.Volume * own.Volume);
        _audio.SetBusMute(info.BusPath, master.Mute || own.Mute);
    }
}

SoundState& SoundService::StateOf(SoundType type) {
    auto& states = _saveProvider.State.States;
    if (SoundState* known = states.Find(type)) return *known;
    return states.Add(type, SoundState());
}

}   // namespace engine
