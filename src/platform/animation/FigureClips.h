#pragma once
#include "platform/animation/ClipClock.h"
#include "platform/animation/Track.h"
#include "platform/assets/ContentPaths.h"
#include "platform/figures/Posing.h"

namespace platform {

/// The battle runs so much faster than the clock on the wall. Clips of figures are written as the player sees them, and
/// stretched by it when they are read.
inline constexpr float kBattlePace = 3;

struct FigureClip : ClipTimes {
    struct JointTrack {
        std::size_t Joint;
        Track<JointPose> Keys;
    };
    struct HiddenJoint {
        std::size_t Joint;
        float From, To;   // folded away between these times
    };
    std::vector<JointTrack> Tracks;   // joints without one hold the stance
    std::vector<HiddenJoint> Hidden;
    Track<float> Squash;                // the figure's height; without keys it is 1
    float TrailFrom = 0, TrailTo = 0;   // while the weapon draws its ribbon

    const Track<JointPose>* TrackOf(std::size_t joint) const noexcept;
};

/// A loose part that is never keyed, a cape or a cloth: a damped pendulum under its joint.
struct Sway {
    std::size_t Joint;
    float SwingsPerSecond, Damping;
    float Least, Most;   // degrees about x
    float Length;        // from the joint to the hem, which stops at the floor
};

/// All clips of one figure, bound to its joints.
struct FigureClips {
    FigurePose Stance{};
    std::vector<FigureClip> Clips;
    std::vector<Sway> Sways;   // in the order of their joints
    int Weapon = -1;           // the joint of the weapon whose edge draws a ribbon
    glm::vec3 Hilt{0}, Tip{0};

    const FigureClip* Find(std::string_view name) const noexcept;   // none: no such clip
};

/// Reads clips/NAME.clips for the figure NAME (all its forms share them), or those of another `set`, such as a second
/// way to fight. A file can `use` another: then all of its clips come first, without the joints that this figure lacks,
/// and around this figure's own stance. That is the pose `idle`, or what the file says under `stance` before it. Faults
/// are ContentErrors.
FigureClips ReadFigureClips(const ContentPaths& paths, const Figure& figure, std::string_view set = {});

/// The same for a text that is in no file.
FigureClips ReadFigureClips(const Figure& figure, std::string shown, std::string text);

}   // namespace platform
