/*
 * Plain records nest by value, list or reference into `MetaState`, the root of the document, and
 * `StateData` puts a version number beside it. Next to its members each record carries a
 * Boost.Describe list, which lets generic code walk it by name, so a new member takes two edits:
 * the declaration and the list. Nearly all of it is data; the one lookup is in `UniverseState`,
 * which makes a world's record when it is first asked for. The `JsonForm` specialisations at the
 * end take over where the general way of reading and writing does not fit the file.
 */
#pragma once
// What the game remembers of its player, as one document. The names of the members are the names in the file, and their
// defaults are what an old file leaves open; `MetaSaveStorage` fills a new one from the tables.
//
// Services keep references to these records. Change them in place, and keep what grows in a std::list.
#include <cstdint>
#include <limits>
#include <list>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "base/Clock.h"
#include "base/Collections.h"
#include "engine/audio/SoundService.h"
#include "engine/save/SaveStorage.h"
#include "meta/Enums.h"
#include "meta/cards/ICardsService.h"
#include "rules/BattleRun.h"
#include "rules/CardKey.h"

namespace meta {

using engine::ISingletonState;

/// A moment as the number of 100 ns since year 1, on the player's own clock.
using Ticks = std::int64_t;

// Cards

struct CardState {
    CardType Type = battle::kAnyCard;
    int CardAll = 0;     // copies ever received
    // What is left to spend is `CardAll - CardSpend`: with 10 received and one upgrade that took
    // 3, `CardSpend` is 4 and 6 are left. A record with the defaults alone gives -1, so whoever
    // makes one for a card the player owns has to count that card in `CardAll`.
    int CardSpend = 1;   // the first one and what upgrades took
    int Level = 1;
    bool IsNew = false;   // not yet looked at
    CardObtaining Obtaining{};
    // The four lists are bases, public, protected and private members. A name missing from the
    // second is invisible to code that goes by the description, and the compiler does not
    // complain.
    BOOST_DESCRIBE_CLASS(CardState, (), (Type, CardAll, CardSpend, Level, IsNew, Obtaining), (), ())
};
struct DeckState {
    std::vector<CardType> Cards;   // one for each slot
    int Id = 0;
    std::string Name;
    BOOST_DESCRIBE_CLASS(DeckState, (), (Cards, Id, Name), (), ())
};
struct DecksState : ISingletonState {
    // A node of a list keeps its address while others come and go. A vector that outgrows its room
    // moves its elements, and a reference kept by a service would then point at freed memory.
    std::list<DeckState> Decks;
    int CurrentDeckId = 0;
    std::list<CardState> CardStates;
    bool CardsUpdated = false;
    bool HasNotDefaultChange = false;   // the lesson about the deck makes no sense any more
    BOOST_DESCRIBE_CLASS(DecksState, (), (Decks, CurrentDeckId, CardStates, CardsUpdated, HasNotDefaultChange), (), ())
};
struct RewardState : ISingletonState {
    std::vector<CardType> Loot;   // kinds that bought packs added to what dungeons give
    BOOST_DESCRIBE_CLASS(RewardState, (), (Loot), (), ())
};

// The player

struct TutorialState : ISingletonState {
    // A flag that the file lacks reads as false, thus as not passed or not shown. A new flag
    // therefore starts as false for players who are long past that point, too; anything else needs
    // a step of its own after reading.
    bool BattleTutorialPassed = false, DungeonTutorialPassed = false, EnemyInfoTutorialPassed = false;
    bool DeckTutorialPassed = false, StunCardTutorialPassed = false, EndlessDungeonTutorialPassed = false;
    bool EndlessDungeonRewardReceived = false, FinishMessageShown = false, PriestBecomeUndeadMessageShown = false;
    bool EndlessDungeonBattleMessageShown = false, GhoulBattleMessageShown = false, WatchYourHealthMessageShown = false;
    bool EnterDungeonForkMessageShown = false, DebuffMessageShown = false, FirstChoiceTutorialMessageShown = false;
    bool FirstEnergyShortageMessageShown = false, HeroesPreviewShown = false;
    BOOST_DESCRIBE_CLASS(TutorialState, (),
                         (BattleTutorialPassed, DungeonTutorialPassed, EnemyInfoTutorialPassed, DeckTutorialPassed,
                          StunCardTutorialPassed, EndlessDungeonTutorialPassed, EndlessDungeonRewardReceived,
                          FinishMessageShown, PriestBecomeUndeadMessageShown, EndlessDungeonBattleMessageShown,
                          GhoulBattleMessageShown, WatchYourHealthMessageShown, EnterDungeonForkMessageShown,
                          DebuffMessageShown, FirstChoiceTutorialMessageShown, FirstEnergyShortageMessageShown,
                          HeroesPreviewShown),
                         (), ())
};
struct ExperienceState : ISingletonState {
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
    // `{}` gives value 0 of the enum, whichever name that has. The type is written with `meta::`
    // because the member of the same name hides it within the struct.
    meta::CurrencyType CurrencyType{};
    int Value = 0;
    BOOST_DESCRIBE_CLASS(Currency, (), (CurrencyType, Value), (), ())
};
struct CurrencyState : ISingletonState {
    // Nothing here keeps a currency from standing in the list twice; code that adds one has to
    // look for it first, or the player's sum splits over two records.
    std::list<Currency> Currencies;
    BOOST_DESCRIBE_CLASS(CurrencyState, (), (Currencies), (), ())
};
struct EnergyState : ISingletonState {
    int Energy = 0;
    // 0 is the beginning of year 1, not a mark for `never`: taken as it is, a missing value means
    // that some two thousand years have passed since the last change.
    Ticks LastEnergyChange = 0;
    int LostEnergyAdRepairCount = 0;
    Ticks EnergyRepairZeroingTime = 0;
    BOOST_DESCRIBE_CLASS(EnergyState, (), (Energy, LastEnergyChange, LostEnergyAdRepairCount, EnergyRepairZeroingTime),
                         (), ())
};
struct HeroState {
    std::string Id, CurrentSkin;
    std::vector<std::string> Skins;
    BOOST_DESCRIBE_CLASS(HeroState, (), (Id, CurrentSkin, Skins), (), ())
};
struct HeroesState : ISingletonState {
    std::list<HeroState> Heroes;
    std::string CurrentHeroId;
    BOOST_DESCRIBE_CLASS(HeroesState, (), (Heroes, CurrentHeroId), (), ())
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
struct ComicsState : ISingletonState {
    std::vector<std::string> WatchedComicsIds;
    BOOST_DESCRIBE_CLASS(ComicsState, (), (WatchedComicsIds), (), ())
};
struct DialogState : ISingletonState {
    std::vector<std::string> WatchedDialogIds;
    BOOST_DESCRIBE_CLASS(DialogState, (), (WatchedDialogIds), (), ())
};
struct UpdateState : ISingletonState {
    bool WasUpdate = false;
    std::string CurrentVersion;
    BOOST_DESCRIBE_CLASS(UpdateState, (), (WasUpdate, CurrentVersion), (), ())
};
struct SessionTimeState : ISingletonState {
    // `SessionService` moves these on. Sessions on Monday at 9:00 and 20:00 and on Tuesday at 8:00
    // leave Monday 20:00 in `PreviousDaysLastSessionStart` and Tuesday 8:00 in `LastSessionStart`;
    // one more on Tuesday changes only the latter.
    DateTime FirstSessionStart, PreviousDaysLastSessionStart, LastSessionStart;
    // When the last session that reached ten minutes began, not when it reached them. Empty: none
    // has yet.
    std::optional<DateTime> LastLongSessionStart;
    BOOST_DESCRIBE_CLASS(SessionTimeState, (),
                         (FirstSessionStart, PreviousDaysLastSessionStart, LastSessionStart, LastLongSessionStart), (),
                         ())
};
struct AnalyticsTempState : ISingletonState {
    struct ChoiceAnalytics {
        std::optional<std::vector<ChoiceType>> UsedChoices;
        BOOST_DESCRIBE_CLASS(ChoiceAnalytics, (), (UsedChoices), (), ())
    } ChoiceAnalyticsState;
    struct CardAnalytics {
        std::vector<std::string> AcquiredCards;
        BOOST_DESCRIBE_CLASS(CardAnalytics, (), (AcquiredCards), (), ())
    } CardAnalyticsState;
    BOOST_DESCRIBE_CLASS(AnalyticsTempState, (), (ChoiceAnalyticsState, CardAnalyticsState), (), ())
};

// Worlds and runs

struct DungeonState {
    std::string Id;
    bool Pass = false;
    // The large default lets a plain minimum work: of it and a first result of 14 turns, 14 stays.
    // A stored 0 has to be sorted out before that, since it would win against each real result.
    int MinTurnsMade = std::numeric_limits<int>::max();   // that much, or 0: never passed
    int MaxLevelsCompleted = 0;
    BOOST_DESCRIBE_CLASS(DungeonState, (), (Id, Pass, MinTurnsMade, MaxLevelsCompleted), (), ())
};
struct WorldState {
    std::string Id;
    std::list<DungeonState> DungeonStates;
    BOOST_DESCRIBE_CLASS(WorldState, (), (Id, DungeonStates), (), ())
};
struct DungeonLevelState {
    int LevelId = 0;
    battle::DungeonLevelType DungeonLevelType{};
    bool Passed = false;
    BOOST_DESCRIBE_CLASS(DungeonLevelState, (), (LevelId, DungeonLevelType, Passed), (), ())
};
/// The run that is under way. Its model goes on reading it when the document has already dropped it.
struct DungeonInProgressState : virtual Object {
    std::string Id, StructureId;
    int CurrentHealth = 0, MaxHealth = 0;
    // Rooms count from 0, so -1 is needed for `none finished`. A new run stands at 0 and -1: the
    // first room is entered and not yet done.
    int LastStartedLevelId = 0, LastFinishedLevelId = -1;
    std::optional<int> LastChoiceLevelId;   // the room after which a choice was taken
    std::list<DungeonLevelState> LevelStates;
    std::vector<Ref<IStatus>> Statuses;
    int LevelsCountCompleted = 0, TurnsCountMade = 0;
    // Empty optional: the run goes on. A list without elements: it has ended and brought no cards.
    std::optional<std::vector<CardReward>> CardRewards;   // fixed when the run has ended
    battle::DungeonRewards DungeonRewards;
    std::optional<battle::DungeonRewards> VictoryRewards;   // of a won fight whose ending is still to be seen
    // Keep both declared and listed, or what old files say here is lost on reading.
    // `ResurrectionState` has the same two for the files of today.
    bool Resurrected = false;                               // only in old files
    int ResurrectionCount = 0;                              // only in old files
    bool DungeonPassRewardApplied = false;
    BOOST_DESCRIBE_CLASS(DungeonInProgressState, (),
                         (Id, StructureId, CurrentHealth, MaxHealth, LastStartedLevelId, LastFinishedLevelId,
                          LastChoiceLevelId, LevelStates, Statuses, LevelsCountCompleted, TurnsCountMade, CardRewards,
                          DungeonRewards, VictoryRewards, Resurrected, ResurrectionCount, DungeonPassRewardApplied),
                         (), ())
};
struct UniverseState : ISingletonState {
    std::list<WorldState> States;
    // Null while there is no run. To drop a run, let go of this reference and leave the object
    // itself as it is: its model may still be reading it.
    Ref<DungeonInProgressState> CurrentInProgress;
    // Goes through the worlds in order and gives the first with this id; without one it appends a
    // record that has the id and no dungeons. So asking is also a change of the document, and two
    // calls with the same id give the same record. The reference stays valid when more worlds are
    // added. The id is copied, so a temporary text will do.
    WorldState& GetOrCreate(std::string_view id) {
        for (auto& world : States) {
            if (world.Id == id) return world;
        }
        return States.emplace_back(WorldState{.Id = std::string(id)});
    }
    BOOST_DESCRIBE_CLASS(UniverseState, (), (States, CurrentInProgress), (), ())
};
struct ResurrectionState : ISingletonState {
    bool Resurrected = false;
    int ResurrectionCount = 0;
    BOOST_DESCRIBE_CLASS(ResurrectionState, (), (Resurrected, ResurrectionCount), (), ())
};

// The endless mode

struct UserState : ISingletonState {
    std::string Nickname;
    int Rating = 0;
    std::string LeaderboardDocumentId;
    BOOST_DESCRIBE_CLASS(UserState, (), (Nickname, Rating, LeaderboardDocumentId), (), ())
};
struct EndlessBattleState : ISingletonState {
    // It has no members, so its presence is all there is to know: look at whether the optional is
    // filled, not at what is in it.
    struct EndlessBattleInProgressState {
        BOOST_DESCRIBE_CLASS(EndlessBattleInProgressState, (), (), (), ())
    };
    std::optional<EndlessBattleInProgressState> InProgressState;   // there while a battle is unfinished
    BOOST_DESCRIBE_CLASS(EndlessBattleState, (), (InProgressState), (), ())
};
struct EndlessRewardState : ISingletonState {
    Ticks Timestamp = 0;
    int NumberOfWins = 0;
    std::string BoosterToOpen;
    bool OnCooldownBeforeFightOpened = false;
    BOOST_DESCRIBE_CLASS(EndlessRewardState, (), (Timestamp, NumberOfWins, BoosterToOpen, OnCooldownBeforeFightOpened),
                         (), ())
};

// Offers

struct UniqueOfferState : ISingletonState {
    std::string OfferId;
    bool Purchased = false;
    std::optional<CardReward> CurrentReward;
    Ticks ResetCardRewardTime = 0, TargetTime = 0;
    BOOST_DESCRIBE_CLASS(UniqueOfferState, (), (OfferId, Purchased, CurrentReward, ResetCardRewardTime, TargetTime), (),
                         ())
};
struct StartedOfferState {
    bool Purchased = false;
    Ticks PurchasedTime = 0;
    // The flag decides whether `TimerStartTime` counts. The time alone cannot tell, as its default
    // 0 is a moment, too.
    bool TimerStarted = false;
    Ticks TimerStartTime = 0;
    bool OfferShown = false, OfferSuggested = false;
    BOOST_DESCRIBE_CLASS(StartedOfferState, (),
                         (Purchased, PurchasedTime, TimerStarted, TimerStartTime, OfferShown, OfferSuggested), (), ())
};
struct FreeOfferState {
    bool TimerStarted = false;
    Ticks TimerStartTime = 0, TargetTime = 0;
    bool OfferSelected = false, OfferShown = false;
    BOOST_DESCRIBE_CLASS(FreeOfferState, (), (TimerStarted, TimerStartTime, TargetTime, OfferSelected, OfferShown), (),
                         ())
};
struct CardsPackOfferState {
    ZKDictionary<std::string, int> Purchased;
    BOOST_DESCRIBE_CLASS(CardsPackOfferState, (), (Purchased), (), ())
};
struct DailyOfferCardPersistentState {
    struct InternalState {
        CardType Type = battle::kAnyCard;
        int RollCount = 0;
        BOOST_DESCRIBE_CLASS(InternalState, (), (Type, RollCount), (), ())
    };
    std::list<InternalState> LockedCards;
    BOOST_DESCRIBE_CLASS(DailyOfferCardPersistentState, (), (LockedCards), (), ())
};
struct OffersState : ISingletonState {
    // Old files may have the single offer here or at the root in `MetaState`; today's offers are
    // in `UniqueOfferStates`. From here on the bare name means this member, so the list below has
    // to say `meta::`.
    std::optional<meta::UniqueOfferState> UniqueOfferState;   // only in old files
    meta::StartedOfferState StartedOfferState;
    meta::FreeOfferState FreeOfferState;
    meta::CardsPackOfferState CardsPackOfferState;
    meta::DailyOfferCardPersistentState DailyOfferCardPersistentState;
    std::list<meta::UniqueOfferState> UniqueOfferStates;
    BOOST_DESCRIBE_CLASS(OffersState, (),
                         (UniqueOfferState, StartedOfferState, FreeOfferState, CardsPackOfferState,
                          DailyOfferCardPersistentState, UniqueOfferStates),
                         (), ())
};
struct DailyRewardState : ISingletonState {
    int CurrentDayNumber = 0;
    bool CurrentDayRewardGet = false;
    DateTime CurrentDayRewardGetTime;
    BOOST_DESCRIBE_CLASS(DailyRewardState, (), (CurrentDayNumber, CurrentDayRewardGet, CurrentDayRewardGetTime), (), ())
};
struct PersonalOfferState : ISingletonState {
    bool CanStartCount = false;
    int WinCount = 0;
    std::string CurrentActiveOfferId;
    DateTime StartTime;
    // The order is part of what is saved, so a container that sorts its keys could not take this
    // one's place.
    ZKDictionary<std::string, int> Counters;   // in the order in which they began
    std::vector<std::pair<std::string, DateTime>> OffersToWait;
    bool Suggested = false;
    BOOST_DESCRIBE_CLASS(PersonalOfferState, (),
                         (CanStartCount, WinCount, CurrentActiveOfferId, StartTime, Counters, OffersToWait, Suggested),
                         (), ())
};
struct DailySpecialOfferState : ISingletonState {
    DateTime StartTime;
    bool Suggested = false, Purchased = false;
    int CurrentOfferIndex = 0;
    BOOST_DESCRIBE_CLASS(DailySpecialOfferState, (), (StartTime, Suggested, Purchased, CurrentOfferIndex), (), ())
};
struct MiniSpecialOfferState : ISingletonState {
    bool Suggested = false;
    DateTime StartTime;
    bool Purchased = false;
    DateTime PurchasedTime;
    bool TimerStarted = false;
    Ticks TimerStartTime = 0;
    BOOST_DESCRIBE_CLASS(MiniSpecialOfferState, (),
                         (Suggested, StartTime, Purchased, PurchasedTime, TimerStarted, TimerStartTime), (), ())
};
struct InAppState : ISingletonState {
    // An id found here has been delivered. One that is missing proves little if it is old, since
    // only the latest are kept.
    std::vector<std::string> DeliveredPurchases;   // the store's ids of the latest ones
    BOOST_DESCRIBE_CLASS(InAppState, (), (DeliveredPurchases), (), ())
};

// The members bear the names of their types and are at the same time the keys in the file, so
// renaming a type is free while renaming a member loses its data in existing saves. The records
// are held by value: a reference to one points into this very object and does not follow a copy. A
// new record needs its member here and its place in the list below.
struct MetaState : ISingletonState {
    meta::DecksState DecksState;
    meta::TutorialState TutorialState;
    meta::RewardState RewardState;
    meta::ExperienceState ExperienceState;
    meta::SettingsState SettingsState;
    meta::ScreensState ScreensState;
    meta::CurrencyState CurrencyState;
    meta::UniverseState UniverseState;
    meta::EnergyState EnergyState;
    meta::HeroesState HeroesState;
    meta::OffersState OffersState;
    std::optional<meta::UniqueOfferState> UniqueOfferState;   // only in old files
    meta::NotificationState NotificationState;
    meta::AdvertisementState AdvertisementState;
    meta::ComicsState ComicsState;
    meta::DialogState DialogState;
    meta::UpdateState UpdateState;
    meta::UserState UserState;
    meta::EndlessBattleState EndlessBattleState;
    meta::EndlessRewardState EndlessRewardState;
    meta::ResurrectionState ResurrectionState;
    engine::SoundStates SoundStates;
    meta::SessionTimeState SessionTimeState;
    meta::DailyRewardState DailyRewardState;
    meta::PersonalOfferState PersonalOfferState;
    meta::DailySpecialOfferState DailySpecialOfferState;
    meta::AnalyticsTempState AnalyticsTempState;
    meta::MiniSpecialOfferState MiniSpecialOfferState;
    meta::InAppState InAppState;
    BOOST_DESCRIBE_CLASS(MetaState, (),
                         (DecksState, TutorialState, RewardState, ExperienceState, SettingsState, ScreensState,
                          CurrencyState, UniverseState, EnergyState, HeroesState, OffersState, UniqueOfferState,
                          NotificationState, AdvertisementState, ComicsState, DialogState, UpdateState, UserState,
                          EndlessBattleState, EndlessRewardState, ResurrectionState, SoundStates, SessionTimeState,
                          DailyRewardState, PersonalOfferState, DailySpecialOfferState, AnalyticsTempState,
                          MiniSpecialOfferState, InAppState),
                         (), ())
};

/// The document outside the game, as developers hand it to each other.
struct StateData {
    int SaveVersion = -1;
    std::optional<MetaState> State;
    BOOST_DESCRIBE_CLASS(StateData, (), (SaveVersion, State), (), ())
};

}   // namespace meta

// Their form in the file is older than they are: card rewards and lists of them say what they are; sums are written.
namespace base {

// A full specialisation has to be declared before its first use, or the general template would be
// taken. Code that reads or writes these types as JSON therefore needs this header.
template <>
struct JsonForm<meta::CardReward> {
    // `Read` fills an object that exists already and `Write` makes a new node. What one writes the
    // other has to accept, so change them as a pair.
    static void Read(JsonReader& reader, const nlohmann::ordered_json& node, meta::CardReward& reward);
    static nlohmann::ordered_json Write(const meta::CardReward& reward);
};
template <>
struct JsonForm<std::vector<meta::CardReward>> {
    static void Read(JsonReader& reader, const nlohmann::ordered_json& node, std::vector<meta::CardReward>& rewards);
    static nlohmann::ordered_json Write(const std::vector<meta::CardReward>& rewards);
};
template <>
struct JsonForm<battle::DungeonRewards> {
    static void Read(JsonReader& reader, const nlohmann::ordered_json& node, battle::DungeonRewards& rewards);
    static nlohmann::ordered_json Write(const battle::DungeonRewards& rewards);
};

}   // namespace base
