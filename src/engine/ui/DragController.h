#pragma once
#include "base/tasks/Frames.h"
#include "platform/input/DragObserver.h"
#include "platform/scene/Handle.h"

namespace engine {

/// Turns what a finger does with its object into calls: a tap, a double tap, a drag. Who derives from it says what
/// these do and how soon the second tap must follow. A tap is told when that time is over, so with 0 seconds each one
/// counts alone, a frame later.
class DragController : public platform::Component, public platform::IDragObserverWrapper {
public:
    explicit DragController(base::Frames& frames) : _frames(frames) {}

    /// Together they stop everything that has not begun; each alone is for the deriving class to heed.
    bool BlockDrag = false, BlockClick = false;
    bool BlockInput() const noexcept { return BlockDrag && BlockClick; }
    void SetBlockInput(bool blocked) noexcept { BlockDrag = BlockClick = blocked; }

    platform::IDragObserver& DragObserver() const override { return *_dragObserver; }

    /// Hears nothing more, not even the end of a tap that waits for its second one.
    virtual void Dispose() { _tokenSource.Cancel(); }
    /// Another thing lies here now: a tap that waits for its second one was not meant for it.
    void ForgetTap() noexcept { ++_thing; }

protected:
    /// Until `Dispose` or the end of the object.
    void Listen();

    virtual float DoubleClickDuration() const = 0;   // seconds of game time
    virtual void OnClick(const platform::PointerEvent& event) = 0;
    virtual void OnDoubleClick(const platform::PointerEvent& event) = 0;
    /// False leaves the drag to a parent, such as a list that scrolls.
    virtual bool MayDrag() const { return true; }
    virtual void OnBeginDrag(const platform::PointerEvent& event) = 0;
    virtual void OnDrag(const platform::PointerEvent& event) = 0;
    virtual void OnEndDrag(const platform::PointerEvent& event) = 0;

private:
    base::Task<> ListenToClicks(platform::PointerAsyncHandler clicks, base::CancellationToken ct);
    base::Task<> ListenTo(platform::PointerAsyncHandler events,
                          void (DragController::*handler)(const platform::PointerEvent&));

    base::Frames& _frames;
    platform::Handle<platform::DragObserver> _dragObserver;
    base::CancellationSource _tokenSource;
    int _thing = 0;
};

}   // namespace engine
