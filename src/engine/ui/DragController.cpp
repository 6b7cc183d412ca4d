/*
 * Runs four endless loops, one for clicks and three for the stages of a drag, which pass pointer
 * events to the virtual handlers. All four hang on one token source, so a single cancel ends them
 * together. The click loop pairs taps itself.
 */
#include "engine/ui/DragController.h"

#include "base/tasks/Combine.h"
#include "platform/scene/SceneObject.h"

namespace engine {
using namespace base;
using platform::PointerAsyncHandler;
using platform::PointerEvent;

void DragController::Listen() {
    // A second call must end the earlier loops first, or each event would be handled twice.
    _tokenSource.Cancel();
    _tokenSource = CancellationSource(DestroyToken());
    const CancellationToken ct = _tokenSource.Token();
    _dragObserver = Owner().Get<platform::DragObserver>();
    if (!_dragObserver) _dragObserver = Owner().AddComponent<platform::DragObserver>();
    // A drag is refused as a whole: once begun it is heard to its end, or what it carries would hang there for ever.
    _dragObserver->MayDrag = [this] { return !BlockInput() && MayDrag(); };
    Forget(ListenToClicks(GetOnPointerClickAsyncHandler(ct), ct), "taps");
    Forget(ListenTo(GetOnDragAsyncHandler(ct), &DragController::OnDrag), "drags");
    Forget(ListenTo(GetOnBeginDragAsyncHandler(ct), &DragController::OnBeginDrag), "the beginning of drags");
    Forget(ListenTo(GetOnEndDragAsyncHandler(ct), &DragController::OnEndDrag), "the end of drags");
}

Task<> DragController::ListenToClicks(PointerAsyncHandler clicks, CancellationToken ct) {
    for (;;) {
        const PointerEvent first = co_await clicks.NextAsync();
        if (BlockInput()) continue;
        const int thing = _thing;
        // With 0.3 seconds, a click after 0.2 makes a double click; one after 0.5 comes too late
        // and begins a pair of its own.
        auto next = co_await FirstOf(clicks.NextAsync(), _frames.DelayAsync(DoubleClickDuration(), ct));
        // ForgetTap was called during the wait, so the first tap is dropped, and with it a second
        // one that came in time.
        if (thing != _thing) continue;
        if (next.Is<0>()) OnDoubleClick(next.Get<0>());
        else OnClick(first);
    }
}

Task<> DragController::ListenTo(PointerAsyncHandler events, void (DragController::*handler)(const PointerEvent&)) {
    for (;;) (this->*handler)(co_await events.NextAsync());
}

}   // namespace engine
