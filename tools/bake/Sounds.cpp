/*
 * Lists one work for each wave that the sound table uses, which synthesizes it from its source,
 * packs it and saves it.
 */
#include <set>

#include "Kinds.h"
#include "platform/assets/BakedFile.h"
#include "platform/assets/TextLines.h"
#include "platform/audio/SoundTable.h"
#include "platform/audio/Synth.h"

std::vector<bake::Work> bake::Sounds(const platform::ContentPaths& paths) {
    // A set, since layers may share a wave: listed twice, it would be made by two works that could
    // write the same file at once.
    std::set<std::string> names;
    for (const auto& [path, event] : platform::ReadSoundTable(paths))
        for (const auto& layer : event.Layers) names.insert(layer.Wave);

    std::vector<Work> works;
    for (const std::string& name : names) {
        works.push_back({platform::BakedWaveName(name), platform::kBakedWaveVersion, [paths, name] {
                             // Relative to the content folder, both for reading and as the
                             // recorded source.
                             const std::string source = platform::WaveSource(name);
                             const platform::PackedWave wave(
                                 platform::Synthesize(source, platform::ReadWholeFile(paths.Content / source, source)));
                             platform::BakedFile(platform::kBakedWaveVersion, {source}, platform::WriteWave(wave),
                                                 paths)
                                 .Save(paths, platform::BakedWaveName(name));
                         }});
    }
    return works;
}
