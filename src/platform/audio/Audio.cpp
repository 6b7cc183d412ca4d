/*
 * Turns event paths into sounds kept in one map by number, and mixes them to stereo in short
 * blocks. Calls from the game set states and targets; MixBlock then slides what is heard towards
 * them and ends a sound that has run out or faded away. Handles carry only the number and reach
 * the sound through With, which holds the lock for the whole action. A sound leaves the map in
 * Update, once it is both released and stopped. If no device asks for samples, Update mixes into a
 * buffer that nobody plays, so fades and endings still come.
 */
#include "platform/audio/Audio.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "base/log/EngineLog.h"
#include "platform/assets/TextLines.h"
#include "platform/audio/Limiter.h"

namespace platform {
namespace {

constexpr float kVolumeSeconds = 0.03f;   // a jump would click
constexpr float kLayerSeconds = 1.5f;
constexpr float kHushSeconds = 0.3f;
constexpr float kMusicFadeSeconds = 1.5f, kEffectFadeSeconds = 0.25f;
// Half a fade, since RoomFor opens only when the leaving music has sunk to half: with a fade of
// 1.5 seconds the room grows from 0 to 1 in the last 0.75, and Entry can just keep up.
constexpr float kMusicEntrySeconds = kMusicFadeSeconds / 2;
constexpr float kOneMomentSeconds = 0.05f;   // what begins within it is heard as one
constexpr std::chrono::milliseconds kPatience{500};
constexpr float kKeptSeconds = 5;     // longer waves go when they no longer sound
constexpr std::size_t kBlock = 128;   // frames between two looks at the volumes

// It does not pass the target but lands on it exactly, which the test for Fade == 0 in MixBlock
// relies on.
float Towards(float value, float target, float step) { return value + std::clamp(target - value, -step, step); }

}   // namespace

struct Audio::Sound {
    struct Layer {
        std::shared_ptr<const PackedWave> Data;
        PackedWave::Reader Reader = {};
        float Heard = 1, Target = 1;
    };
    const SoundEvent* Event = nullptr;
    std::vector<Layer> Layers;
    PlaybackState State = PlaybackState::Stopped;
    bool Released = false;   // nobody holds it: it goes when it has ended
    double Position = 0;     // in frames
    float Pitch = 1, Strength = 1, Volume = 1, Heard = 1, Fade = 1;
    float Entry = 1;           // music that loops comes in while other music leaves
    // Points into _places. A std::map leaves its elements where they are when others are added, so
    // the pointer stays good.
    double* Place = nullptr;   // for it to go on there the next time
    CancellationRegistration OnCancel;

