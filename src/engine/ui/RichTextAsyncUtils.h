#pragma once
#include <functional>

#include "base/tasks/Cancellation.h"
#include "engine/Fwd.h"

namespace platform {
struct PointerEvent;
class Text;
}   // namespace platform

namespace engine {

struct RichTextAsyncUtils {
    /// Calls `action` each time a finger comes down on the words, until the token ends it. `Text::LinkAt` tells which
    /// link lies there.
    static void OnPointerDownForEach(platform::Text& text, std::function<void(const platform::PointerEvent&)> action,
                                     CancellationToken token);
};

}   // namespace engine
