#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace base {

/// The handlers of one event, without their types.
class HandlerList {
public:
    struct Handler {
        virtual ~Handler() = default;
        std::atomic<bool> Active = true;
    };
    using Handlers = std::vector<std::shared_ptr<Handler>>;

    void Add(std::shared_ptr<Handler> handler);
    void Remove(const std::shared_ptr<Handler>& handler);
    /// The handlers as they stand now; later changes make a new list. None at all: null.
    std::shared_ptr<const Handlers> Read() const;

private:
    mutable std::mutex _lock;
    std::shared_ptr<const Handlers> _handlers;
};

/// One handler on an event; destroying it takes the handler off. Safe after the event has gone.
class [[nodiscard]] ActionSubscription {
public:
    ActionSubscription() noexcept = default;
    ActionSubscription(std::weak_ptr<HandlerList> event, std::shared_ptr<HandlerList::Handler> handler) noexcept
        : _event(std::move(event)), _handler(std::move(handler)) {}
    ActionSubscription(ActionSubscription&&) noexcept = default;
    ActionSubscription& operator=(ActionSubscription&& other) noexcept {
        Remove();
        _event = std::move(other._event);
        _handler = std::move(other._handler);
        return *this;
    }
    ~ActionSubscription() { Remove(); }

    /// No call to the handler begins after this. One that another thread has begun may still be running.
    void Remove() noexcept;

private:
    std::weak_ptr<HandlerList> _event;
    std::shared_ptr<HandlerList::Handler> _handler;
};

/// An event that any thread may raise and change; for what lives on the main thread alone, `base::Event` is lighter.
/// Each pass calls the handlers that stood when it began, in the order in which they joined, and skips those removed
/// meanwhile. Handlers run outside every lock, so they may raise the same event again. A handler that throws ends the
/// pass, and the raiser gets the failure. Raising allocates nothing.
template <class... Args>
class ActionNative {
public:
    using Handler = std::function<void(Args...)>;

    ActionNative() = default;
    ActionNative(const ActionNative&) = delete;
    ActionNative& operator=(const ActionNative&) = delete;

    ActionSubscription Subscribe(Handler handler) {
        auto entry = std::make_shared<Entry>(std::move(handler));
        _handlers->Add(entry);
        return ActionSubscription(_handlers, std::move(entry));
    }
    /// For a handler that stays as long as the event.
    void SubscribeForever(Handler handler) { _handlers->Add(std::make_shared<Entry>(std::move(handler))); }

    void Invoke(Args... args) const {
        const auto handlers = _handlers->Read();
        if (!handlers) return;
        for (const auto& handler : *handlers)
            if (handler->Active) static_cast<const Entry&>(*handler).Run(args...);
    }

    /// The handlers as they stand now, in the order in which they joined.
    std::vector<Handler> GetInvocationList() const {
        std::vector<Handler> list;
        if (const auto handlers = _handlers->Read())
            for (const auto& handler : *handlers)
                if (handler->Active) list.push_back(static_cast<const Entry&>(*handler).Run);
        return list;
    }
    bool HasHandlers() const { return _handlers->Read() != nullptr; }

private:
    struct Entry : HandlerList::Handler {
        explicit Entry(ActionNative::Handler run) : Run(std::move(run)) {}
        ActionNative::Handler Run;
    };
    std::shared_ptr<HandlerList> _handlers = std::make_shared<HandlerList>();
};

}   // namespace base
