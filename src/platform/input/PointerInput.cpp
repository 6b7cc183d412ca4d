/*
 * Turns SDL events into calls on the components of scene objects. `Take` maps fingers and the left
 * mouse button to `Down`, `Move` and `Up`, which follow one finger at a time. `Down` asks the
 * surfaces what was hit and notes in `_press` who gets the later events; `Move` may hand the press
 * to a drag through `BeginDrag`, and `Release` ends it for both `Up` and `Cancel`. Handlers may
 * change the scene or feed in new input, so receivers are kept as handles and the event is copied
 * before it is told.
 */
#include "platform/input/PointerInput.h"

#include <SDL.h>
#include <fmt/format.h>

#include "base/log/EngineLog.h"
#include "base/tasks/Frames.h"

namespace platform {
namespace {

// A component that is switched off counts as if it lacked the interface.
template <class Interface>
Interface* Receiver(const base::Ref<Component>& component) {
    return component->IsActiveAndEnabled() ? dynamic_cast<Interface*>(component.Get()) : nullptr;
}

// One of the interfaces is enough, so an object that only wants the end of a drag is found too.
template <class... Interfaces>
SceneObject* NearestWith(SceneObject* from) {
    for (; from; from = from->Parent()) {
        for (const auto& component : from->Components()) {
            if ((Receiver<Interfaces>(component) || ...)) return from;
        }
    }
    return nullptr;
}

/// Tells all components of the object that want to know.
template <class Interface, class Call>
void Tell(const Handle<SceneObject>& object, Call call) {
    // The reference holds the object while its handlers run. They may add or remove components, so
    // the loop goes by index and reads the size anew each time.
    const base::Ref<SceneObject> keep(object.Get());
    for (std::size_t i = 0; keep && i < keep->Components().size(); ++i) {
        const base::Ref<Component> component = keep->Components()[i];
        Interface* receiver = Receiver<Interface>(component);
        if (!receiver) continue;
        try {
            call(*receiver);
        } catch (...) {   // the finger is still there, and the others still have to hear of it
            base::MakeUnhandled(std::current_exception(), fmt::format("a pointer event of \"{}\"", keep->Name()));
        }
    }
}

// One closed gate among the object and its parents is enough to shut it.
bool IsOpen(const SceneObject* object) {
    for (; object; object = object->Parent()) {
        for (const auto& component : object->Components()) {
            if (const auto* gate = Receiver<IPointerGate>(component); gate && !gate->LetsPointerIn()) return false;
        }
    }
    return true;
}

// Asking also stops the lists, from the inner one outwards, up to the first that returns true.
bool CatchesList(const SceneObject* object) {
    for (; object; object = object->Parent()) {
        for (const auto& component : object->Components()) {
            if (auto* list = Receiver<IPointerCatch>(component); list && list->Catch()) return true;
        }
    }
    return false;
}

}   // namespace

glm::vec2 PointerInput::MousePixel(std::uint32_t window, int x, int y, glm::ivec2 screenPixels) {
    glm::ivec2 size = screenPixels;
    // With 400 units across 800 pixels, x = 100 becomes 200. An unknown window leaves the scale at
    // 1, and the maximum below keeps a size of 0 from dividing.
    if (SDL_Window* found = SDL_GetWindowFromID(window)) SDL_GetWindowSize(found, &size.x, &size.y);
    return glm::vec2(x, y) * glm::vec2(screenPixels) / glm::vec2(glm::max(size, glm::ivec2(1)));
}

bool PointerInput::Take(const SDL_Event& event, glm::ivec2 screenPixels) {
    // The mouse passes as one more finger, so while its button is down a touch is ignored, and the
    // other way round.
    constexpr std::int64_t kMouse = -1;
    const glm::vec2 screen(screenPixels);
    switch (event.type) {
        case SDL_FINGERDOWN:
            // SDL gives touch positions as fractions of the window: 0.5 on a width of 1080 is
            // pixel 540.
            Down(event.tfinger.fingerId, glm::vec2(event.tfinger.x, event.tfinger.y) * screen);
            return true;
        case SDL_FINGERMOTION:
            Move(event.tfinger.fingerId, glm::vec2(event.tfinger.x, event.tfinger.y) * screen);
            return true;
        case SDL_FINGERUP:
            Up(event.tfinger.fingerId, glm::vec2(event.tfinger.x, event.tfinger.y) * screen);
            return true;
        // A finger also arrives as a mouse, which would press everything twice.
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return false;
            const glm::vec2 pixel = MousePixel(event.button.windowID, event.button.x, event.button.y, screenPixels);
            event.type == SDL_MOUSEBUTTONDOWN ? Down(kMouse, pixel) : Up(kMouse, pixel);
            return true;
        }
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) return false;
            Move(kMouse, MousePixel(event.motion.windowID, event.motion.x, event.motion.y, screenPixels));
            return true;
        case SDL_WINDOWEVENT:
            // The release may never arrive here. Without this `_isDown` would stay set and `Down`
            // would ignore every later finger.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Cancel();
            return false;   // others want to know, too
        case SDL_APP_WILLENTERBACKGROUND:
            Cancel();
            return false;
        default:
            return false;
    }
}

