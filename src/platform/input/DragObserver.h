#pragma once
#include <functional>
#include <utility>

#include "base/tasks/Sources.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Component.h"

namespace platform {

/// One kind of pointer event for a routine: `co_await drags.NextAsync()`. It hears only what comes while it waits.
class PointerAsyncHandler {
public:
    PointerAsyncHandler(base::Bus<PointerEvent>& events, base::CancellationToken ct)
        : _events(&events), _ct(std::move(ct)) {}
    [[nodiscard]] auto NextAsync() const noexcept { return _events->NextAsync(_ct); }

private:
    base::Bus<PointerEvent>* _events;
    base::CancellationToken _ct;
};

/// Where routines hear what a finger does with an object.
class IDragObserver : public virtual base::Object {
public:
    virtual PointerAsyncHandler GetOnDragAsyncHandler(base::CancellationToken ct) = 0;
    virtual PointerAsyncHandler GetOnPointerClickAsyncHandler(base::CancellationToken ct) = 0;
    virtual PointerAsyncHandler GetOnEndDragAsyncHandler(base::CancellationToken ct) = 0;
    virtual PointerAsyncHandler GetOnBeginDragAsyncHandler(base::CancellationToken ct) = 0;
};

/// Passes on what another one hears. Who derives from it may take some events from elsewhere.
class IDragObserverWrapper : public IDragObserver {
public:
    virtual IDragObserver& DragObserver() const = 0;

    PointerAsyncHandler GetOnDragAsyncHandler(base::CancellationToken ct) override {
        return DragObserver().GetOnDragAsyncHandler(std::move(ct));
    }
    PointerAsyncHandler GetOnPointerClickAsyncHandler(base::CancellationToken ct) override {
        return DragObserver().GetOnPointerClickAsyncHandler(std::move(ct));
    }
    PointerAsyncHandler GetOnEndDragAsyncHandler(base::CancellationToken ct) override {
        return DragObserver().GetOnEndDragAsyncHandler(std::move(ct));
    }
    PointerAsyncHandler GetOnBeginDragAsyncHandler(base::CancellationToken ct) override {
        return DragObserver().GetOnBeginDragAsyncHandler(std::move(ct));
    }
};

/// Hears the events of its own object. Code adds it where it wants to listen.
class DragObserver final : public Component,
                           public IDragObserver,
                           public IPointerClick,
                           public IDragBegin,
                           public IDrag,
                           public IDragEnd {
public:
    /// Refuses a drag, which then goes to a parent. Without it, only a drag that nobody reads is refused.
    std::function<bool()> MayDrag;

    PointerAsyncHandler GetOnDragAsyncHandler(base::CancellationToken ct) override { return {_drag, std::move(ct)}; }
    PointerAsyncHandler GetOnPointerClickAsyncHandler(base::CancellationToken ct) override {
        return {_click, std::move(ct)};
    }
    PointerAsyncHandler GetOnEndDragAsyncHandler(base::CancellationToken ct) override {
        return {_endDrag, std::move(ct)};
    }
    PointerAsyncHandler GetOnBeginDragAsyncHandler(base::CancellationToken ct) override {
        return {_beginDrag, std::move(ct)};
    }

    void OnPointerClick(const PointerEvent& event) override { _click.Publish(event); }
    bool OnDragBegin(const PointerEvent& event) override {
        const bool isRead = _beginDrag.HasReaders() || _drag.HasReaders() || _endDrag.HasReaders();
        if (!isRead || (MayDrag && !MayDrag())) return false;
        _beginDrag.Publish(event);
        return true;
    }
    void OnDrag(const PointerEvent& event) override { _drag.Publish(event); }
    void OnDragEnd(const PointerEvent& event) override { _endDrag.Publish(event); }

private:
    base::Bus<PointerEvent> _click, _beginDrag, _drag, _endDrag;
};

}   // namespace platform
