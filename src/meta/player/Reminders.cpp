/*
 * Plans three notifications for the time when the game is closed: two daily ones at the hours of
 * earlier sessions and one that offers free cards. Initialize deals with what was sent before,
 * subscribes to changes and makes the first plan; later changes run the same update methods again.
 * These choose a time, drop a reminder that comes too near another, and hand the rest to Plan,
 * which fills in texts and looks from the settings.
 */
#include "meta/player/Reminders.h"

#include <algorithm>
#include <stdexcept>

#include "meta/player/State.h"
#include "platform/localization/Localization.h"
#include "platform/services/Analytics.h"
#include "platform/ui/Colour.h"

namespace meta {
namespace {

// Each id must have an entry in the settings, or Plan throws.
constexpr int kFirstSession = 1, kLongSession = 2, kFreeCard = 4;
constexpr TimeSpan kDay = TimeSpan::FromDays(1), kApart = TimeSpan::FromHours(2), kRest = TimeSpan::FromHours(8);

/// By the time of day, as the daily ones come again and again.
bool AreApart(DateTime a, DateTime b) {
    // The distance is measured both ways round the clock: 23:30 and 00:30 are 23 hours apart one
    // way but 1 the other, so they are too near. Exactly two hours is too near as well.
    const TimeSpan between = std::max(a.TimeOfDay(), b.TimeOfDay()) - std::min(a.TimeOfDay(), b.TimeOfDay());
    return between > kApart && kDay - between > kApart;
}

}   // namespace

// Gives the first entry with that id. The pointer leads into the vector and holds while the vector
// is unchanged.
const PushNotificationSetting* PushNotificationSettings::Find(int id) const {
    const auto found = std::ranges::find(Notifications, id, &PushNotificationSetting::Id);
    return found != Notifications.end() ? &*found : nullptr;
}

void GamePushNotificationService::Initialize() {
    _notifications.RegisterChannel({.Id = "default", .Name = "default", .Description = "default"});
    const auto opener = _notifications.GetLastNotificationId();   // an older version of the game may have sent it
    if (const auto* setting = opener ? _settings.Find(*opener) : nullptr)
        _analytics.LogEvent("open_after_push", {{"Name", setting->Name}});
    // Comes before the displayed notifications are cleared and before the first plan, because
    // FreeCardFits reads the count that it raises.
    CheckFreeCardDelivery();
    _notifications.CancelAllDisplayedNotifications();

    _onReceived = _notifications.EventNotificationReceived.Subscribe([this](int id) {   // the player is here already
        _notifications.CancelNotification(id);
        UpdatePushes();
    });
    // The token ends both watches when the destructor cancels _life; their callbacks use this
    // object.
    Forget(ForEachChange(
               _session.LastLongSessionStart(), [this](const auto&) { UpdatePushes(); }, _life.Token()),
           "the reminders");
    // The end of the session moves on while the game runs, so the offer keeps moving to eight
    // hours from the latest moment.
    Forget(ForEachChange(
               _session.LastSessionEnd(), [this](const auto&) { UpdateFreeCardOffer(); }, _life.Token()),
           "the reminder of free cards");
    UpdatePushes();
}

void GamePushNotificationService::UpdatePushes() {
    UpdateDailyCall();
    UpdateFreeCardOffer();
}

// Whole days since the session are counted and one is added: a session 3 days and 5 hours ago
// gives its start plus 4 days, 19 hours from now.
DateTime GamePushNotificationService::GetNextDaily(DateTime sessionStart) const {
    const auto days = (_clock.Now() - sessionStart).Ticks / kDay.Ticks;
    return sessionStart + TimeSpan{(days + 1) * kDay.Ticks};
}

void GamePushNotificationService::UpdateDailyCall() {
    const DateTime first = GetNextDaily(_session.FirstSessionStart());
    Plan(kFirstSession, first, kDay);
    const auto& lastLong = _session.LastLongSessionStart().Value();
    // The first session has precedence: a long one at nearly the same hour gets no reminder, and
    // an earlier plan for it is withdrawn.
    if (lastLong && AreApart(first, *lastLong)) Plan(kLongSession, GetNextDaily(*lastLong), kDay);
    else _notifications.CancelNotification(kLongSession);
}

void GamePushNotificationService::UpdateFreeCardOffer() {
    DateTime time = _clock.Now() + kRest;
    // At 20:00, eight hours on is 04:00, which is put off to 08:00 of that day; at 10:00 the
    // result is 18:00 and stays.
    if (time.TimeOfDay() > TimeSpan() && time.TimeOfDay() < kRest)
        time = time.StartOfDay() + kRest;   // nobody is woken
    if (!FreeCardFits(time)) return _notifications.CancelNotification(kFreeCard);
    auto& state = _save.State;   // reaches the disk with the next save
    // Notes the day aimed at and starts its count from 0. Planning again for the same day stays
    // possible until CheckFreeCardDelivery has counted a delivery.
    state.FreeCardPushDeliveryData = time.StartOfDay();
    state.FreeCardPushDelivered = 0;
    Plan(kFreeCard, time, {});
}

// No offer is made until a day after the very first session, nor near the hours of the daily
// reminders. The last condition allows one delivery a day: with a count of 1, the noted day is
// refused and another one fits.
bool GamePushNotificationService::FreeCardFits(DateTime time) const {
    const DateTime lastLong = _session.LastLongSessionStart().Value().value_or(DateTime());   // or midnight
    const auto& state = _save.State;
    return time > _session.FirstSessionStart() + kDay && AreApart(time, _session.FirstSessionStart()) &&
           AreApart(time, lastLong) &&
           (time.StartOfDay() != state.FreeCardPushDeliveryData || state.FreeCardPushDelivered < 1);
}

// Adds to the count of the day that UpdateFreeCardOffer noted. Like that day, it is changed in
// memory and not saved here.
void GamePushNotificationService::CheckFreeCardDelivery() {
    if (!_notifications.WasDelivered(kFreeCard)) return;
    _notifications.CancelNotification(kFreeCard);
    ++_save.State.FreeCardPushDelivered;
}

// Without `repeat`, as for the free cards, the interval comes from RepeatSecond in the settings;
// the daily reminders pass a day.
void GamePushNotificationService::Plan(int id, DateTime time, std::optional<TimeSpan> repeat) {
    const auto* setting = _settings.Find(id);
    if (!setting) throw std::out_of_range("PushNotificationSettings.json has no notification " + std::to_string(id));
    // A colour that cannot be parsed gives way to the default one, so the reminder is still
    // planned.
    const auto colour = platform::Colour::Parse(setting->Color).value_or(platform::Colour());
    _notifications.UpdateNotification({.Id = id,
                                       .Title = _texts.Text(setting->Title),
                                       .Text = _texts.Text(setting->Body),
                                       .Data = setting->Data,
                                       .FireTime = time,
                                       .RepeatInterval = repeat.value_or(TimeSpan::FromSeconds(setting->RepeatSecond)),
                                       .ShouldAutoCancel = setting->ShouldAutoCancel,
                                       .SmallIcon = setting->SmallIcon,
                                       .LargeIcon = setting->LargeIcon,
                                       .Color = {colour.r, colour.g, colour.b, colour.a},
                                       .Style = setting->Style,
                                       .GroupAlertBehaviour = setting->GroupAlertBehaviour});
}

}   // namespace meta