PointerHit PointerInput::HitTest(glm::vec2 pixel) const {
    for (const IPointerSurface* surface : _surfaces) {
        if (const PointerHit hit = surface->HitTest(pixel)) return hit;
    }
    return {};
}

bool PointerInput::IsMeantForWhatHasGone(SceneObject* object, glm::vec2 pixel) const {
    const auto receiver = [](SceneObject* from) { return NearestWith<IPointerDown, IPointerClick>(from); };
    const double since = _frames.Time(base::TimeKind::Unscaled) - _lastTap.Time;
    // Tapping the same receiver quickly is allowed, as on a plus button.
    if (since >= kDoubleTapSeconds || glm::distance(pixel, _lastTap.Place) >= kDoubleTapDp * _pixelsPerDp ||
        _lastTap.Receiver == receiver(object)) {
        return false;
    }
    // Below 0.3 s a different receiver is enough to refuse. At 0.4 s it is refused only if the old
    // place now has another receiver too; if the old one still lies there, the finger has moved on
    // purpose.
    return since < kSlipSeconds || _lastTap.Receiver != receiver(HitTest(_lastTap.Place).Object);
}

double PointerInput::SecondsUntouched() const {
    // Infinite before the first touch has ended, since `_lastTouchEnd` starts at minus infinity.
    return _isDown ? 0 : _frames.Time(base::TimeKind::Unscaled) - _lastTouchEnd;
}

void PointerInput::Down(std::int64_t finger, glm::vec2 pixel) {
    if (_isDown) return;
    _isDown = true;
    _finger = finger;
    const PointerHit hit = HitTest(pixel);
    _event = {pixel, glm::vec2(0), pixel, hit.Point, hit.Object};
    _press = {};
    // A refused press leaves `_press` empty but `_isDown` set: the rest of this touch reaches
    // nobody, yet it counts for `LastTouch` and `SecondsUntouched`.
    if (!hit || !IsOpen(hit.Object) || IsMeantForWhatHasGone(hit.Object, pixel)) return;
    _press.Object = hit.Object;
    // With `Object` set but neither `Up` nor `Click`, the finger can still drag the list it has
    // stopped.
    if (CatchesList(hit.Object)) return;
    _press.Up = NearestWith<IPointerUp>(hit.Object);
    _press.Click = NearestWith<IPointerClick>(hit.Object);
    const PointerEvent event = _event;   // a handler may run another frame's input
    Tell<IPointerDown>(NearestWith<IPointerDown>(hit.Object), [&](auto& receiver) { receiver.OnPointerDown(event); });
}

