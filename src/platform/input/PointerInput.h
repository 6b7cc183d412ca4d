#pragma once
#include <cstdint>
#include <glm/glm.hpp>
#include <limits>
#include <vector>

#include "platform/input/IPointerSurface.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"

union SDL_Event;

namespace base {
class Frames;
}

namespace platform {

/// Turns what the fingers do into events for components (see PointerEvents.h). Whoever reads the window's events hands
/// them to `Take` in the frame's input step; tests call `Down`, `Move` and `Up`.
///
/// At release `up` comes first, then the click or the end of the drag. When a drag goes to another object than the
/// press (a button in a list that scrolls), the pressed one gets its `up` as the drag begins.
///
/// Who taps twice means one thing: what has appeared below the finger since its last tap takes no press for a moment.
class PointerInput final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    explicit PointerInput(base::Frames& frames) noexcept : _frames(frames) {}

    /// The first one lies on top.
    void AddSurface(IPointerSurface& surface) { _surfaces.push_back(&surface); }
    /// How many pixels a finger sees as one step: screens differ in density. 1 is a screen of 160 dots per inch.
    void SetDensity(float pixelsPerDp) noexcept { _pixelsPerDp = pixelsPerDp; }

    /// Fingers, and the mouse's left button as one. False: the event is none of these.
    bool Take(const SDL_Event& event, glm::ivec2 screenPixels);
    /// The mouse counts in units of the window, which are several pixels on a dense screen.
    static glm::vec2 MousePixel(std::uint32_t window, int x, int y, glm::ivec2 screenPixels);

    void Down(std::int64_t finger, glm::vec2 pixel);
    void Move(std::int64_t finger, glm::vec2 pixel);
    void Up(std::int64_t finger, glm::vec2 pixel);
    /// The system has taken the finger away: nothing is clicked, and a drag ends at `kNowhere`, since nobody has
    /// chosen to let go where it is.
    void Cancel();

    // Whoever is impatient goes on tapping in one place, about once a second, and what opens there must not answer for
    // him. So these count each touch, whether anything has answered it or not.
    /// The pixel on which the latest one began.
    glm::vec2 LastTouch() const noexcept { return _event.PressPosition; }
    /// In unscaled time, since it has ended.
    double SecondsUntouched() const;
    /// Who has not touched anything for so long has stopped.
    static constexpr double kTappingSeconds = 1.4;

    /// A tap on a phone trembles by less than this.
    static constexpr float kDragThresholdDp = 10;
    /// A second tap that comes sooner and so near belongs to the first: nobody has read yet what that has brought below
    /// the finger, perhaps a price.
    static constexpr float kDoubleTapSeconds = 0.5f;
    static constexpr float kDoubleTapDp = 30;
    /// So soon it may also have slipped onto a neighbour.
    static constexpr float kSlipSeconds = 0.3f;

private:
    struct Press {
        Handle<SceneObject> Object, Up, Click, Drag;
        bool MovedFar = false;
    };
    struct Tap {
        Handle<SceneObject> Receiver;
        glm::vec2 Place{0};
        double Time = -1;
    };
    PointerHit HitTest(glm::vec2 pixel) const;
    bool IsMeantForWhatHasGone(SceneObject* object, glm::vec2 pixel) const;
    void BeginDrag(SceneObject* from);
    void Release(bool mayClick);

    base::Frames& _frames;
    std::vector<IPointerSurface*> _surfaces;
    float _pixelsPerDp = 1;
    bool _isDown = false;
    std::int64_t _finger = 0;
    Press _press;
    double _lastTouchEnd = -std::numeric_limits<double>::infinity();
    Tap _lastTap;
    PointerEvent _event;
};

}   // namespace platform
