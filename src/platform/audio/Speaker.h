#pragma once
#include <memory>
#include <thread>

#include "platform/audio/Audio.h"

union SDL_Event;

namespace platform {

/// Plays the sounds on the machine's device, if there is one, for as long as it lives. A sound server may take half a
/// minute to answer, or never do: only a thread of its own asks it, and nobody waits for that one.
class Speaker {
public:
    explicit Speaker(Ref<Audio> audio);
    ~Speaker();
    Speaker(const Speaker&) = delete;
    Speaker& operator=(const Speaker&) = delete;

    /// Hand it the events of the window: when its device is pulled out, or the sound server ends, it goes on with the
    /// next one that there is.
    void Take(const SDL_Event& event);
    /// All sounds stand still, and go on later where they were.
    void Pause(bool pause);

private:
    class Line;
    std::shared_ptr<Line> _line;
    std::thread _thread;
};

}   // namespace platform
