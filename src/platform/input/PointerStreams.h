#pragma once
#include <boost/describe/class.hpp>
#include <functional>

#include "base/tasks/Sources.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Component.h"

namespace platform {

/// The pointer events of its object for routines: `co_await streams.Drag.NextAsync(ct)`. A reader hears only what comes
/// while it waits.
class PointerStreams final : public Component,
                             public IPointerDown,
                             public IPointerUp,
                             public IPointerClick,
                             public IDragBegin,
                             public IDrag,
                             public IDragEnd {
public:
    base::Bus<PointerEvent> Down, Up, Click, DragBegin, Drag, DragEnd;
    /// Refuses a drag, which then goes to a parent. Without it, only a drag that nobody reads is refused.
    std::function<bool(const PointerEvent&)> MayDrag;

    void OnPointerDown(const PointerEvent& event) override { Down.Publish(event); }
    void OnPointerUp(const PointerEvent& event) override { Up.Publish(event); }
    void OnPointerClick(const PointerEvent& event) override { Click.Publish(event); }
    bool OnDragBegin(const PointerEvent& event) override {
        const bool isRead = DragBegin.HasReaders() || Drag.HasReaders() || DragEnd.HasReaders();
        if (!isRead || (MayDrag && !MayDrag(event))) return false;
        DragBegin.Publish(event);
        return true;
    }
    void OnDrag(const PointerEvent& event) override { Drag.Publish(event); }
    void OnDragEnd(const PointerEvent& event) override { DragEnd.Publish(event); }

private:
    BOOST_DESCRIBE_CLASS(PointerStreams, (), (), (), ())
};

}   // namespace platform
