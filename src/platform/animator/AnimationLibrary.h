#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Object.h"
#include "platform/animation/Clips.h"
#include "platform/animation/FigureClips.h"

namespace platform {

/// What an animator plays for its numbers and flags, from content/animators/NAME.animator:
///
///     clips HeroGuard          another set of clips for the same figure; left out, its own
///     rest Idle                what it does when nobody asks for anything
///     loop Stun Stun           a flag and its clip; of several flags the first listed counts
///     state 1 Attack           a number and its clip
///     use Unit                 takes over all lines of another file but its `clips`
struct AnimatorController {
    struct Loop {
        std::string Flag, Clip;
    };
    struct State {
        int Index;   // above 0
        std::string Clip;
    };
    std::string ClipSet, Rest;
    std::vector<Loop> Loops;
    std::vector<State> States;

    const std::string* ClipOf(int index) const noexcept;
    /// The number of a state by its name, in which blanks do not count ("Get Hit" is GetHit); 0: no such state.
    int IndexOf(std::string_view name) const noexcept;
};

/// Reads clips and controllers once and keeps them where they are. Faults are ContentErrors.
class AnimationLibrary final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    explicit AnimationLibrary(ContentPaths paths) : _paths(std::move(paths)) {}

    const AnimatorController& Controller(std::string_view name);
    /// All clips of content/clips/NAME.clips, for things that are no figures.
    const std::vector<Clip>& Clips(std::string_view name);
    /// A figure's joints and poses. Its triangles are gone, but each joint knows how far its own reached.
    const Figure& Shape(std::string_view figure);
    const FigureClips& ClipsOf(std::string_view figure, std::string_view set);

private:
    ContentPaths _paths;
    std::map<std::string, AnimatorController, std::less<>> _controllers;
    std::map<std::string, std::vector<Clip>, std::less<>> _clips;
    std::map<std::string, Figure, std::less<>> _shapes;
    std::map<std::string, FigureClips, std::less<>> _figureClips;
};

}   // namespace platform
