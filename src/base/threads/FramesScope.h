#pragma once
#include <memory>

#include "base/threads/SyncContext.h"

namespace base {

class Frames;

/// Makes the frames of this thread its context: what other threads answer or send comes in at the start of a frame.
/// After its end nothing comes in any more.
class [[nodiscard]] FramesScope {
public:
    explicit FramesScope(Frames& frames);
    ~FramesScope();

private:
    class Context;
    explicit FramesScope(std::shared_ptr<Context> context);

    std::shared_ptr<Context> _context;
    SyncContextScope _scope;
};

}   // namespace base
