/*
 * Reads clips from text and plays them on named children. The reader goes line by line: an
 * unindented line begins a clip, and the indented ones after it add moments or tracks to that
 * clip. Play looks up a target for each track and starts the clock; from then on Advance moves the
 * clock and Show writes the values for its time to the targets. Moments and the end are not
 * handled here but wait in the clock until the owner takes them.
 */
#include "platform/animation/Clips.h"

#include <fmt/format.h>

namespace platform {

static ClipProperty ReadProperty(TextLines& line) {
    constexpr std::pair<std::string_view, ClipProperty> kNames[] = {
        {"position", ClipProperty::Position}, {"rotation", ClipProperty::Rotation}, {"scale", ClipProperty::Scale},
        {"colour", ClipProperty::Colour},     {"alpha", ClipProperty::Alpha},       {"active", ClipProperty::Active},
        {"sprite", ClipProperty::Sprite}};
    const std::string_view word = line.Word("a property");
    for (const auto& [name, property] : kNames)
        if (name == word) return property;
    line.Fail(fmt::format("\"{}\" is none of position, rotation, scale, colour, alpha, active and sprite", word));
}

// Packs any property into three numbers, so that one kind of track serves them all. A sprite's
// name goes into the given list and its index there becomes the value.
static glm::vec3 ReadValue(TextLines& line, ClipProperty property, std::vector<std::string>& sprites) {
    switch (property) {
        case ClipProperty::Position:
        case ClipProperty::Rotation:
            return line.Three();
        case ClipProperty::Scale: {
            const float x = line.Number();
            // A single number scales all axes, so "2" gives 2 2 2, while "2 3" gives 2 3 1.
            if (!line.IsNumber()) return glm::vec3(x);
            const float y = line.Number();
            return {x, y, line.NumberOr(1)};
        }
        case ClipProperty::Colour: {
            const std::string_view word = line.Word("a colour like F6982A");
            const auto colour = ColourOf(word);
            if (!colour) line.Fail(fmt::format("\"{}\" is no colour like F6982A", word));
            return *colour;
        }
        case ClipProperty::Alpha:
            return glm::vec3(line.Number());
        case ClipProperty::Active:
            if (line.TakeIf("on")) return glm::vec3(1);
            if (line.TakeIf("off")) return glm::vec3(0);
            // Fail must not return, or an Active key would run on into the sprite case.
            line.Fail(fmt::format("\"{}\" stands where on or off should", line.Peek()));
        case ClipProperty::Sprite:
            break;
    }
    sprites.emplace_back(line.Word("a sprite"));
    // Each key appends its own entry, even for a repeated name: cardBack, cardFace, cardBack
    // become 0, 1 and 2.
    return glm::vec3(static_cast<float>(sprites.size() - 1));
}

static Clip::ChildTrack ReadChildTrack(TextLines& line, std::string_view child) {
    Clip::ChildTrack track{std::string(child), ReadProperty(line), {}, {}};
    // The property has to be read before the keys, because the callback below chooses by it how to
    // read each value.
    track.Keys =
        ReadTrack<glm::vec3>(line, 1, [&](TextLines& text) { return ReadValue(text, track.Property, track.Sprites); });
    // This overrides the easing written in the text. A blend halfway from sprite 0 to sprite 3
    // would be 1.5, which Show would cut to 1, a picture that belongs to neither key.
    if (track.Property == ClipProperty::Active || track.Property == ClipProperty::Sprite)
        for (auto& key : track.Keys.Keys) key.Way = Ease::Step;   // there is nothing between two of them
    return track;
}

static std::vector<Clip> ReadClips(TextLines& line) {
    std::vector<Clip> clips;
    while (line.NextLine()) {
        const std::string word(line.Word("a statement"));
        if (!line.Indented()) {
            if (word != "clip") line.Fail(fmt::format("\"{}\" stands where a clip should begin", word));
            Clip& clip = clips.emplace_back();
            clip.Name = line.Word("the clip's name");
            clip.Length = line.Number("the clip's length");
            if (clip.Length <= 0) line.Fail(fmt::format("clip \"{}\" needs a length above 0", clip.Name));
            clip.Loops = line.TakeIf("loop");
        } else if (clips.empty()) {
            line.Fail(fmt::format("\"{}\" stands before the first clip", word));
        } else if (word == "moment") {
            Clip& clip = clips.back();
            const float time = line.Number("a time");
            clip.Moments.push_back({time, std::string(line.Word("the moment's name"))});
            // The new moment is already in the list, so it is compared with the last but one.
            // After .3, another .3 is accepted and .2 is not. TakeMoment relies on this order, as
            // it stops at the first moment still to come.
            const bool late = clip.Moments.size() > 1 && time < clip.Moments[clip.Moments.size() - 2].Time;
            if (time < 0 || time > clip.Length || late)
                line.Fail(fmt::format("moment \"{}\" stands outside its clip or behind a later one",
                                      clip.Moments.back().Name));
        } else {
            // Any other first word is taken as a child's name, so a child called "moment" cannot
            // have a track.
            clips.back().Tracks.push_back(ReadChildTrack(line, word));
        }
        line.End();
    }
    return clips;
}

std::vector<Clip> ReadClips(const ContentPaths& paths, std::string_view name) {
    const std::string file = fmt::format("clips/{}.clips", name);
    TextLines lines(paths.Content / file, file);
    return ReadClips(lines);
}

std::vector<Clip> ReadClips(std::string shown, std::string text) {
    TextLines lines(std::move(shown), std::move(text));
    return ReadClips(lines);
}

void ClipPlayer::Play(const Clip& clip, float from) {
    _targets.clear();
    // A child that was not found keeps its empty place, because Show pairs targets and tracks by
    // index.
    for (const Clip::ChildTrack& track : clip.Tracks) _targets.push_back(_find(track.Child));
    _clock.Start(clip, from);
    Show();
}

// A finished clip stays in the clock, so its last values are set again on every call until Stop or
// another Play. With a Speed of 2, a frame of .1 seconds moves the clip by .2.
void ClipPlayer::Advance(float seconds) {
    if (!_clock.Clip()) return;
    _clock.Advance(seconds * Speed);
    Show();
}

void ClipPlayer::Show() {
    // The clock knows only ClipTimes. The cast holds because Play starts it with a whole Clip, so
    // nobody may start this clock with anything less through Clock().
    const Clip& clip = static_cast<const Clip&>(*_clock.Clip());
    for (std::size_t i = 0; i < clip.Tracks.size(); i++) {
        if (!_targets[i]) continue;
        const Clip::ChildTrack& track = clip.Tracks[i];
        const glm::vec3 value = track.Keys.At(_clock.Time(), clip.Loops ? clip.Length : 0);
        if (track.Property == ClipProperty::Sprite)
            _targets[i]->SetSprite(track.Sprites[static_cast<std::size_t>(value.x)]);
        else _targets[i]->Set(track.Property, value);
    }
}

}   // namespace platform
