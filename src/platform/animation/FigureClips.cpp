/*
 * Turns the text of clip files into the tracks, moments, swings and hidden joints a figure is
 * played from. Reader walks the lines and remembers which heading it stands under; an indented
 * line goes to that stance or clip, another one starts something new. A `use` reads the other file
 * by recursion into the same FigureClips, so later text can replace what came before. Take must
 * come last, since it completes the clips with what holds for all of them.
 */
#include "platform/animation/FigureClips.h"

#include <fmt/format.h>

#include <algorithm>

namespace platform {

namespace {

constexpr int kDeepestUse = 4;   // deeper, files use each other in a circle

class Reader {
public:
    /// `shared`: the clips are meant for several figures, so that a joint may be missing.
    Reader(const Figure& figure, const ContentPaths* paths, bool shared)
        : _figure(figure), _paths(paths), _shared(shared) {
        _clips.Stance = PoseOf(figure, "idle");
    }

    void ReadFile(const std::string& name, int depth, const TextPlace& user) {
        const std::string file = fmt::format("clips/{}.clips", name);
        // The figure's own file has depth 0, so four files may hang below it in a chain and the
        // fifth fails. The check stands before the file is opened, which is what ends a circle.
        if (depth > kDeepestUse) user.Fail(fmt::format("\"{}\" uses itself in a circle", name));
        TextLines lines(_paths->Content / file, file);
        Read(lines, depth);
    }
    void Read(TextLines& line, int depth);
    FigureClips Take() {
        std::ranges::sort(_clips.Sways, {}, &Sway::Joint);
        // PlaceJoints leaves out the end time itself, so a range up to Length would show the joint
        // again at the clip's last instant. Twice the length covers it: a clip of 1.5 hides from 0
        // to 3. A clip with its own `hide` for the joint keeps just its own times.
        for (const std::size_t joint : _hidden)
            for (FigureClip& clip : _clips.Clips)
                if (std::ranges::find(clip.Hidden, joint, &FigureClip::HiddenJoint::Joint) == clip.Hidden.end())
                    clip.Hidden.push_back({joint, 0, clip.Length * 2});
        return std::move(_clips);
    }

private:
    void ReadStatement(TextLines& line, std::string_view word);
    void ReadClipLine(TextLines& line, FigureClip& clip, std::string_view word);
    FigureClip& StartClip(TextLines& line);
    static void CheckEnd(const TextPlace& place, const FigureClip& clip);

    /// Empty if the figure lacks the joint, which is a fault only in its own file.
    std::optional<std::size_t> JointOf(TextLines& line, std::string_view name) const {
        const int index = _figure.JointIndex(name);
        if (index >= 0) return static_cast<std::size_t>(index);
        if (!_shared && !_borrowed) line.Fail(fmt::format("{} has no joint \"{}\"", _figure.Name, name));
        return {};
    }

