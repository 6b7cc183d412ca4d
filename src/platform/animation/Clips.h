#pragma once
#include <functional>

#include "platform/animation/ClipClock.h"
#include "platform/animation/Track.h"
#include "platform/assets/ContentPaths.h"

// Clips for everything that is no figure: screens, comics, things in a scene.
//
//     clip Open .35
//      moment .2 Shown
//      Card rotation  0 0 0 90 | .2 out 0 0 -4 | .35 0 0 0
//      Card alpha     0 0 | .1 line 1
//      Card sprite    0 cardBack | .1 step cardFace
//
// The keys are those of figures (see Track.h), with true times.
namespace platform {

enum class ClipProperty {
    Position,   // x y z
    Rotation,   // degrees x y z, turned about y, then x, then z
    Scale,      // x y z, or one number for all
    Colour,     // six digits, as written
    Alpha,
    Active,   // on or off
    Sprite,   // a name
};

/// What a clip moves: one named child, behind which stands an object of a scene or of the user interface.
class IClipTarget {
public:
    virtual ~IClipTarget() = default;
    /// Position, Rotation, Scale and Colour have three numbers; Alpha has one, and Active one that is 0 or 1.
    virtual void Set(ClipProperty property, const glm::vec3& value) = 0;
    virtual void SetSprite(const std::string& name) = 0;
};

struct Clip : ClipTimes {
    struct ChildTrack {
        std::string Child;
        ClipProperty Property;
        Track<glm::vec3> Keys;   // for Sprite the first number is an index into Sprites
        std::vector<std::string> Sprites;
    };
    std::vector<ChildTrack> Tracks;
};

/// All clips of a file, "clips/NAME.clips". Faults are ContentErrors.
std::vector<Clip> ReadClips(const ContentPaths& paths, std::string_view name);
std::vector<Clip> ReadClips(std::string shown, std::string text);

/// Plays clips on the children of one object.
class ClipPlayer {
public:
    /// Finds a child once, when a clip starts; none is allowed and leaves its tracks out.
    using FindChild = std::function<IClipTarget*(std::string_view name)>;
    explicit ClipPlayer(FindChild find) : _find(std::move(find)) {}

    /// The clip must outlive its playing. Its first values are set at once.
    void Play(const Clip& clip, float from = 0);
    void Stop() noexcept { _clock = {}; }   // everything stays as it is
    void Advance(float seconds);
    float Speed = 1;

    /// Tells the clip's moments and its end.
    ClipClock& Clock() noexcept { return _clock; }

private:
    void Show();

    FindChild _find;
    ClipClock _clock;
    std::vector<IClipTarget*> _targets;   // as the clip's tracks
};

}   // namespace platform
