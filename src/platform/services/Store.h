#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "platform/services/Analytics.h"

namespace platform {

struct StoreProduct {
    std::string Id;
    std::string PriceText;   // as the player's country writes it
    Price Cost;
    BOOST_DESCRIBE_CLASS(StoreProduct, (), (Id, PriceText, Cost), (), ())
};

/// A product that was paid. Who buys it again makes another purchase, with an id of its own.
struct StorePurchase {
    std::string Id, ProductId;
};

/// Things that cost real money. A purchase completes, perhaps much later and in another run of the game, and is
/// reported again at each start until the game confirms that the player has got what he paid for.
class IStore : public virtual Object {
public:
    /// Begins to sell these products; `Ready` follows.
    virtual void Open(std::vector<std::string> productIds) = 0;
    /// Empty until the shop has answered.
    virtual const std::vector<StoreProduct>& Products() const = 0;
    /// One of the two events below follows.
    virtual void Buy(const std::string& productId) = 0;
    virtual void ConfirmDelivery(const std::string& purchaseId) = 0;

    Event<> Ready;
    Event<const StorePurchase&> PurchaseCompleted;
    Event<const std::string&, const std::string&> PurchaseFailed;   // product, reason
};

}   // namespace platform
