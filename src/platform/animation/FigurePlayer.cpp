/*
 * Works out where a figure's joints stand at the clock's time. Play keeps the pose last shown and
 * starts the clock; Advance moves the clock, the blend and the time the loose parts have yet to
 * catch up on. PlaceJoints then samples the tracks, blends, and multiplies the joints from the
 * root outwards, with Hang moving the loose parts on the way. TraceWeapon stands apart from this:
 * it samples the clip again at past times and changes nothing in the player.
 */
#include "platform/animation/FigurePlayer.h"

#include <algorithm>
#include <cmath>

#include "platform/figures/Turns.h"

namespace platform {

using glm::vec2;
using glm::vec3;

FigurePlayer::FigurePlayer(const Figure& figure, const FigureClips& clips)
    : _figure(figure), _clips(clips), _pose(clips.Stance), _before(clips.Stance), _swings(clips.Sways.size()) {}

bool FigurePlayer::Play(std::string_view name, float blend, float from) {
    const FigureClip* clip = _clips.Find(name);
    if (!clip) return false;
    // _pose is what was last shown, half blended or not, so a clip that cuts into a blend starts
    // from there without a jump.
    _before = _pose;
    _heightBefore = _height;
    _blend = _blendLeft = blend;
    _clock.Start(*clip, from);
    return true;
}

void FigurePlayer::Reset() noexcept {
    _clock = {};
    _pose = _before = _clips.Stance;
    _height = _heightBefore = 1;
    _blend = _blendLeft = _elapsed = 0;
    std::ranges::fill(_swings, Swing());
}

void FigurePlayer::Advance(float seconds) noexcept {
    _clock.Advance(seconds * Speed);
    _blendLeft = std::max(0.f, _blendLeft - seconds * Speed);
    // Adds up until PlaceJoints uses it. At a Speed of 1, .3 seconds of battle time count as .1
    // here.
    _elapsed += seconds * Speed / kBattlePace;
}

JointPose FigurePlayer::PoseAt(std::size_t joint, float time) const noexcept {
    const FigureClip* clip = Clip();
    const Track<JointPose>* track = clip ? clip->TrackOf(joint) : nullptr;
    return track ? track->At(time, clip->Loops ? clip->Length : 0) : _clips.Stance[joint];
}

float FigurePlayer::HeightAt(float time) const noexcept {
    const FigureClip* clip = Clip();
    // A track without keys must not be asked, as At would take the front of an empty list.
    return clip && !clip->Squash.Keys.empty() ? clip->Squash.At(time, clip->Loops ? clip->Length : 0) : 1;
}

/// A squashed figure grows wider.
static glm::mat4 Squashed(const glm::mat4& place, float height) noexcept {
    // Keeps the volume: at height .25 the width is 2, and 2 * .25 * 2 is 1.
    const float width = 1 / std::sqrt(height);
    return glm::scale(place, vec3(width, height, width));
}

/// From one pose to another, each angle the short way round: a clip may end after a full turn.
static JointPose Blended(const JointPose& from, const JointPose& to, float share) noexcept {
    const vec3 way = to.Turn - from.Turn;
    // From 350 to 10 degrees the way is -340, which rounds to -1 turn and leaves 20. A share of 0
    // then gives -10, the same direction as 350, and 1 gives 10.
    const vec3 shortWay = way - 360.f * glm::round(way / 360.f);
    return {to.Turn - shortWay * (1 - share), glm::mix(from.Shift, to.Shift, share)};
}

void FigurePlayer::PlaceJoints(const glm::mat4& place, JointMatrices& joints) noexcept {
    const std::size_t count = _figure.Joints.size();
    const float time = _clock.Time();
    for (std::size_t i = 0; i < count; i++) _pose[i] = PoseAt(i, time);
    _height = HeightAt(time);
    if (_blendLeft > 0) {
        const float share = Eased(Ease::Soft, 1 - _blendLeft / _blend);
        for (std::size_t i = 0; i < count; i++) _pose[i] = Blended(_before[i], _pose[i], share);
        _height = glm::mix(_heightBefore, _height, share);
    }

    // Parents come first, so each loose part finds its own joint placed, and moves what hangs on it in its turn.
    const FigureClip* clip = Clip();
    // Moves on along with the joints, which works because Reader::Take has sorted the sways by
    // joint.
    std::size_t sway = 0;
    for (std::size_t i = 0; i < count; i++) {
        const Joint& joint = _figure.Joints[i];
        const glm::mat4 above =
            joint.Parent < 0 ? Squashed(glm::mat4(1), _height) : joints[static_cast<std::size_t>(joint.Parent)];
        joints[i] = above * Placed(joint.Place, joint.Turn);
        const bool loose = sway < _swings.size() && _clips.Sways[sway].Joint == i;
        if (loose && !(clip && clip->TrackOf(i))) {
            Hang(_swings[sway], _clips.Sways[sway], place * joints[i]);
            joints[i] = joints[i] * Placed(vec3(0), vec3(_swings[sway].Angle.x, 0, _swings[sway].Angle.y));
        } else {
            joints[i] = joints[i] * Placed(_pose[i].Shift, _pose[i].Turn);
        }
        sway += loose;
    }
    _elapsed = 0;
    if (!clip) return;
    // Comes after all joints are placed, so shrinking one to nothing does not take along the
    // joints that hang on it.
    for (const FigureClip::HiddenJoint& hidden : clip->Hidden)
        if (time >= hidden.From && time < hidden.To) joints[hidden.Joint] = glm::scale(joints[hidden.Joint], vec3(0));
}

/// A part hangs along its weight, against the wind of its own speed, and lags when it is pushed. Its angles run after
/// that direction as a damped pendulum does.
void FigurePlayer::Hang(Swing& swing, const Sway& sway, const glm::mat4& joint) const noexcept {
    constexpr float kStep = 1 / 240.f, kWind = .16f, kLag = .016f, kMostPush = 40;
    constexpr float kLongest = .25f;   // a longer frame is a pause, not a movement
    const vec3 at(joint[3]);
    const float seconds = std::min(_elapsed, kLongest);
    // At first sight or after a pause the old place says nothing about speed, and the jump would
    // throw the part about.
    if (!swing.Known || _elapsed > kLongest) {
        swing.At = at;
        swing.Velocity = swing.Push = vec3(0);
    } else if (seconds > 0) {
        const vec3 velocity = (at - swing.At) / seconds;
        const vec3 push = (velocity - swing.Velocity) / seconds;
        swing.Push += (push - swing.Push) * (1 - std::exp(-30 * seconds));   // smoothed over 33 ms, else it trembles
        swing.Velocity = velocity;
        swing.At = at;
    }

    const vec3 pull = vec3(0, -1, 0) - swing.Velocity * kWind - glm::clamp(swing.Push, -kMostPush, kMostPush) * kLag;
    // For a rotation the transpose is the inverse: it brings the pull from the world into the
    // joint's own axes, in which the angles are measured.
    const vec3 hang = glm::normalize(glm::transpose(glm::mat3(joint)) * pull);
    // Sideways it gives way less, and not at all when the figure lies on its back.
    vec2 wish =
        glm::degrees(vec2(std::atan2(-hang.z, std::max(-hang.y, .05f)),
                          std::atan2(hang.x, std::max(-hang.y, .45f)) * .6f * glm::clamp(-hang.y * 2, 0.f, 1.f)));
    wish.x = glm::clamp(wish.x, sway.Least, sway.Most);
    wish.y = glm::clamp(wish.y, -sway.Most * .6f, sway.Most * .6f);
    if (!swing.Known) swing.Angle = wish;
    swing.Known = true;

    const float pace = glm::radians(360.f) * sway.SwingsPerSecond;
    // Small steps keep a stiff pendulum from blowing up in a long frame; a frame of 1/60 second
    // takes about four. The speed comes first, and the angle then moves by the new speed.
    for (float left = seconds; left > 0; left -= kStep) {
        const float step = std::min(left, kStep);
        swing.Speed += ((wish - swing.Angle) * pace * pace - swing.Speed * 2.f * sway.Damping * pace) * step;
        swing.Angle += swing.Speed * step;
    }

    constexpr float kFloor = .03f, kGiveWay = 2.5f;
    const auto hem = [&] { return (joint * TurnedX(swing.Angle.x) * glm::vec4(0, -sway.Length, 0, 1)).y; };
    // Gives way 2.5 degrees at a time until the hem clears the floor. The last step can go past
    // Least, which is put right below: from 6 with a Least of 0 it goes 3.5, 1, -1.5 and back to
    // 0.
    while (swing.Angle.x > sway.Least && hem() < kFloor) {
        swing.Angle.x -= kGiveWay;
        swing.Speed.x = 0;
    }
    if (swing.Angle.x < sway.Least) {
        swing.Angle.x = sway.Least;
        swing.Speed.x = std::max(swing.Speed.x, 0.f);
    }
}

void FigurePlayer::TraceWeapon(const glm::mat4& place, std::vector<EdgePoint>& edge) const {
    constexpr float kSeen = .06f * kBattlePace;
    constexpr int kPoints = 16;
    edge.clear();
    const FigureClip* clip = Clip();
    if (!clip || _clips.Weapon < 0) return;
    // With a trail from .6 to .9 and the clock at 1, the window runs from .82 to .9, so the ribbon
    // shrinks after TrailTo and is gone at 1.08. A clip without a trail has 0 for both and stops
    // at the next line.
    const float to = std::min(_clock.Time(), clip->TrailTo), from = std::max(_clock.Time() - kSeen, clip->TrailFrom);
    if (to <= from) return;
    for (int i = 0; i <= kPoints; i++) {
        const float time = glm::mix(from, to, static_cast<float>(i) / kPoints);
        glm::mat4 joint(1);
        // Climbs from the weapon to the root, putting each parent's matrix in front. The poses
        // come straight from the clip, so a blend or the swing of a loose part does not show in
        // the ribbon.
        for (int k = _clips.Weapon; k >= 0; k = _figure.Joints[static_cast<std::size_t>(k)].Parent) {
            const auto index = static_cast<std::size_t>(k);
            const JointPose pose = PoseAt(index, time);
            joint =
                Placed(_figure.Joints[index].Place, _figure.Joints[index].Turn) * Placed(pose.Shift, pose.Turn) * joint;
        }
        joint = Squashed(place, HeightAt(time)) * joint;
        edge.push_back({vec3(joint * glm::vec4(_clips.Hilt, 1)), vec3(joint * glm::vec4(_clips.Tip, 1))});
    }
}

}   // namespace platform
