/*
 * Prepares the shop's samples by writing offer states into the saved data and then opening the
 * screen. The dates are chosen against the clock of SamplePlayer, which stands at 10 o'clock on 1
 * May 2026. ShopWith applies one such state and opens the shop as a lobby tab, while WareOf looks
 * up an offer and shows it alone. State has to be written before the screen opens.
 */
#pragma once
#include "meta/shop/DailyReward.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"
#include "meta/shop/Screens.h"
#include "samples/SamplePlayer.h"
#include "screens/shop/WareInfoScreen.h"
#include "screens/shop/WareView.h"

namespace samples {

/// The first offer has run out long ago, and its successor is there.
inline void OfferCasket(SamplePlayer& player) {
    // Begun on 1 April, thirty days before the player's clock. The assignment replaces the whole
    // started offer, so fields not named here return to their defaults.
    player.Services->Get<meta::MetaSaveStorage>().Data().OffersState.StartedOfferState = {
        .TimerStarted = true, .TimerStartTime = DateTime::From(2026, 4, 1, 10).Ticks, .OfferSuggested = true};
}
/// The player likes fire, and has taken today's gift.
inline void OfferPack(SamplePlayer& player) {
    OfferCasket(player);
    auto& state = player.Services->Get<meta::MetaSaveStorage>().Data();
    // Begun twenty-five days before the player's clock.
    state.MiniSpecialOfferState = {.Suggested = true, .StartTime = DateTime::From(2026, 4, 6, 10)};
    // The target lies twenty hours ahead of the player's clock, so the gift is still being waited
    // for.
    state.OffersState.FreeOfferState = {.TimerStarted = true, .TargetTime = DateTime::From(2026, 5, 2, 6).Ticks};
    state.PersonalOfferState = {
        .CanStartCount = true, .CurrentActiveOfferId = "PersonalFire", .StartTime = player.Time.Now()};
}
inline std::function<Ref<engine::IScreen>(SamplePlayer& player)> ShopWith(void (*offer)(SamplePlayer&)) {
    return [offer](SamplePlayer& player) {
        // The state is changed when the sample is opened, for the player it is opened with, and
        // before the tab is built.
        offer(player);
        return Tab("", meta::ShopScreen, meta::MetaScreenType::Shop).Open(player);
    };
}

/// A ware, before it is bought.
inline std::function<Ref<engine::IScreen>(SamplePlayer& player)> WareOf(std::string id) {
    // The id moves into the closure, and the offer is looked up among the services of the player
    // who opens the sample.
    return [id = std::move(id)](SamplePlayer& player) {
        const auto offer = player.Services->Get<meta::IOfferMetaService>().GetOfferModel(id);
        return meta::WareInfoScreen.Open(player.Module(), {}, player.Services->Get<screens::WareTexts>().Info(offer));
    };
}

inline std::vector<Sample> ShopSamples() {
    return {{"Shop casket", ShopWith(OfferCasket)},
            {"Shop pack", ShopWith(OfferPack)},
            {"DailyReward",
             [](SamplePlayer& player) {
                 auto& calendar = player.Services->Get<meta::MetaSaveStorage>().Data().DailyRewardState;
                 // Replaces the whole calendar, so nothing but the day number differs from the
                 // defaults.
                 calendar = {.CurrentDayNumber = 4};
                 return meta::DailyRewardScreen.Open(player.Module(), {});
             }},
            {"Ware coffer", WareOf("Booster1")},
            {"Ware pack", WareOf("PackFire")},
            {"Ware card", WareOf("DailyCard1")},
            {"Ware coins",
             [](SamplePlayer& player) {
                 // Shows the first soft currency pack, so the list must not be empty.
                 const auto& packs = player.Services->Get<meta::ICurrencyPackService>().Soft();
                 auto info = player.Services->Get<screens::WareTexts>().Info(*packs.front());
                 // Set on the description before it is handed over, as this sample shows the panel
                 // as well.
                 info.ShowTopPanel = true;
                 return meta::WareInfoScreen.Open(player.Module(), {}, std::move(info));
             }},
            {"Promotion", [](SamplePlayer& player) {
                 auto& offers = player.Services->Get<meta::MetaSaveStorage>().Data().OffersState;
                 // The pack counts as bought once before the promotion opens.
                 offers.CardsPackOfferState.Purchased.Set("PackFire", 1);
                 return meta::CardPackPromotionScreen.Open(player.Module(), {});
             }}};
}

}   // namespace samples
