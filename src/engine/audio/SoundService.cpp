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
    for (const auto& [type, state] : _saveProvider.State.States) {
        SetVolume(type, state.Value);
        SetMute(type, state.Mute);
    }
}

SoundParams SoundService::GetSoundParams(SoundType type) const {
    const SoundState* state = _saveProvider.State.States.Find(type);
    return state ? SoundParams{state->Mute, state->Value} : SoundParams{false, 1};
}

void SoundService::SetVolume(SoundType type, float volume) {
    for (const auto& info : _settings.GetInfos(type)) _audio.SetBusVolume(info.BusPath, volume);
    StateOf(type).Value = volume;
    _saveProvider.Save();
}

void SoundService::SetMute(SoundType type, bool mute) {
    for (const auto& info : _settings.GetInfos(type)) _audio.SetBusMute(info.BusPath, mute);
    StateOf(type).Mute = mute;
    _saveProvider.Save();
}

SoundState& SoundService::StateOf(SoundType type) {
    auto& states = _saveProvider.State.States;
    if (SoundState* known = states.Find(type)) return *known;
    return states.Add(type, SoundState());
}

}   // namespace engine
