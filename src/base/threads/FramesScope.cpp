/*
 * Hands work from other threads to the frames of one thread, through a context that others may
 * keep after the scope has ended.
 */
#include "base/threads/FramesScope.h"

#include <mutex>

#include "base/tasks/Frames.h"

namespace base {

class FramesScope::Context final : public ISyncContext {
public:
    explicit Context(Frames& frames) : _frames(&frames) {}

    void Post(Work work) override {
        const std::lock_guard lock(_lock);
        if (_frames) _frames->Post(std::move(work));
    }
    void Send(Work work) override {
        // On its own thread the work runs at once; waiting there would block the very frames that
        // have to run it.
        if (Current().get() == this) work();
        else PostAndWait(work);
    }
    void Close() {
        // Shares the lock with Post, so once this returns no Post still uses the frames.
        const std::lock_guard lock(_lock);
        _frames = nullptr;
    }

private:
    std::mutex _lock;
    Frames* _frames;
};

FramesScope::FramesScope(Frames& frames) : FramesScope(std::make_shared<Context>(frames)) {}
FramesScope::FramesScope(std::shared_ptr<Context> context)
    : _context(std::move(context)), _scope(SyncContextScope::Of(_context)) {}
FramesScope::~FramesScope() { _context->Close(); }

}   // namespace base
