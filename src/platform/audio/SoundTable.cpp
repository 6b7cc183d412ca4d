/*
 * Reads the table of sound events from sounds/events.txt and gets the wave for a sound's name. An
 * unindented line opens an event with its bus, first wave and options; the indented lines below it
 * add layers to that same event. Names are checked against the patch files while the table is
 * read, so a missing sound shows up then and not when it should play. LoadWave works without the
 * table: it takes a baked wave if there is one, and synthesizes the patch otherwise.
 */
#include "platform/audio/SoundTable.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/assets/BakedFile.h"
#include "platform/assets/TextLines.h"
#include "platform/audio/Synth.h"

namespace platform {
namespace {

std::string ReadWaveName(TextLines& lines, const ContentPaths& paths) {
    const std::string name(lines.Word("the name of a sound"));
    if (!std::filesystem::exists(paths.Content / WaveSource(name)))
        lines.Fail(fmt::format("there is no sound \"{}\"; expected the file content/{}", name, WaveSource(name)));
    return name;
}

// Nothing is returned after Fail, so this relies on Fail not coming back.
SoundBus ReadBus(TextLines& lines) {
    if (lines.TakeIf("Music")) return SoundBus::Music;
    if (lines.TakeIf("Effect")) return SoundBus::Effect;
    lines.Fail(fmt::format("\"{}\" stands where Music or Effect should", lines.Peek()));
}

}   // namespace

SoundTable ReadSoundTable(const ContentPaths& paths) {
    SoundTable table;
    TextLines lines(paths.Content / "sounds/events.txt", "sounds/events.txt");
    // Points into the map while more events are added. A std::map does not move its entries, so
    // the pointer stays valid.
    SoundEvent* event = nullptr;
    while (lines.NextLine()) {
        if (lines.Indented()) {
            if (!event) lines.Fail("a layer stands above the first event");
            SoundEvent::Layer layer{ReadWaveName(lines, paths)};
            layer.Parameter = lines.Word("the name of a parameter");
            layer.Silent = lines.Number("the value at which it is silent");
            layer.Full = lines.Number("the value at which it is full");
            // Silent may be greater than Full, for a layer that fades out as its parameter rises.
            // Equal values would leave no span to fade over.
            if (layer.Silent == layer.Full) lines.Fail("the layer needs two different values to fade between");
            event->Layers.push_back(std::move(layer));
        } else {
            const auto [entry, isNew] = table.try_emplace(std::string(lines.Word("the path of an event")));
            if (!isNew) lines.Fail(fmt::format("{} stands here twice", entry->first));
            event = &entry->second;
            event->Bus = ReadBus(lines);
            // The first layer names no parameter, so it keeps the defaults of Layer.
            event->Layers.push_back({ReadWaveName(lines, paths)});
            // The options may stand in any order. A repeated one replaces the earlier value,
            // except `covers`, which collects its waves.
            while (!lines.Done()) {
                if (lines.TakeIf("volume")) event->Volume = lines.Number("a volume");
                else if (lines.TakeIf("pitch")) event->Pitch = lines.Number("a factor");
                else if (lines.TakeIf("vary")) event->Variation = lines.Number("a share like 0.05");
                else if (lines.TakeIf("fade")) event->Fade = lines.Number("a number of seconds");
                else if (lines.TakeIf("hush")) event->Hush = std::clamp(lines.Number("a share like 0.9"), 0.0f, 1.0f);
                else if (lines.TakeIf("covers")) event->Covers.push_back(ReadWaveName(lines, paths));
                else
                    lines.Fail(fmt::format("\"{}\" stands where volume, pitch, vary, fade, hush or covers should",
                                           lines.Peek()));
            }
            if (event->Pitch <= 0 || event->Pitch > kHighestPitch || event->Variation < 0 || event->Variation > 0.5f)
                lines.Fail("the pitch must be above 0 and at most 2, and the variation from 0 to 0.5");
        }
        lines.End();
    }
    return table;
}

std::string WaveSource(std::string_view name) { return fmt::format("sounds/{}.txt", name); }
std::string BakedWaveName(std::string_view name) { return fmt::format("sounds/{}.wave", name); }

PackedWave LoadWave(const ContentPaths& paths, std::string_view name) {
    if (const auto baked = BakedFile::Load(paths, BakedWaveName(name), kBakedWaveVersion))
        return ReadWave(baked->Bytes());
    const std::string source = WaveSource(name);
    return PackedWave(Synthesize(source, ReadWholeFile(paths.Content / source, source)));
}

}   // namespace platform
