#pragma once
#include <array>
#include <boost/describe/enum.hpp>
#include <optional>
#include <string>

#include "base/Clock.h"
#include "base/Event.h"

namespace platform {
using namespace base;

enum class NotificationStatus { Unknown = 0, Scheduled = 1, Delivered = 2 };
enum class NotificationStyle { Plain, LongText };
BOOST_DESCRIBE_ENUM(NotificationStyle, Plain, LongText)
enum class GroupAlert { All, Summary, Children };
BOOST_DESCRIBE_ENUM(GroupAlert, All, Summary, Children)

struct Notification {
    int Id = 0;
    std::string ChannelId = "default";
    std::string Title, Text;
    std::string Data;    // given back when it opens the game
    DateTime FireTime;   // local
    std::optional<TimeSpan> RepeatInterval;
    bool ShouldAutoCancel = false;
    std::string SmallIcon, LargeIcon;
    std::array<float, 4> Color{};
    NotificationStyle Style = NotificationStyle::Plain;
    GroupAlert GroupAlertBehaviour = GroupAlert::All;
};

struct NotificationChannel {
    std::string Id, Name, Description;
    int Importance = 3;
    bool CanBypassDoNotDisturb = false, ShowsBadge = true, UsesLights = true, UsesVibration = true;
    int LockScreenVisibility = 1;
};

/// The operating system's reminders, which come while the game does not run.
class INotificationService : public virtual Object {
public:
    virtual void RegisterChannel(const NotificationChannel& channel) = 0;
    /// A scheduled one with the same id is replaced.
    virtual void SendNotification(const Notification& notification) = 0;
    /// Also replaces one that is shown.
    void UpdateNotification(const Notification& notification) {
        if (WasDelivered(notification.Id)) CancelNotification(notification.Id);
        SendNotification(notification);
    }
    /// Scheduled or shown.
    virtual void CancelNotification(int id) = 0;
    virtual void CancelAllDisplayedNotifications() = 0;
    virtual NotificationStatus StatusOf(int id) const = 0;
    bool WasDelivered(int id) const { return StatusOf(id) == NotificationStatus::Delivered; }
    bool WasSent(int id) const { return StatusOf(id) != NotificationStatus::Unknown; }   // it may still be to come
    /// The one that opened the game, if one did.
    virtual std::optional<int> GetLastNotificationId() const = 0;

    /// Its time came while the game runs.
    Event<int> EventNotificationReceived;
};

}   // namespace platform
