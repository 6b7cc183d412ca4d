#pragma once
#include <functional>
#include <string_view>

#include "engine/precedents/IPrecedent.h"
#include "meta/lobby/Screens.h"

namespace meta {
class PricedItem;
}
namespace platform {
class IDevice;
}

namespace screens {

/// A button that has just been paid for rests so long, by the task of its click: who taps twice pays once.
inline constexpr float kRestAfterPaying = 0.6f;
/// Of coins or gems that were bought: no page opens that would be heard.
inline constexpr std::string_view kPurseSound = "event:/UI/coin";

/// False: there is none, and the player has been told so, in words for the place where he is.
base::Task<bool> RequireNetwork(engine::IPrecedentNavigation& navigation, platform::IDevice& device,
                                base::CancellationToken ct,
                                meta::NoInternetScreenType place = meta::NoInternetScreenType::Shop);

/// Whether a price can be paid now. What is missing (a network, gems, coins) is offered or told first. `toCoins` leads
/// to the shop's coins, if that is what the player wants then.
base::Task<bool> PrepareForBuy(engine::IPrecedentNavigation& navigation, platform::IDevice& device,
                               const meta::PricedItem& item, std::function<void()> toCoins, base::CancellationToken ct);

}   // namespace screens
