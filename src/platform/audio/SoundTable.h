#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/assets/ContentPaths.h"
#include "platform/audio/PackedWave.h"

namespace platform {

enum class SoundBus { Music, Effect };

/// What sounds when the game names an event.
struct SoundEvent {
    /// Several layers sound as one: all begin together and have the same length.
    struct Layer {
        std::string Wave;        // the patch's name
        std::string Parameter;   // follows this global parameter, if there is one: silent at Silent, full at Full
        float Silent = 0, Full = 1;
    };
    SoundBus Bus = SoundBus::Effect;
    std::vector<Layer> Layers;
    float Volume = 1, Pitch = 1;
    float Variation = 0;   // each time it starts, its pitch is up to that share off, and it is up to twice that softer
    float Fade = 0;        // seconds until it is silent when it is stopped; 0: as is usual on its bus
    float Hush = 0;        // the share by which music is softer while it sounds
    std::vector<std::string> Covers;   // waves that are not heard if they begin in the same moment
};

constexpr float kHighestPitch = 2;

/// The events by path, read from content/sounds/events.txt, which explains its own form.
using SoundTable = std::map<std::string, SoundEvent, std::less<>>;
SoundTable ReadSoundTable(const ContentPaths& paths);

// The wave of a patch is made when the program is built.
constexpr std::uint32_t kBakedWaveVersion = 4;
std::string WaveSource(std::string_view name);      // relative to content/
std::string BakedWaveName(std::string_view name);   // relative to the baked folder
/// Takes the baked wave, or makes it now if its patch has been changed since.
PackedWave LoadWave(const ContentPaths& paths, std::string_view name);

}   // namespace platform
