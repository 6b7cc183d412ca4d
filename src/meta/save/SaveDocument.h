/*
 * Defines MetaState, which holds one record for each part of the game's progress, and StateData,
 * which pairs an optional MetaState with the number of its save version. Both describe their
 * members to Boost.Describe, so generic code can walk them by name. The JsonForm specializations
 * at the end give three reward types hand-written conversions, whose bodies are in
 * SaveDocument.cpp.
 */
#pragma once
// What the game remembers of its player, as one document. `MetaSaveStorage` fills a new one from the tables.
#include <nlohmann/json_fwd.hpp>

#include "engine/audio/SoundService.h"
#include "meta/cards/State.h"
#include "meta/endless/State.h"
#include "meta/heroes/State.h"
#include "meta/lobby/State.h"
#include "meta/player/State.h"
#include "meta/run/State.h"
#include "meta/shop/State.h"
#include "meta/worlds/State.h"

namespace meta {

struct MetaState : ISingletonState {
    // Types are written with their namespace because the members bear the names of their types: a
    // plain `DecksState DecksState;` would change what the name means inside the class, which C++
    // forbids.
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
    // A new member has to be named here too. Boost.Describe knows just the listed ones, so code
    // that walks the description would pass over one left out without any error.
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

// ordered_json keeps members in the order of insertion, so "$type" stays first in what Write()
// returns.
template <>
struct JsonForm<meta::CardReward> {
    static void Read(JsonReader& reader, const nlohmann::ordered_json& node, meta::CardReward& reward);
    static nlohmann::ordered_json Write(const meta::CardReward& reward);
};
// Must be declared before the first use for this type: code that converts such a list without
// seeing this specialization would get the general template, and the program would be ill-formed.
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
