/*
 * Plays the sounds, music and ambience of a battle. SetWorld only stores the choice, so it must
 * come before Play, which looks up the world's paths; an unknown world gives a warning and
 * silence.
 */
#include "stage/view/scene/BattleSounds.h"

#include "base/log/EngineLog.h"

namespace battle {

namespace {

// Ties a running sound to its holder: it starts with the object and is released by Dispose.
class Loop final : public virtual IDisposable {
public:
    explicit Loop(platform::SoundInstance sound) : _sound(std::move(sound)) { _sound.Start(); }
    void Dispose() override { _sound.Release(); }

private:
    platform::SoundInstance _sound;
};

}   // namespace

Ref<IDisposable> BattleSounds::StartLoop(std::string_view eventPath) { return New<Loop>(_audio.Create(eventPath)); }

BattleSoundController::~BattleSoundController() {
    Stop();
    _music.Release();
    _ambience.Release();
}

void BattleSoundController::SetWorld(std::string worldId, bool worldBoss) {
    _worldId = std::move(worldId);
    _worldBoss = worldBoss;
}

void BattleSoundController::Play() {
    const WorldSoundConfig* world = _config.GetConfig(_worldId);
    if (!world) {
        EngineLog::Warning("BattleSoundConfig.json has no music for " + _worldId);
        return;
    }
    _music = _audio.Create(_worldBoss ? world->BossMusicPath : world->CombatMusicPath);
    if (_music.IsValid()) {
        // Both parameters are written each time, so none keeps its value from an earlier battle.
        // With the default values a boss fight sets 1 for the boss and 0 for combat.
        _audio.SetParameter(_config.BossMusicParam, _worldBoss ? world->BossMusicParam : 0);
        _audio.SetParameter(_config.CombatMusicParam, _worldBoss ? 0 : world->CombatMusicParam);
        _music.Start();
    }
    _ambience = _audio.Create(world->AmbienceMusicPath);
    _ambience.Start();
}

void BattleSoundController::Stop() {
    _music.Stop();
    _ambience.Stop();
}

}   // namespace battle
