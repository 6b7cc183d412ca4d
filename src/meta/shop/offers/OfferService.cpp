/*
 * Hands the purchase to the booster service, telling it only whether the price shown was free.
 */
#include "meta/shop/offers/OfferService.h"

#include "meta/shop/BoosterService.h"

namespace meta {

Task<OfferPurchase> OfferService::TryPurchaseOffer(OfferModel shown) {
    return _boosters.TryPurchase(_booster, shown.Cost.CostType == CostType::Free);
}

}   // namespace meta
