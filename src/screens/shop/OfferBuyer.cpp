/*
 * Carries a purchase from the touched price to the reward screen. Buy shows the contents first,
 * BuyAtOnce goes straight to the price, and both end in Purchase, which talks to the offer
 * service. A step that fails or is declined returns false and skips the rest.
 */
#include "screens/shop/OfferBuyer.h"

#include "meta/cards/Screens.h"
#include "meta/shop/Screens.h"
#include "screens/shop/Paying.h"
#include "screens/shop/WareInfoScreen.h"

namespace screens {

Task<bool> OfferBuyer::Buy(engine::IPrecedentNavigation& navigation, meta::OfferModel shown, CancellationToken ct) {
    // Here only in-app prices need the network; BuyAtOnce asks for it with any price but a free
    // one.
    if (shown.Cost.CostType == meta::CostType::InApp && !co_await RequireNetwork(navigation, _device, ct))
        co_return false;
    auto info = _texts.Info(shown);
    info.CanPay = _payment->CanPay(shown.Cost);
    if (!co_await meta::WareInfoScreen.AskAsync(navigation, ct, std::move(info))) co_return false;
    // Read before the purchase so that the first pack shows as a step from 0 to 1. The promotion
    // buys through this method too, but by then the count starts at 1, so it does not open itself
    // again.
    const int packs = _offers.PacksPurchasedCount();
    if (!co_await Purchase(navigation, std::move(shown), ct)) co_return false;
    if (packs == 0 && _offers.PacksPurchasedCount() == 1)
        co_await meta::CardPackPromotionScreen.AskAsync(navigation, ct);
    co_return true;
}

Task<bool> OfferBuyer::BuyAtOnce(engine::IPrecedentNavigation& navigation, meta::OfferModel shown,
                                 std::function<void()> toCoins, CancellationToken ct) {
    if (shown.Cost.CostType != meta::CostType::Free && !co_await RequireNetwork(navigation, _device, ct))
        co_return false;
    const meta::PricedItem priced(shown.Cost, _payment);
    if (!co_await PrepareForBuy(navigation, _device, priced, std::move(toCoins), ct)) co_return false;
    co_return co_await Purchase(navigation, std::move(shown), ct);
}

Task<bool> OfferBuyer::Purchase(engine::IPrecedentNavigation& navigation, meta::OfferModel shown,
                                CancellationToken ct) {
    _offers.OnOfferSelect(shown.Id());
    auto purchase = co_await _offers.TryPurchaseOffer(std::move(shown));
    if (!purchase.Success) co_return false;
    co_await meta::RewardScreen.AskAsync(navigation, ct, std::move(purchase.Rewards), meta::RewardGrant::Already,
                                         meta::CardObtaining::Shop);
    co_return true;
}

}   // namespace screens
