#pragma once
#include <array>
#include <chrono>
#include <map>
#include <memory>
#include <mutex>
#include <span>

#include "base/Event.h"
#include "base/Random.h"
#include "base/Tasks.h"
#include "platform/audio/SoundTable.h"

namespace platform {
using namespace base;

class Audio;

enum class PlaybackState { Stopped, Playing, FadingOut };

/// A sound that its maker starts and stops, such as the steps of somebody who walks. A handle: copies mean the same
/// sound, and dropping them does not end it. Everything does nothing on one that is not valid.
class SoundInstance {
public:
    SoundInstance() noexcept = default;

    /// Made from a known event and not released yet.
    bool IsValid() const;
    /// From the beginning, also while it sounds. Music that loops goes on where it was last heard.
    void Start();
    /// Fades out.
    void Stop();
    /// Hands it back. A looping one fades out, for nobody could stop it any more.
    void Release();
    PlaybackState State() const;
    /// Whether it ends by itself.
    bool IsOneShot() const;
    void SetVolume(float volume);

private:
    friend class Audio;
    SoundInstance(Audio& audio, int id);
    WeakRef<Audio> _audio;
    int _id = 0;
};

/// All sounds of the game, by the paths of their events. Time runs by itself while a `Speaker` plays them, and
/// otherwise with the frames: a game without a sound device is silent, but whoever awaits the end of a sound goes on
/// all the same.
///
/// Music waits until other music that fades out is soft, and makes room for one that hushes it. Several of the same
/// sound at one moment are little louder than one.
class Audio final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    Audio(FrameLoop& frames, const ContentPaths& paths);
    ~Audio() override;

    /// The path of each sound that is asked for, for tools that write down what is heard when.
    Event<std::string_view> Asked;
    /// How many sounds of that event go on.
    int CountPlaying(std::string_view path);

    /// Not valid if there is no such event.
    SoundInstance Create(std::string_view path);

    /// Plays and forgets. Cancelling the token fades the sound out. An empty path is silent.
    void Play(std::string_view path, const CancellationToken& token = {});
    /// The same, and ends when the sound has ended.
    Task<> PlayAsync(std::string path, CancellationToken token);

    /// Buses are "bus:/" for everything, "bus:/Music" and "bus:/Effect". Muting leaves the volume as it is.
    void SetBusVolume(std::string_view bus, float volume);
    void SetBusMute(std::string_view bus, bool mute);

    /// What layers of music follow; 0 until it is set.
    void SetParameter(std::string_view name, float value);

    /// Makes the next moments of sound, left and right in turn, and lets that much time pass. Any thread may call it.
    void Mix(std::span<float> samples);
    /// While somebody calls `Mix`, the frames do not. They take over when he no longer does: a device may be stuck.
    void SetDriven(bool driven);

private:
    friend class SoundInstance;
    struct Sound;
    struct Bus {
        float Volume = 1;
        bool Mute = false;
        float Heard = 1;   // follows the two, quickly but without a click
    };
    enum BusIndex { Master, Music, Effect };

    using RealClock = std::chrono::steady_clock;

    void Update();
    int Make(std::string_view path);   // 0: there is no such sound
    int Begin(std::string_view path, const CancellationToken& token);
    void StartSound(int id);
    std::shared_ptr<const PackedWave> WaveOf(const std::string& name);
    Bus& BusOf(std::string_view path);
    float LayerVolume(const SoundEvent::Layer& layer) const;
    float RoomFor(const Sound& music) const;
    float FadeSeconds(const SoundEvent& event) const;
    void MixAll(std::span<float> samples);
    void MixBlock(std::span<float> samples);
    template <class F>
    auto With(int id, F action);

    FrameLoop& _frames;
    ContentPaths _paths;
    SoundTable _table;
    Random _random;   // its own: what is heard must not change how a seeded battle goes
    Subscription _everyFrame;

    std::map<std::string, std::weak_ptr<const PackedWave>> _waves;
    std::vector<std::shared_ptr<const PackedWave>> _keptWaves;

    std::mutex _lock;   // guards all below: the sound device has a thread of its own
    std::map<int, Sound> _sounds;
    std::array<Bus, 3> _buses;
    float _unhushed = 1;   // what is left of the music while a sound asks for silence
    std::map<std::string, float, std::less<>> _parameters;
    std::map<const SoundEvent*, double> _places;   // of music, in frames: where it was last heard
    int _lastId = 0;
    bool _driven = false;
    RealClock::time_point _lastMix;
    std::vector<float> _unheard;
};

}   // namespace platform