void PointerInput::Move(std::int64_t finger, glm::vec2 pixel) {
    if (!_isDown || finger != _finger || pixel == _event.Position) return;
    _event.Delta = pixel - _event.Position;
    _event.Position = pixel;
    _event.Pressed = _press.Object.Get();
    if (!_press.Drag) {
        // At 2 pixels per dp this is 20 pixels, straight from where the finger came down.
        if (glm::distance(pixel, _event.PressPosition) < kDragThresholdDp * _pixelsPerDp) return;
        // Pressed at x = 100 and moved to 105, then 125 at density 1, the first step is 25, not
        // 20.
        if (!std::exchange(_press.MovedFar, true)) {
            // The whole way counts as the first step, so that what is dragged stays under the finger.
            _event.Delta = pixel - _event.PressPosition;
            BeginDrag(_press.Object.Get());
        } else {   // a thumb's way is an arc: it may still come round to a list's
            BeginDrag(NearestWith<IPointerCatch>(_press.Object.Get()));
        }
    }
    // The move that begins a drag is also its first `OnDrag`. If all have refused, `Drag` is empty
    // and nobody is told.
    const PointerEvent event = _event;
    Tell<IDrag>(_press.Drag, [&](auto& receiver) { receiver.OnDrag(event); });
}

void PointerInput::BeginDrag(SceneObject* from) {
    const PointerEvent event = _event;
    Handle<SceneObject> asked = NearestWith<IDragBegin, IDrag, IDragEnd>(from);
    while (asked) {
        bool accepted = true;
        // The call stands before `&&`, so each component is asked even after another has refused.
        // An object without `IDragBegin` accepts.
        Tell<IDragBegin>(asked, [&](auto& receiver) { accepted = receiver.OnDragBegin(event) && accepted; });
        if (accepted) break;
        // A handler may have destroyed the object; then there is no parent left to ask.
        asked = asked ? NearestWith<IDragBegin, IDrag, IDragEnd>(asked->Parent()) : nullptr;
    }
    if (!asked) return;
    _press.Drag = asked;
    _press.Click = nullptr;
    if (_press.Up == asked) return;
    // Emptied here so that `Release` does not send a second `up`. If the dragged object is the
    // pressed one, it gets its `up` there instead.
    const Handle<SceneObject> pressed = std::exchange(_press.Up, nullptr);
    Tell<IPointerUp>(pressed, [&](auto& receiver) { receiver.OnPointerUp(event); });
}

void PointerInput::Up(std::int64_t finger, glm::vec2 pixel) {
    if (!_isDown || finger != _finger) return;
    // The finger may be lifted beyond its last move, and this step can still turn a click into a
    // drag.
    Move(finger, pixel);
    Release(true);
}

void PointerInput::Cancel() {
    if (!_isDown) return;
    // Without a `Move` before it, no `OnDrag` carries this position.
    _event.Position = PointerEvent::kNowhere;
    Release(false);
}

void PointerInput::Release(bool mayClick) {
    _isDown = false;
    _lastTouchEnd = _frames.Time(base::TimeKind::Unscaled);
    // Cleared before any handler runs, so that one which starts a new press does not have it wiped
    // afterwards.
    const Press press = std::exchange(_press, {});
    _event.Delta = glm::vec2(0);
    _event.Pressed = press.Object.Get();
    const PointerEvent event = _event;
    if (mayClick && press.Object && !press.MovedFar)
        _lastTap = {NearestWith<IPointerDown, IPointerClick>(press.Object.Get()), event.PressPosition,
                    _frames.Time(base::TimeKind::Unscaled)};

    // Looked up before `up` changes anything: what the finger leaves is what it has seen.
    SceneObject* below = mayClick && press.Click ? HitTest(event.Position).Object : nullptr;
    // The gate is asked again because it may have closed since the press. A different child under
    // the same click receiver still clicks.
    const bool clicks = below && NearestWith<IPointerClick>(below) == press.Click.Get() && IsOpen(below);
    Tell<IPointerUp>(press.Up, [&](auto& receiver) { receiver.OnPointerUp(event); });
    if (clicks) Tell<IPointerClick>(press.Click, [&](auto& receiver) { receiver.OnPointerClick(event); });
    Tell<IDragEnd>(press.Drag, [&](auto& receiver) { receiver.OnDragEnd(event); });
}

}   // namespace platform