    bool Loops() const { return Layers.front().Data->Loops(); }
    bool Covers(const Sound& other) const {
        return std::ranges::find(Event->Covers, other.Event->Layers.front().Wave) != Event->Covers.end();
    }
    // Only a playing sound reacts, so a second call does not start the fade again. A one-shot that
    // has not been mixed yet has nothing to fade and stops at once.
    void FadeOut() {
        if (State != PlaybackState::Playing) return;
        const bool wasHeard = Position > 0 || Loops();   // a loop is there each time it begins anew
        State = wasHeard ? PlaybackState::FadingOut : PlaybackState::Stopped;
    }
};

// ---- for the game, on the main thread ----

Audio::Audio(FrameLoop& frames, const ContentPaths& paths)
    : _frames(frames),
      _paths(paths),
      _table(ReadSoundTable(paths)),
      _everyFrame(frames.Tick.Subscribe([this] { Update(); })) {}

Audio::~Audio() {
    for (auto& [id, sound] : _sounds) sound.OnCancel.Remove();
}

template <class F>
auto Audio::With(int id, F action) {
    using Result = std::invoke_result_t<F, Sound&>;
    // The lock is held while the action runs and is not recursive: an action must not call With or
    // anything else that locks. For a number that is gone the answer is the default, false or
    // Stopped.
    const std::lock_guard lock(_lock);
    const auto found = _sounds.find(id);
    if constexpr (std::is_void_v<Result>) {
        if (found != _sounds.end()) action(found->second);
    } else {
        return found != _sounds.end() ? action(found->second) : Result{};
    }
}

SoundInstance::SoundInstance(Audio& audio, int id) : _audio(&audio), _id(id) {}

bool SoundInstance::IsValid() const {
    Audio* audio = _audio.Get();
    return audio && audio->With(_id, [](Audio::Sound& sound) { return !sound.Released; });
}
void SoundInstance::Start() {
    if (IsValid()) _audio.Get()->StartSound(_id);
}
void SoundInstance::Stop() {
    if (IsValid()) _audio.Get()->With(_id, [](Audio::Sound& sound) { sound.FadeOut(); });
}
// A one-shot plays on to its end, but the handle is no longer valid from here on, so State says
// Stopped while the sound may still be heard.
void SoundInstance::Release() {
    if (!IsValid()) return;
    _audio.Get()->With(_id, [](Audio::Sound& sound) {
        sound.Released = true;
        if (sound.Loops()) sound.FadeOut();
    });
}
PlaybackState SoundInstance::State() const {
    return IsValid() ? _audio.Get()->With(_id, [](Audio::Sound& sound) { return sound.State; })
                     : PlaybackState::Stopped;
}
bool SoundInstance::IsOneShot() const {
    return IsValid() && _audio.Get()->With(_id, [](Audio::Sound& sound) { return !sound.Loops(); });
}
void SoundInstance::SetVolume(float volume) {
    if (IsValid()) _audio.Get()->With(_id, [volume](Audio::Sound& sound) { sound.Volume = volume; });
}

SoundInstance Audio::Create(std::string_view path) {
    const int id = Make(path);
    return id ? SoundInstance(*this, id) : SoundInstance();
}

void Audio::Play(std::string_view path, const CancellationToken& token) {
    if (!path.empty()) Begin(path, token);
}

Task<> Audio::PlayAsync(std::string path, CancellationToken token) {
    if (path.empty()) {
        EngineLog::Warning("IsNullOrEmpty sound event path");
        co_return;
    }
    const int id = Begin(path, token);
    // If Begin failed, 0 is found nowhere, With answers false and the wait ends at once. The same
    // goes for a sound that Update has already erased.
    while (With(id, [](Sound& sound) { return sound.State != PlaybackState::Stopped; }))
        co_await _frames.NextAsync(token);
}

int Audio::Begin(std::string_view path, const CancellationToken& token) {
    const int id = Make(path);
    if (id == 0) {
        EngineLog::Error(fmt::format("Not valid sound {}", path));
        return 0;
    }
    if (!token.IsCancelled()) StartSound(id);
    // Taken off when the sound has ended: a screen's token outlives hundreds of taps.
    auto onCancel = token.Register([this, id] { With(id, [](Sound& sound) { sound.FadeOut(); }); });
    With(id, [&](Sound& sound) {
        sound.Released = true;
        sound.OnCancel = std::move(onCancel);
    });
    return id;
}

int Audio::CountPlaying(std::string_view path) {
    const auto event = _table.find(path);
    const std::lock_guard lock(_lock);
    return static_cast<int>(std::ranges::count_if(_sounds, [&](const auto& each) {
        return event != _table.end() && each.second.Event == &event->second &&
               each.second.State == PlaybackState::Playing;
    }));
}

// Asked is raised even for an unknown path. Waves are loaded before the lock is taken, so the
// device thread does not wait for the disk. A wave that cannot be loaded, or a layer of another
// length, is logged and gives 0.
int Audio::Make(std::string_view path) {
    Asked.Raise(path);
    const auto event = _table.find(path);
    if (event == _table.end()) return 0;
    Sound sound;
    sound.Event = &event->second;
    try {
        for (const auto& layer : event->second.Layers) {
            sound.Layers.push_back({WaveOf(layer.Wave)});
            if (sound.Layers.back().Data->Frames() != sound.Layers.front().Data->Frames())
                throw ContentError(
                    fmt::format("{}: {} is not as long as the sound it is laid over", WaveSource(layer.Wave), path));
        }
    } catch (const std::exception& fault) {
        EngineLog::Error(fault.what());
        return 0;
    }
    const std::lock_guard lock(_lock);
    _sounds.emplace(++_lastId, std::move(sound));
    return _lastId;
}

// _waves holds weak references: a wave of 5 seconds or more lives as long as some sound holds it
// and is loaded again later, while _keptWaves keeps a shorter one. If loading throws, the empty
// entry just means another try next time.
std::shared_ptr<const PackedWave> Audio::WaveOf(const std::string& name) {
    auto& known = _waves[name];
    if (auto wave = known.lock()) return wave;
    const auto wave = std::make_shared<const PackedWave>(LoadWave(_paths, name));
    if (wave->Seconds() < kKeptSeconds) _keptWaves.push_back(wave);
    known = wave;
    return wave;
}

void Audio::StartSound(int id) {
    With(id, [this](Sound& sound) {
        std::vector<Sound*> others;   // that begin in the same moment
        for (auto& [otherId, other] : _sounds) {
            if (&other != &sound && other.State == PlaybackState::Playing &&
                other.Position < kOneMomentSeconds * Wave::kRate)
                others.push_back(&other);
        }
        const auto same = std::ranges::count_if(
            others, [&](const Sound* other) { return other->Layers.front().Data == sound.Layers.front().Data; });
        sound.State = PlaybackState::Playing;
        sound.Position = 0;
        sound.Fade = sound.Entry = 1;
        sound.Heard = sound.Volume;
        // Further starts of the same wave in one moment are weaker by the square: the second gets
        // 1/4, the third 1/9, so three come to about 1.36 of one. A Variation of 0.1 also spreads
        // the pitch by a tenth either way and lowers the strength by up to a fifth.
        const float variation = sound.Event->Variation;
        sound.Pitch = sound.Event->Pitch * (1 + _random.Range(-variation, variation));
        sound.Strength = (1 - _random.Range(0.0f, 2 * variation)) / static_cast<float>((1 + same) * (1 + same));
        // Asked both ways, so it does not matter which of the two began first. The covered one
        // runs on at strength 0 and ends in its own time.
        for (Sound* other : others) {
            if (sound.Covers(*other)) other->Strength = 0;
            if (other->Covers(sound)) sound.Strength = 0;
        }
        if (sound.Event->Bus == SoundBus::Music && sound.Loops()) {
            sound.Place = &_places[sound.Event];
            sound.Position = *sound.Place;
            // Entry stays 1 only for music that begins at its start, hushes nothing and finds full
            // room; otherwise it comes in from 0.
            if (sound.Position > 0 || sound.Event->Hush > 0 || RoomFor(sound) < 1) sound.Entry = 0;
            for (auto& [leavingId, leaving] : _sounds) {   // the same music stays where it was on its way out
                if (leaving.Event != sound.Event || leaving.State != PlaybackState::FadingOut) continue;
                // It takes over the loudness of the one that leaves: with Entry 1 and Fade 0.4 it
                // goes on from 0.4 instead of 0.
                sound.Entry = leaving.Entry * leaving.Fade;
                leaving.State = PlaybackState::Stopped;
            }
        }
        for (std::size_t i = 0; i < sound.Layers.size(); ++i)
            sound.Layers[i].Heard = sound.Layers[i].Target = LayerVolume(sound.Event->Layers[i]);
    });
}

Audio::Bus& Audio::BusOf(std::string_view path) {
    if (path == "bus:/") return _buses[Master];
    if (path == "bus:/Music") return _buses[Music];
    if (path == "bus:/Effect") return _buses[Effect];
    throw std::invalid_argument(
        fmt::format("There is no sound bus \"{}\"; use bus:/, bus:/Music or bus:/Effect", path));
}
void Audio::SetBusVolume(std::string_view bus, float volume) {
    const std::lock_guard lock(_lock);
    BusOf(bus).Volume = volume;
}
void Audio::SetBusMute(std::string_view bus, bool mute) {
    const std::lock_guard lock(_lock);
    BusOf(bus).Mute = mute;
}

void Audio::SetParameter(std::string_view name, float value) {
    const std::lock_guard lock(_lock);
    _parameters.insert_or_assign(std::string(name), value);
    for (auto& [id, sound] : _sounds) {
        for (std::size_t i = 0; i < sound.Layers.size(); ++i)
            sound.Layers[i].Target = LayerVolume(sound.Event->Layers[i]);
    }
}

// A straight line from Silent to Full, in either direction: with Silent 2 and Full 6, a value of 3
// gives 0.25; with Silent 1 and Full 0, a value of 0.25 gives 0.75. Beyond the ends it is clamped.
float Audio::LayerVolume(const SoundEvent::Layer& layer) const {
    if (layer.Parameter.empty()) return 1;
    const auto found = _parameters.find(layer.Parameter);
    const float value = found == _parameters.end() ? 0 : found->second;
    return std::clamp((value - layer.Silent) / (layer.Full - layer.Silent), 0.0f, 1.0f);
}

/// The share of its volume that other music leaves to this one.
float Audio::RoomFor(const Sound& music) const {
    // The greatest claim counts, not the sum. Leaving music with Entry 1 claims twice its Fade: at
    // 0.5 it still takes everything, at 0.25 half.
    float taken = 0;
    for (const auto& [id, other] : _sounds) {
        if (&other == &music || other.Event->Bus != SoundBus::Music || other.State == PlaybackState::Stopped) continue;
        const bool isLeaving = other.State == PlaybackState::FadingOut;
        taken = std::max(taken, isLeaving ? 2 * other.Fade * other.Entry : other.Event->Hush);
    }
    return std::clamp(1 - taken, 0.0f, 1.0f);
}

// Asked anew in each block, so a music fade of 1.5 seconds speeds up to the pace of 0.3 as soon as
// music with a Hush plays, even if the event names a longer one.
float Audio::FadeSeconds(const SoundEvent& event) const {
    if (event.Bus == SoundBus::Effect) return event.Fade > 0 ? event.Fade : kEffectFadeSeconds;
    // Pictures do not wait for their music, so what hushes others drives out those that are still leaving.
    const bool isDrivenOut = std::ranges::any_of(_sounds, [](const auto& each) {
        const Sound& other = each.second;
        return other.Event->Bus == SoundBus::Music && other.Event->Hush > 0 && other.State == PlaybackState::Playing;
    });
    return isDrivenOut ? kHushSeconds : event.Fade > 0 ? event.Fade : kMusicFadeSeconds;
}

void Audio::Update() {
    std::vector<Sound> ended;   // freed after the lock: the device must not wait for it
    const std::lock_guard lock(_lock);
    if (!_driven || RealClock::now() - _lastMix > kPatience) {
        _unheard.resize(2 * static_cast<std::size_t>(_frames.DeltaTime(TimeKind::Unscaled) * Wave::kRate));
        MixAll(_unheard);
    }
    for (auto it = _sounds.begin(); it != _sounds.end();) {
        const bool over = it->second.Released && it->second.State == PlaybackState::Stopped;
        if (over) it->second.OnCancel.Remove(), ended.push_back(std::move(it->second));
        it = over ? _sounds.erase(it) : std::next(it);
    }
}

void Audio::SetDriven(bool driven) {
    const std::lock_guard lock(_lock);
    _driven = driven;
    // Counts as a mix, so that a new device has the whole of kPatience to ask for its first
    // samples.
    _lastMix = RealClock::now();
}

// ---- for the ear, on any thread ----

void Audio::Mix(std::span<float> samples) {
    const std::lock_guard lock(_lock);
    _lastMix = RealClock::now();
    MixAll(samples);
}

// The caller holds the lock. Limited comes after the sum, since sounds that are each soft enough
// can together go past 1.
void Audio::MixAll(std::span<float> samples) {
    std::ranges::fill(samples, 0.0f);
    for (std::size_t at = 0; at < samples.size(); at += 2 * kBlock)
        MixBlock(samples.subspan(at, std::min(2 * kBlock, samples.size() - at)));
    for (float& sample : samples) sample = Limited(sample);
}

// Volumes are taken at the start and at the end of the block, and the gain runs in a straight line
// between. What is `after` here is `before` in the next block unless a call changes the sound
// meanwhile, so no step is heard at the seam.
void Audio::MixBlock(std::span<float> samples) {
    const std::size_t frames = samples.size() / 2;
    const float seconds = static_cast<float>(frames) / Wave::kRate;

    float busBefore[3], busAfter[3];
    for (std::size_t i = 0; i < 3; ++i) {
        busBefore[i] = _buses[i].Heard;
        busAfter[i] = _buses[i].Heard =
            Towards(_buses[i].Heard, _buses[i].Mute ? 0 : _buses[i].Volume, seconds / kVolumeSeconds);
    }
    float hush = 0;
    for (const auto& [id, sound] : _sounds)
        if (sound.State != PlaybackState::Stopped && sound.Event->Bus == SoundBus::Effect)
            hush = std::max(hush, sound.Event->Hush);
    // A sound that nobody hears hushes nobody.
    const float music = 1 - hush * std::min(busAfter[Effect], 1.0f);
    // _unhushed is read before it is moved, so the old value goes with busBefore and the new one
    // with busAfter. With a Hush of 0.8 and the effect bus at 0.5, music sinks towards 0.6.
    busBefore[Music] *= _unhushed;
    busAfter[Music] *= _unhushed = Towards(_unhushed, music, seconds / kHushSeconds);

    for (auto& [id, sound] : _sounds) {
        if (sound.State == PlaybackState::Stopped) continue;
        const bool isMusic = sound.Event->Bus == SoundBus::Music;
        const int bus = isMusic ? Music : Effect;
        const float volume = sound.Event->Volume * sound.Strength;
        float before = volume * sound.Heard * sound.Fade * sound.Entry * busBefore[bus] * busBefore[Master];
        sound.Heard = Towards(sound.Heard, sound.Volume, seconds / kVolumeSeconds);
        // While the music fades out, Entry stands still, so that it cannot grow louder again when
        // room opens.
        if (sound.Place && sound.State == PlaybackState::Playing)
            sound.Entry = Towards(sound.Entry, RoomFor(sound), seconds / kMusicEntrySeconds);
        if (sound.State == PlaybackState::FadingOut)
            sound.Fade = Towards(sound.Fade, 0, seconds / FadeSeconds(*sound.Event));
        float after = volume * sound.Heard * sound.Fade * sound.Entry * busAfter[bus] * busAfter[Master];

        const int length = sound.Layers.front().Data->Frames();
        double position = 0;
        for (auto& layer : sound.Layers) {
            const float from = before * layer.Heard;
            layer.Heard = Towards(layer.Heard, layer.Target, seconds / kLayerSeconds);
            const float step = (after * layer.Heard - from) / static_cast<float>(frames);
            // The frames that are heard now, and the one after them.
            const int first = static_cast<int>(sound.Position);
            // The three extra frames cover the fraction that Position begins with and the
            // neighbour after the last frame: 128 frames at a pitch of 1.25 read 163.
            const auto heard = 3 + static_cast<std::size_t>(static_cast<float>(frames) * sound.Pitch);
            std::int16_t data[2 * (3 + static_cast<std::size_t>(kBlock * 2 * kHighestPitch))];   // which may vary
            layer.Reader.Read(*layer.Data, first, std::span(data).first(2 * heard));
            position = sound.Position;
            float gain = from / 32768;
            // A one-shot leaves the rest of the block as it is. A loop may run past its length
            // here, because Read has already put the beginning behind the end.
            for (std::size_t i = 0; i < frames && (position < length || sound.Loops()); ++i) {
                const int now = static_cast<int>(position);
                const float part = static_cast<float>(position - now);
                const std::int16_t* at = data + 2 * (now - first);
                for (int side = 0; side < 2; ++side) {
                    const float a = at[side], b = at[2 + side];
                    samples[2 * i + static_cast<std::size_t>(side)] += gain * (a + (b - a) * part);
                }
                gain += step / 32768;
                position += sound.Pitch;
            }
        }
        // A loop of 1000 frames that reached 1030 goes on at 30. Place is written in each block,
        // so music that is stopped resumes where it was last heard.
        sound.Position = sound.Loops() ? std::fmod(position, length) : position;
        if (sound.Place) *sound.Place = sound.Position;
        const bool over = !sound.Loops() && position >= length;
        if (over || sound.Fade == 0) sound.State = PlaybackState::Stopped;
    }
}

}   // namespace platform
