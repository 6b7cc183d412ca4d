#pragma once
#include <boost/describe/class.hpp>
#include <string>

#include "base/ContentName.h"
#include "engine/balance/KeyableConfigs.h"
#include "platform/audio/Audio.h"
#include "rules/view/IEffects.h"

namespace battle {

/// What is heard in the battles of one world.
struct WorldSoundConfig {
    WorldName WorldId;
    SoundName CombatMusicPath, BossMusicPath, AmbienceMusicPath;
    float CombatMusicParam = 1, BossMusicParam = 1;   // of the layers that belong to it
    BOOST_DESCRIBE_CLASS(WorldSoundConfig, (),
                         (WorldId, CombatMusicPath, BossMusicPath, AmbienceMusicPath, CombatMusicParam, BossMusicParam),
                         (), ())
    std::string_view Key() const noexcept { return WorldId; }
};

/// Written in content/config/BattleSoundConfig.json.
class BattleSoundConfig : public virtual Object {
public:
    engine::KeyableConfigs<WorldSoundConfig, std::string_view> SoundConfigs;
    std::string BossMusicParam = "Boss_music", CombatMusicParam = "Combat_music";   // what the music's layers follow
    BOOST_DESCRIBE_CLASS(BattleSoundConfig, (), (SoundConfigs, BossMusicParam, CombatMusicParam), (), ())

    const WorldSoundConfig* GetConfig(std::string_view worldId) const { return SoundConfigs.TryGetConfig(worldId); }
};

class BattleSounds final : public virtual IBattleSounds {
public:
    explicit BattleSounds(platform::Audio& audio) : _audio(audio) {}

    void PlaySound(std::string_view eventPath, CancellationToken ct) override { _audio.Play(eventPath, ct); }
    Task<> PlaySoundAsync(std::string_view eventPath, CancellationToken ct) override {
        return _audio.PlayAsync(std::string(eventPath), std::move(ct));
    }
    Ref<IDisposable> StartLoop(std::string_view eventPath) override;

private:
    platform::Audio& _audio;
};

/// The music of one battle. It ends with it.
class BattleSoundController final : public virtual IBattleSoundController {
public:
    BattleSoundController(platform::Audio& audio, BattleSoundConfig& config) : _audio(audio), _config(config) {}
    ~BattleSoundController() override;

    /// Whose music plays. The last room of a dungeon has the boss's.
    void SetWorld(std::string worldId, bool worldBoss);
    void Play() override;
    void Stop() override;

private:
    platform::Audio& _audio;
    BattleSoundConfig& _config;
    std::string _worldId;
    bool _worldBoss = false;
    platform::SoundInstance _music, _ambience;
};

}   // namespace battle
