#pragma once
#include <vector>

#include "base/Collections.h"
#include "base/ContentName.h"
#include "base/JsonFwd.h"
#include "engine/save/SaveProvider.h"

namespace platform {
class Audio;
}

namespace engine {

enum class SoundType { Master = 0, Music = 1, Effect = 2 };
BOOST_DESCRIBE_ENUM(SoundType, Master, Music, Effect)

struct SoundState {
    float Value = 1;
    bool Mute = false;
    BOOST_DESCRIBE_CLASS(SoundState, (), (Value, Mute), (), ())
};
/// The part of the saved game that holds what the player has set. A new game has entries for music and effects.
struct SoundStates : ISingletonState {
    ZKDictionary<SoundType, SoundState> States;
    BOOST_DESCRIBE_CLASS(SoundStates, (), (States), (), ())
};

/// Which buses belong to which type. Written in content/config/SoundsSettings.json.
class SoundsSettings : public virtual Object {
public:
    struct SoundInfo {
        SoundType Type = SoundType::Master;
        BusName BusPath;
        BOOST_DESCRIBE_CLASS(SoundInfo, (), (Type, BusPath), (), ())
    };
    std::vector<SoundInfo> SoundInfos;
    SoundName TestSoundEvent = "event:/UI/info_tap";   // for trying a volume; the game's sliders name their own
    BOOST_DESCRIBE_CLASS(SoundsSettings, (), (SoundInfos, TestSoundEvent), (), ())

    /// All of them for `Master`.
    std::vector<SoundInfo> GetInfos(SoundType type) const;
};

struct SoundParams {
    bool Mute;
    float Volume;
};

/// The volumes that the player sets. `Master` acts on top of the others: a bus has the product of both volumes, and is
/// silent when either is muted. They reach the buses at once and survive the end of the program. Sounds themselves
/// are played by platform::Audio.
class ISoundService : public virtual Object {
public:
    virtual SoundParams GetSoundParams(SoundType type) const = 0;
    virtual void SetVolume(SoundType type, float volume) = 0;
    /// Leaves the volume as it is.
    virtual void SetMute(SoundType type, bool mute) = 0;
};

class SoundService final : public ISoundService {
public:
    /// Brings what was saved to the buses.
    SoundService(SoundsSettings& settings, SaveProvider<SoundStates>& saveProvider, platform::Audio& audio);

    SoundParams GetSoundParams(SoundType type) const override;
    void SetVolume(SoundType type, float volume) override;
    void SetMute(SoundType type, bool mute) override;

private:
    SoundState& StateOf(SoundType type);
    void Apply(SoundType type);

    SoundsSettings& _settings;
    SaveProvider<SoundStates>& _saveProvider;
    platform::Audio& _audio;
};

}   // namespace engine
