/*
 * Builds what a new player starts with from the balance tables, the constants, the clock and the
 * random source. Document() puts the whole state together and calls the smaller methods for five
 * of its records. No result is kept: each call reads the clock again, and a second User() may draw
 * another nickname.
 */
#include "meta/save/SaveDefaults.h"

#include <algorithm>
#include <stdexcept>

#include "base/Json.h"
#include "base/Random.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/heroes/HeroTables.h"
#include "meta/player/ExperienceLevelBalanceService.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/localization/Localization.h"
#include "rules/CardType.h"
#include "rules/StatusType.h"

namespace meta {
namespace {

constexpr int kSlotsOfFirstDeck = 10;

}   // namespace

AdvertisementState SaveDefaults::Advertisement() const {
    AdvertisementState state;
    state.RestoreAdvShowTimestamp = _clock.Now().Ticks;
    state.AdvShowCounter = _constants.AdvertisementCount;
    return state;
}

HeroesState SaveDefaults::Heroes() const {
    const auto heroes = _tables.GetData<HeroDef>();
    // The id from the constants must have its row in the table, since the skin is taken from that
    // row; otherwise no state is built at all.
    const auto found = std::ranges::find(heroes, _constants.DefaultHero, &HeroDef::Id);
    if (found == heroes.end())
        throw std::out_of_range("The table HeroDef has no hero \"" + _constants.DefaultHero +
                                "\", with whom a new game begins");
    HeroesState state;
    state.Heroes.push_back({.Id = found->Id, .CurrentSkin = found->DefaultSkin, .Skins = {found->DefaultSkin}});
    state.CurrentHeroId = found->Id;
    return state;
}

SessionTimeState SaveDefaults::SessionTimes() const {
    SessionTimeState state;
    // One reading of the clock goes to all three, so they are equal to the tick.
    state.FirstSessionStart = state.PreviousDaysLastSessionStart = state.LastSessionStart = _clock.Now();
    return state;
}

engine::SoundStates SaveDefaults::Sounds() const {
    engine::SoundStates state;
    state.States = {{engine::SoundType::Music, {}}, {engine::SoundType::Effect, {}}};
    return state;
}

UserState SaveDefaults::User() const {
    UserState state;
    // The number is not padded: a draw of 42 gives "Player_42".
    state.Nickname = "Player_" + std::to_string(_random.Below(10'000));
    return state;
}

MetaState SaveDefaults::Document() const {
    const DateTime now = _clock.Now();
    MetaState player;

    // With parentheses the vector takes a count and a value: ten slots, each holding BasicAttack.
    player.DecksState.Decks.push_back({.Cards = std::vector(kSlotsOfFirstDeck, CardType::BasicAttack),
                                       .Name = _texts.Text(_constants.DefaultDeckName)});
    for (const CardType type : _constants.DefaultCards)
        player.DecksState.CardStates.push_back({.Type = type, .CardAll = 1, .Obtaining = CardObtaining::Default});

    player.ExperienceState = _levels.GetDefaultExperienceState();
    player.CurrencyState.Currencies = {{CurrencyType::Hard, _constants.StartedHard},
                                       {CurrencyType::Soft, _constants.StartedSoft}};
    player.EnergyState.Energy = _constants.StartEnergy;
    player.EnergyState.LastEnergyChange = now.Ticks;
    player.EnergyState.LostEnergyAdRepairCount = _constants.EnergyAdRepairCountForDay;
    // Midnight of yesterday: a game begun on the 10th at 15:00 gets the 9th at 00:00, so the
    // stored time lies at least a full day back.
    player.EnergyState.EnergyRepairZeroingTime = (now.StartOfDay() - TimeSpan::FromDays(1)).Ticks;

    for (const WorldDef& world : _worlds.WorldDefs()) player.UniverseState.GetOrCreate(world.Id);
    player.HeroesState = Heroes();
    // emplace() fills the optional inside OffersState; the optional of the same name in MetaState
    // itself stays empty.
    player.OffersState.UniqueOfferState.emplace().ResetCardRewardTime = now.Ticks;
    player.AdvertisementState = Advertisement();
    player.UpdateState.CurrentVersion = "1.08";
    player.UserState = User();
    player.SoundStates = Sounds();
    player.SessionTimeState = SessionTimes();
    return player;
}

}   // namespace meta
