#pragma once
#include <string>
#include <vector>

#include "base/ContentName.h"
#include "engine/save/SaveProvider.h"
#include "meta/player/Player.h"
#include "platform/services/Notifications.h"

namespace platform {
class IAnalytics;
class Localization;
}   // namespace platform

namespace meta {

struct NotificationState;

struct PushNotificationSetting {
    int Id = 0;
    std::string Name;       // for analytics
    TextName Title, Body;   // either may be empty
    std::string Data;       // given back when it opens the game
    std::string Group;      // which of them belong together
    std::string SmallIcon, LargeIcon;
    std::string Color = "#FFC95C";
    bool ShouldAutoCancel = true;
    platform::NotificationStyle Style = platform::NotificationStyle::Plain;
    platform::GroupAlert GroupAlertBehaviour = platform::GroupAlert::All;
    int RepeatSecond = 0;   // of those that the game does not repeat daily
    BOOST_DESCRIBE_CLASS(PushNotificationSetting, (),
                         (Id, Name, Title, Body, Data, Group, SmallIcon, LargeIcon, Color, ShouldAutoCancel, Style,
                          GroupAlertBehaviour, RepeatSecond),
                         (), ())
};
/// content/config/PushNotificationSettings.json
struct PushNotificationSettings final : public virtual Object {
    std::vector<PushNotificationSetting> Notifications;
    const PushNotificationSetting* Find(int id) const;   // or none
    BOOST_DESCRIBE_CLASS(PushNotificationSettings, (), (Notifications), (), ())
};

/// Reminds the player, while the game is closed, at the hours at which he likes to play: every day at the time of his
/// very first session and of his last long one, and once of the free cards, eight hours after he was last seen, though
/// not at night. No two come within two hours of each other.
class GamePushNotificationService final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    GamePushNotificationService(const PushNotificationSettings& settings, engine::SaveProvider<NotificationState>& save,
                                platform::INotificationService& notifications, const ISessionService& session,
                                Clock& clock, const platform::Localization& texts, platform::IAnalytics& analytics)
        : _settings(settings),
          _save(save),
          _notifications(notifications),
          _session(session),
          _clock(clock),
          _texts(texts),
          _analytics(analytics) {}
    ~GamePushNotificationService() override { _life.Cancel(); }

    /// Once, at the start. From then on it plans anew whenever the hours of play change.
    void Initialize();

private:
    void UpdatePushes();
    void UpdateDailyCall();
    void UpdateFreeCardOffer();
    bool FreeCardFits(DateTime time) const;
    void CheckFreeCardDelivery();
    DateTime GetNextDaily(DateTime sessionStart) const;   // the next moment at that time of day
    void Plan(int id, DateTime time, std::optional<TimeSpan> repeat);

    const PushNotificationSettings& _settings;
    engine::SaveProvider<NotificationState>& _save;
    platform::INotificationService& _notifications;
    const ISessionService& _session;
    Clock& _clock;
    const platform::Localization& _texts;
    platform::IAnalytics& _analytics;
    Subscription _onReceived;
    CancellationSource _life;
};

}   // namespace meta
