/*
 * Turns presses on a text into calls of a function: a small component on the text's object
 * publishes them on a bus, and a forgotten task listens there until its token ends it.
 */
#include "engine/ui/RichTextAsyncUtils.h"

#include "base/tasks/Sources.h"
#include "platform/input/PointerEvents.h"
#include "platform/ui/Text.h"

namespace engine {
namespace {

class PointerDownTrigger final : public platform::Component, public platform::IPointerDown {
public:
    Bus<platform::PointerEvent> Events;
    void OnPointerDown(const platform::PointerEvent& event) override { Events.Publish(event); }
};

}   // namespace

void RichTextAsyncUtils::OnPointerDownForEach(platform::Text& text,
                                              std::function<void(const platform::PointerEvent&)> action,
                                              CancellationToken token) {
    text.SetTakesPointer(true);
    // One trigger serves all listeners on the same object, and it stays there when a listener's
    // token has ended.
    auto* trigger = text.Owner().Get<PointerDownTrigger>();
    if (!trigger) trigger = &text.Owner().AddComponent<PointerDownTrigger>();
    Forget(ForEachChange(trigger->Events, std::move(action), std::move(token)), "a finger on a text");
}

}   // namespace engine
