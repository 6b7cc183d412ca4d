#pragma once
#include <span>
#include <utility>

#include "base/log/EngineLog.h"
#include "base/tasks/Sources.h"
#include "engine/runtime/AsyncBus.h"
#include "platform/ui/Button.h"

namespace engine {

namespace detail {

/// A click that fails is reported, and the button goes on.
template <class Clicks, class Action>
Task<> ForEachClick(Clicks& clicks, Action action, CancellationToken ct) {
    while (!ct.IsCancelled()) {
        try {
            co_return co_await ForEachChange(
                clicks, [&action](const platform::PointerEvent&) { return action(); }, ct);
        } catch (const OperationCancelled&) {
            throw;
        } catch (...) {
            MakeUnhandled(std::current_exception(), "a click");
        }
    }
}

}   // namespace detail

/// Calls `action` for each click until the token ends it, usually the `VisibilityCt` of a screen. While an `action`
/// that returns a task is still busy, further clicks are dropped, so a slow purchase cannot happen twice.
template <class Action>
void OnClickForeach(platform::Button& button, Action action, CancellationToken ct) {
    Forget(detail::ForEachClick(button.Clicks(), std::move(action), std::move(ct)), "a click");
}
template <class Action>
void OnClickForeach(std::span<platform::Button* const> buttons, const Action& action, const CancellationToken& ct) {
    for (platform::Button* button : buttons) OnClickForeach(*button, action, ct);
}

/// Makes one stream of the clicks of many buttons: each click pushes the button's value.
template <class T>
void OnClickAsyncEnumerable(platform::Button& button, AsyncBus<T>& bus, T value, CancellationToken ct) {
    OnClickForeach(
        button, [&bus, value = std::move(value)] { bus.Push(value); }, std::move(ct));
}

}   // namespace engine