    const Figure& _figure;
    const ContentPaths* _paths;
    FigureClips _clips;
    std::vector<std::size_t> _hidden;   // in every clip that says nothing of them
    const bool _shared;
    bool _borrowed = false;   // reading what this figure's file uses
};

JointPose ReadChange(TextLines& line) {
    JointPose change;
    change.Turn = line.Three();
    // Up to three shifts may follow the three angles, and those left out are 0: "10 0 0 0 .2"
    // turns 10 degrees about x and shifts .2 along y.
    for (int axis = 0; axis < 3; axis++) change.Shift[axis] = line.NumberOr(0);
    return change;
}

/// "=" is the stance, "= 10 0 0" ten degrees from it.
JointPose ReadPose(TextLines& line, const JointPose& stance) {
    if (!line.TakeIf("=")) return ReadChange(line);
    return line.IsNumber() ? stance + ReadChange(line) : stance;
}

void SkipLine(TextLines& line) {
    while (!line.Done()) line.Word("a word");
}

void Reader::Read(TextLines& line, int depth) {
    _borrowed = depth > 0;
    enum { Top, InStance, InClip } where = Top;
    std::size_t clip = 0;
    // Faults found when the clip ends are reported at its heading, since by then the reader may
    // stand at a later line.
    TextPlace clipAt;
    const auto endClip = [&] {
        if (where == InClip) CheckEnd(clipAt, _clips.Clips[clip]);
    };
    while (line.NextLine()) {
        const std::string word(line.Word("a statement"));
        if (line.Indented() && where == InStance) {
            const auto joint = JointOf(line, word);
            // The pose is read even if it is not kept, or its numbers would be left over at the
            // end of the line.
            const JointPose pose = ReadPose(line, joint ? _clips.Stance[*joint] : JointPose());
            // Someone else's stance would stand wrong on this figure.
            if (joint && !_borrowed) _clips.Stance[*joint] = pose;
        } else if (line.Indented() && where == InClip) {
            ReadClipLine(line, _clips.Clips[clip], word);
        } else {
            endClip();
            where = Top;
            if (word == "clip") {
                clipAt = line.Place();
                clip = static_cast<std::size_t>(&StartClip(line) - _clips.Clips.data());
                where = InClip;
            } else if (word == "stance") {
                where = InStance;
            } else if (word == "use" && _paths) {
                ReadFile(std::string(line.Word("a figure")), depth + 1, line.Place());
                // The inner Read has set this to true. Without putting it back, the rest of the
                // figure's own file would have its stance lines ignored and its unknown joints
                // passed over.
                _borrowed = depth > 0;
            } else {
                ReadStatement(line, word);
            }
        }
        line.End();
    }
    endClip();
}

void Reader::ReadStatement(TextLines& line, std::string_view word) {
    if (word == "sway") {
        const auto joint = JointOf(line, line.Word("a joint"));
        // Values in braces are read from left to right, so the line gives them in the order of
        // Sway's fields. A missing joint becomes 0 just to fill the field; such a sway is not
        // kept.
        const Sway sway{joint.value_or(0), line.Number(), line.Number(), line.Number(), line.Number(), line.Number()};
        if (sway.SwingsPerSecond <= 0) line.Fail("a pendulum needs more than 0 swings a second");
        if (joint) _clips.Sways.push_back(sway);
    } else if (word == "blade") {
        const auto joint = JointOf(line, line.Word("the weapon's joint"));
        const glm::vec3 hilt = line.Three(), tip = line.Three();
        if (!joint) return;
        _clips.Weapon = static_cast<int>(*joint);
        _clips.Hilt = hilt;
        _clips.Tip = tip;
    } else if (word == "hide") {
        if (const auto joint = JointOf(line, line.Word("a joint"))) _hidden.push_back(*joint);
    } else {
        line.Fail(fmt::format("\"{}\" is none of use, sway, blade, hide, stance and clip", word));
    }
}

/// A clip that is named again replaces the old one.
FigureClip& Reader::StartClip(TextLines& line) {
    const std::string name(line.Word("the clip's name"));
    auto& all = _clips.Clips;
    auto clip = std::ranges::find(all, name, &FigureClip::Name);
    if (clip == all.end()) clip = all.insert(clip, FigureClip());
    *clip = FigureClip();
    clip->Name = name;
    // A length written as .5 is kept as 1.5, and the times inside the clip are stretched alike.
    clip->Length = line.Number("the clip's length") * kBattlePace;
    if (clip->Length <= 0) line.Fail(fmt::format("clip \"{}\" needs a length above 0", name));
    if (line.TakeIf("over")) clip->Over = line.Number("when it is over") * kBattlePace;
    clip->Loops = line.TakeIf("loop");
    return *clip;
}

void Reader::ReadClipLine(TextLines& line, FigureClip& clip, std::string_view word) {
    const auto seconds = [&] { return line.Number("a time") * kBattlePace; };
    if (word == "moment") {
        const float time = seconds();
        clip.Moments.push_back({time, std::string(line.Word("the moment's name"))});
    } else if (word == "trail") {
        clip.TrailFrom = seconds();
        clip.TrailTo = seconds();
    } else if (word == "hide") {
        const auto joint = JointOf(line, line.Word("a joint"));
        const float from = seconds(), to = seconds();
        if (joint) clip.Hidden.push_back({*joint, from, to});
    } else if (word == "squash") {
        clip.Squash =
            ReadTrack<float>(line, kBattlePace, [](TextLines& text) { return text.Number("the figure's height"); });
        // Squashed divides by the root of the height, which gives no finite width for 0 or less.
        for (const auto& key : clip.Squash.Keys)
            if (key.To <= 0) line.Fail("a figure cannot be squashed to nothing");
    } else {
        const auto joint = JointOf(line, word);
        if (!joint) return SkipLine(line);
        // Keys written with "=" are worked out from the stance as it is at this line; a `stance`
        // block further down no longer changes them.
        const JointPose stance = _clips.Stance[*joint];
        auto keys = ReadTrack<JointPose>(line, kBattlePace, [&](TextLines& text) { return ReadPose(text, stance); });
        clip.Tracks.push_back({*joint, std::move(keys)});
    }
}

void Reader::CheckEnd(const TextPlace& place, const FigureClip& clip) {
    for (std::size_t i = 0; i < clip.Moments.size(); i++) {
        const Moment& moment = clip.Moments[i];
        if (moment.Time < 0 || moment.Time > clip.Length)
            place.Fail(fmt::format("clip \"{}\" is over before its moment \"{}\"", clip.Name, moment.Name));
        if (i && moment.Time < clip.Moments[i - 1].Time)
            place.Fail(
                fmt::format("in clip \"{}\" the moment \"{}\" stands behind a later one", clip.Name, moment.Name));
    }
}

}   // namespace

// Null tells the caller to fall back on the stance. Of two tracks for one joint the first counts.
const Track<JointPose>* FigureClip::TrackOf(std::size_t joint) const noexcept {
    for (const JointTrack& track : Tracks)
        if (track.Joint == joint) return &track.Keys;
    return nullptr;
}

const FigureClip* FigureClips::Find(std::string_view name) const noexcept {
    const auto clip = std::ranges::find(Clips, name, &FigureClip::Name);
    return clip == Clips.end() ? nullptr : &*clip;
}

FigureClips ReadFigureClips(const ContentPaths& paths, const Figure& figure, std::string_view set) {
    Reader reader(figure, &paths, !set.empty());
    // The first word of the name picks the file: a figure "Hero Old" reads clips/Hero.clips.
    // Without a blank, find gives npos and substr keeps the whole name.
    reader.ReadFile(set.empty() ? figure.Name.substr(0, figure.Name.find(' ')) : std::string(set), 0, {});
    return reader.Take();
}

FigureClips ReadFigureClips(const Figure& figure, std::string shown, std::string text) {
    // Without paths a `use` is not recognised and falls through to ReadStatement, which rejects
    // it.
    Reader reader(figure, nullptr, false);
    TextLines lines(std::move(shown), std::move(text));
    reader.Read(lines, 0);
    return reader.Take();
}

}   // namespace platform
