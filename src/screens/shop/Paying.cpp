#include "screens/shop/Paying.h"

#include "meta/player/PricedItem.h"
#include "meta/player/Screens.h"
#include "platform/device/IDevice.h"

namespace screens {
using namespace base;

Task<bool> RequireNetwork(engine::IPrecedentNavigation& navigation, platform::IDevice& device, CancellationToken ct,
                          meta::NoInternetScreenType place) {
    if (device.IsNetworkReachable()) co_return true;
    co_await meta::NoInternetScreen.AskAsync(navigation, ct, place);
    co_return false;
}

Task<bool> PrepareForBuy(engine::IPrecedentNavigation& navigation, platform::IDevice& device,
                         const meta::PricedItem& item, std::function<void()> toCoins, CancellationToken ct) {
    const auto& cost = item.Cost();
    if (cost.CostType == meta::CostType::InApp)
        co_return co_await RequireNetwork(navigation, device, ct, meta::NoInternetScreenType::Standard);
    if (!item.CanPay()) {
        if (cost.CostType == meta::CostType::Hard) {
            co_await meta::HardOfferScreen.AskAsync(navigation, ct, cost.CostValue);
        } else if (co_await meta::LackOfCurrencyScreen.AskAsync(navigation, ct)) {
            toCoins();
        }
    }
    co_return item.CanPay();
}

}   // namespace screens
