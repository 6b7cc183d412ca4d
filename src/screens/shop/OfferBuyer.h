#pragma once
#include "base/Container.h"
#include "engine/precedents/IPrecedent.h"
#include "meta/shop/Offers.h"
#include "platform/device/IDevice.h"
#include "screens/shop/WareView.h"

namespace screens {
using namespace base;

/// The way from a touched price to the reward: the same for whatever the shop sells.
class OfferBuyer final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    OfferBuyer(meta::IOfferMetaService& offers, Lazy<meta::IPaymentService> payment, platform::IDevice& device,
               WareTexts& texts)
        : _offers(offers), _payment(payment), _device(device), _texts(texts) {}

    // True: bought. The player gets what is in `shown`, at that price.

    /// Of a list: the player reads first what is in it.
    Task<bool> Buy(engine::IPrecedentNavigation& navigation, meta::OfferModel shown, CancellationToken ct);
    /// An offer has told everything already, so its price is all that he touches. `toCoins`: see `PrepareForBuy`.
    Task<bool> BuyAtOnce(engine::IPrecedentNavigation& navigation, meta::OfferModel shown,
                         std::function<void()> toCoins, CancellationToken ct);

private:
    Task<bool> Purchase(engine::IPrecedentNavigation& navigation, meta::OfferModel shown, CancellationToken ct);

    meta::IOfferMetaService& _offers;
    Lazy<meta::IPaymentService> _payment;
    platform::IDevice& _device;
    WareTexts& _texts;
};

}   // namespace screens
