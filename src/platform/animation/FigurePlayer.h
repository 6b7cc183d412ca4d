#pragma once
#include "platform/animation/FigureClips.h"

namespace platform {

/// Hilt and tip of a weapon at one moment, in the world.
struct EdgePoint {
    glm::vec3 Hilt, Tip;
};

/// Moves one figure: plays its clips, blends from the pose it stands in into the next clip, and lets its cape hang and
/// swing. Each frame: `Advance`, then `PlaceJoints`; the clock tells what the clip has passed. Nothing here allocates
/// memory once it stands.
class FigurePlayer {
public:
    /// Both must outlive the player. It stands in the clips' stance until something is played.
    FigurePlayer(const Figure& figure, const FigureClips& clips);

    /// False, and nothing changes, if there is no clip of that name. The pose it stands in fades out within `blend`
    /// seconds.
    bool Play(std::string_view clip, float blend = kUsualBlend, float from = 0);

    /// Back to the stance at once, without a clip; the cape hangs still.
    void Reset() noexcept;

    void Advance(float seconds) noexcept;
    float Speed = 1;   // of clips; the cape keeps to the true time

    /// Tells the clip's moments and its end.
    ClipClock& Clock() noexcept { return _clock; }

    /// The joints for a shader, at the time reached. `place` is the figure's place in the world, by which loose parts
    /// notice that it moves, turns and stands on the floor (at height 0).
    void PlaceJoints(const glm::mat4& place, JointMatrices& joints) noexcept;

    /// The weapon's way over the last 60 ms, the newest point last, for a ribbon; empty while the clip has no trail.
    /// `edge` is filled anew and keeps its memory.
    void TraceWeapon(const glm::mat4& place, std::vector<EdgePoint>& edge) const;

    static constexpr float kUsualBlend = .08f * kBattlePace;

private:
    /// A loose part's swing: its angles about x and z in degrees, and what its joint did in the world.
    struct Swing {
        glm::vec2 Angle{0}, Speed{0};
        glm::vec3 At{0}, Velocity{0}, Push{0};
        bool Known = false;
    };

    const FigureClip* Clip() const noexcept { return static_cast<const FigureClip*>(_clock.Clip()); }
    JointPose PoseAt(std::size_t joint, float time) const noexcept;
    float HeightAt(float time) const noexcept;
    void Hang(Swing& swing, const Sway& sway, const glm::mat4& joint) const noexcept;

    const Figure& _figure;
    const FigureClips& _clips;
    ClipClock _clock;
    FigurePose _pose;   // as last shown, without loose parts
    float _height = 1;
    FigurePose _before;   // what the clip is blended from
    float _heightBefore = 1;
    float _blend = 0, _blendLeft = 0;
    std::vector<Swing> _swings;   // as the clips' sways
    float _elapsed = 0;           // since the joints were placed, in seconds as the player sees them
};

}   // namespace platform
