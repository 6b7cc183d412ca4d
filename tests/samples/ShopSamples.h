#pragma once
#include "meta/player/SaveDocument.h"
#include "meta/shop/DailyReward.h"
#include "meta/shop/Screens.h"
#include "samples/SamplePlayer.h"

namespace samples {

inline std::vector<Sample> ShopSamples() {
    return {{"DailyReward", [](SamplePlayer& player) {
                 auto& calendar = player.Services->Get<meta::MetaSaveStorage>().Data().DailyRewardState;
                 calendar = {.CurrentDayNumber = 4};
                 return meta::DailyRewardScreen.Open(player.Module(), {});
             }},
            {"Promotion", [](SamplePlayer& player) {
                 auto& offers = player.Services->Get<meta::MetaSaveStorage>().Data().OffersState;
                 offers.CardsPackOfferState.Purchased.Set("PackFire", 1);
                 return meta::CardPackPromotionScreen.Open(player.Module(), {});
             }}};
}

}   // namespace samples
