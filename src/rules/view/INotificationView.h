#pragma once
#include <string>
#include <variant>

#include "base/tasks/Task.h"
#include "rules/Enums.h"
#include "rules/Fwd.h"

namespace battle {

/// The battle's toasts. A new one takes the place of the one that is showing, whose task then ends as cancelled.
class INotificationView : public virtual Object {
public:
    using Message = std::variant<std::monostate, int, std::string>;
    virtual Task<> ShowNotification(NotificationType type, Message message = {}) = 0;
    virtual void TryHideNotification() = 0;
    virtual Task<> ShowActionPointChanges(int value) = 0;

    /// Ends when the toast has been seen, or when another one has taken its place.
    Task<> TellAsync(NotificationType type, Message message = {}) {
        try {
            co_await ShowNotification(type, std::move(message));
        } catch (const OperationCancelled&) {}
    }
};

}   // namespace battle
