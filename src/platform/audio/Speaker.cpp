#include "platform/audio/Speaker.h"

#include <SDL.h>
#include <fmt/format.h>

#include <condition_variable>

#include "base/log/EngineLog.h"

namespace platform {

constexpr std::chrono::seconds kSearchPause{2};
constexpr std::chrono::seconds kFarewell{1};   // for a server that is slow to let go

/// Between the thread and the others. It stays when a server keeps the thread for ever.
class Speaker::Line {
public:
    explicit Line(Ref<Audio> audio) : _audio(std::move(audio)) {}

    void Serve() {
        // The library cannot begin and end at once: one that was left behind by an earlier speaker goes first.
        static std::mutex& only = *new std::mutex;
        const std::lock_guard alone(only);
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
            while (PlayUntilNews()) {}
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        } else {
            TellSilence();
        }
        SDL_TLSCleanup();   // the library notices the end of its own threads only
        const std::lock_guard lock(_lock);
        _hasEnded = true;
        _changed.notify_all();
    }
    void Take(const SDL_AudioDeviceEvent& event) {
        const std::lock_guard lock(_lock);
        if (event.type == SDL_AUDIODEVICEADDED ? _device != 0 : event.which != _device) return;
        _isNews = true;
        _changed.notify_all();
    }
    void Pause(bool pause) {
        const std::lock_guard lock(_lock);
        _isPaused = pause;
        if (_device) SDL_PauseAudioDevice(_device, pause);
    }
    /// Nothing is mixed any more. False: the thread does not come back in time.
    bool End() {
        std::unique_lock lock(_lock);
        _isOver = true;
        if (_device) SDL_PauseAudioDevice(_device, 1);
        _audio->SetDriven(false);
        _changed.notify_all();
        return _changed.wait_for(lock, kFarewell, [this] { return _hasEnded; });
    }

private:
    /// Opens what there is. False: it is over.
    bool PlayUntilNews() {
        const SDL_AudioDeviceID device = Open();
        if (!device) TellSilence();
        // A server that has ended cannot tell when it is there again. Without one the system tells, and each try in
        // vain would leave lines in the player's console.
        const char* driver = SDL_GetCurrentAudioDriver();
        const bool isServed = driver && driver != std::string_view("alsa");

        std::unique_lock lock(_lock);
        if (device && !_isOver) {
            _device = device;
            _isNews = SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED;   // lost again already
            _audio->SetDriven(true);
            SDL_PauseAudioDevice(device, _isPaused);
        }
        const auto isNews = [this] { return _isNews || _isOver; };
        if (device || !isServed) _changed.wait(lock, isNews);
        else _changed.wait_for(lock, kSearchPause, isNews);
        _device = 0;
        _isNews = false;
        const bool goesOn = !_isOver;
        if (goesOn) _audio->SetDriven(false);
        lock.unlock();
        if (device) SDL_CloseAudioDevice(device);
        return goesOn;
    }
    void TellSilence() {
        const std::lock_guard lock(_lock);
        if (!_isOver && !std::exchange(_hasTold, true)) EngineLog::Info(fmt::format("No sound: {}", SDL_GetError()));
    }
    SDL_AudioDeviceID Open() const {
        SDL_AudioSpec wanted{};
        wanted.freq = Wave::kRate;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = 512;   // 16 ms: a tap sounds like a tap
        wanted.userdata = _audio.Get();
        wanted.callback = [](void* self, Uint8* bytes, int size) {
            static_cast<Audio*>(self)->Mix(
                {reinterpret_cast<float*>(bytes), static_cast<std::size_t>(size) / sizeof(float)});
        };
        return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    }

    const Ref<Audio> _audio;
    std::mutex _lock;
    std::condition_variable _changed;
    SDL_AudioDeviceID _device = 0;   // none while the thread is busy with the server
    bool _isPaused = false, _isNews = false, _isOver = false, _hasEnded = false, _hasTold = false;
};

Speaker::Speaker(Ref<Audio> audio)
    : _line(std::make_shared<Line>(std::move(audio))), _thread([line = _line.get()] { line->Serve(); }) {}

Speaker::~Speaker() {
    if (_line->End()) {
        _thread.join();
    } else {
        static auto& kept = *new std::vector<std::shared_ptr<Line>>;
        kept.push_back(std::move(_line));
        _thread.detach();
    }
}

void Speaker::Pause(bool pause) { _line->Pause(pause); }

void Speaker::Take(const SDL_Event& event) {
    const bool isMine = event.type == SDL_AUDIODEVICEREMOVED || event.type == SDL_AUDIODEVICEADDED;
    if (isMine && !event.adevice.iscapture) _line->Take(event.adevice);
}

}   // namespace platform
