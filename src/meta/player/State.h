/*
 * Defines the player's own records, such as experience, purse, energy and session times, for code
 * like `SessionService` that needs no more of the document. `SaveDocument.h` has the same structs,
 * so a member, a default or a description changed here must be changed there in the same way. The
 * records have no logic: services read and write them in place.
 */
#pragma once
#include "meta/State.h"

namespace meta {

struct ExperienceState : ISingletonState {
    // Levels count from 1, so an empty record is already at the first one, while `Hp` is 0 until
    // somebody fills it in.
    int Experience = 0, Level = 1, Hp = 0;
    BOOST_DESCRIBE_CLASS(ExperienceState, (), (Experience, Level, Hp), (), ())
};
struct SettingsState : ISingletonState {
    bool UseConforms = false, AutoPlay = false;
    BOOST_DESCRIBE_CLASS(SettingsState, (), (UseConforms, AutoPlay), (), ())
};
struct ScreensState : ISingletonState {
    bool BattleScreenWasOpen = false, CardDeckScreenWasOpen = false;
    BOOST_DESCRIBE_CLASS(ScreensState, (), (BattleScreenWasOpen, CardDeckScreenWasOpen), (), ())
};
struct Currency {
    meta::CurrencyType CurrencyType{};
    int Value = 0;
    BOOST_DESCRIBE_CLASS(Currency, (), (CurrencyType, Value), (), ())
};
struct CurrencyState : ISingletonState {
    std::list<Currency> Currencies;
    BOOST_DESCRIBE_CLASS(CurrencyState, (), (Currencies), (), ())
};
struct EnergyState : ISingletonState {
    int Energy = 0;
    // A second is 10,000,000 ticks and an hour 36,000,000,000, more than a 32-bit int holds, so
    // reckon in `Ticks` throughout.
    Ticks LastEnergyChange = 0;
    int LostEnergyAdRepairCount = 0;
    Ticks EnergyRepairZeroingTime = 0;
    BOOST_DESCRIBE_CLASS(EnergyState, (), (Energy, LastEnergyChange, LostEnergyAdRepairCount, EnergyRepairZeroingTime),
                         (), ())
};
struct NotificationState : ISingletonState {
    int FreeCardPushDelivered = 0;
    DateTime FreeCardPushDeliveryData;
    int EnergyPushDelivered = 0;
    bool PolicyApplied = false;
    BOOST_DESCRIBE_CLASS(NotificationState, (),
                         (FreeCardPushDelivered, FreeCardPushDeliveryData, EnergyPushDelivered, PolicyApplied), (), ())
};
struct AdvertisementState : ISingletonState {
    Ticks RestoreAdvShowTimestamp = 0;   // the end of the window
    int AdvShowCounter = 0;
    BOOST_DESCRIBE_CLASS(AdvertisementState, (), (RestoreAdvShowTimestamp, AdvShowCounter), (), ())
};
struct UpdateState : ISingletonState {
    bool WasUpdate = false;
    std::string CurrentVersion;
    BOOST_DESCRIBE_CLASS(UpdateState, (), (WasUpdate, CurrentVersion), (), ())
};
struct SessionTimeState : ISingletonState {
    DateTime FirstSessionStart, PreviousDaysLastSessionStart, LastSessionStart;
    // An optional, as no session may have reached ten minutes yet; `SessionService` puts this
    // value straight into its property when it starts.
    std::optional<DateTime> LastLongSessionStart;
    BOOST_DESCRIBE_CLASS(SessionTimeState, (),
                         (FirstSessionStart, PreviousDaysLastSessionStart, LastSessionStart, LastLongSessionStart), (),
                         ())
};

struct UserState : ISingletonState {
    std::string Nickname;
    int Rating = 0;
    std::string LeaderboardDocumentId;
    BOOST_DESCRIBE_CLASS(UserState, (), (Nickname, Rating, LeaderboardDocumentId), (), ())
};

}   // namespace meta
