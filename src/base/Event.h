#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "base/Object.h"

namespace base {

/// One handler on an event; destroying it takes the handler off. Safe after the event has gone.
class [[nodiscard]] Subscription {
public:
    Subscription() noexcept = default;
    explicit Subscription(std::shared_ptr<bool> active) noexcept : _active(std::move(active)) {}
    Subscription(Subscription&&) noexcept = default;
    Subscription& operator=(Subscription&& other) noexcept {
        Remove();
        _active = std::move(other._active);
        return *this;
    }
    ~Subscription() { Remove(); }

    void Remove() noexcept {
        if (_active) *std::exchange(_active, nullptr) = false;
    }

private:
    std::shared_ptr<bool> _active;
};

/// Tells those who subscribed, in the order in which they did. Handlers that join while it is raised are not called in
/// that pass; one that was removed meanwhile is skipped, because its owner may have gone. What a handler starts belongs
/// to whoever subscribed, never to whoever raises.
template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    Subscription Subscribe(Handler handler) {
        if (_entries->Raising == 0) _entries->DropRemoved();
        auto active = std::make_shared<bool>(true);
        _entries->push_back(std::make_shared<Entry>(Entry{active, std::move(handler)}));
        return Subscription(std::move(active));
    }

    /// For a handler that lives as long as the event itself.
    void SubscribeForever(Handler handler) {
        _entries->push_back(std::make_shared<Entry>(Entry{std::make_shared<bool>(true), std::move(handler)}));
    }

    void Raise(Args... args) const {
        const auto entries = _entries;   // the event itself may be destroyed by a handler
        const std::size_t count = entries->size();
        ++entries->Raising;
        struct Leave {
            List& entries;
            ~Leave() {
                if (--entries.Raising == 0) entries.DropRemoved();
            }
        } leave{*entries};
        for (std::size_t i = 0; i < count; ++i) {
            const std::shared_ptr<Entry> entry = (*entries)[i];
            if (!*entry->Active) continue;
            const Object::OwnerGuard owner(entry->Owner.Get());
            entry->Run(args...);
        }
    }

    bool HasHandlers() const noexcept {
        return std::any_of(_entries->begin(), _entries->end(), [](const auto& e) { return *e->Active; });
    }
    void RemoveAll() noexcept {
        for (const auto& entry : *_entries) *entry->Active = false;
    }

private:
    struct Entry {
        std::shared_ptr<bool> Active;
        Handler Run;
        WeakRef<Scope> Owner = Object::OwnerGuard::Current();   // of the routines that the handler starts
    };
    struct List : std::vector<std::shared_ptr<Entry>> {
        void DropRemoved() {
            std::erase_if(*this, [](const auto& entry) { return !*entry->Active; });
        }
        int Raising = 0;
    };
    std::shared_ptr<List> _entries = std::make_shared<List>();
};

}   // namespace base
