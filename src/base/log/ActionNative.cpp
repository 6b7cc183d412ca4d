#include "base/log/ActionNative.h"

#include <algorithm>

namespace base {

void HandlerList::Add(std::shared_ptr<Handler> handler) {
    const std::lock_guard lock(_lock);
    auto changed = _handlers ? std::make_shared<Handlers>(*_handlers) : std::make_shared<Handlers>();
    changed->push_back(std::move(handler));
    _handlers = std::move(changed);
}

void HandlerList::Remove(const std::shared_ptr<Handler>& handler) {
    std::shared_ptr<const Handlers> before;   // what a handler captured is destroyed outside the lock
    const std::lock_guard lock(_lock);
    if (!_handlers || std::ranges::find(*_handlers, handler) == _handlers->end()) return;
    auto changed = std::make_shared<Handlers>(*_handlers);
    std::erase(*changed, handler);
    before = std::exchange(_handlers, changed->empty() ? nullptr : std::move(changed));
}

std::shared_ptr<const HandlerList::Handlers> HandlerList::Read() const {
    const std::lock_guard lock(_lock);
    return _handlers;
}

void ActionSubscription::Remove() noexcept {
    if (!_handler) return;
    _handler->Active = false;
    if (const auto event = _event.lock()) event->Remove(_handler);
    _handler = nullptr;
    _event.reset();
}

}   // namespace base
