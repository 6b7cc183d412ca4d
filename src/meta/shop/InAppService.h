#pragma once
#include <list>

#include "engine/ui/InteractableGates.h"
#include "meta/shop/InApp.h"

namespace engine {
class IJsonSettingLoader;
class PendingSaves;
template <class T>
class SaveProvider;
}   // namespace engine
namespace platform {
class ISalesAnalytics;
class ISocialNetwork;
class IStore;
class Preferences;
struct StorePurchase;
}   // namespace platform

namespace meta {

class BoosterService;
class CurrencyPackService;
class HeroService;
struct InAppState;

/// Sells the products of the table `InAppDef`. A purchase may also complete when nobody waits for it, in a later run of
/// the program: then whoever knows the product gives it to the player. The store hears that a purchase was delivered
/// only when what it brought is on the disk; until then it comes again with each start. Its id is saved in the same
/// write as what it brought, so it is given once wherever the program may be killed.
class InAppService final : public virtual IInAppService {
public:
    static constexpr bool kIsRegistered = true;

    InAppService(engine::IJsonSettingLoader& tables, platform::IStore& store, Frames& frames,
                 engine::SaveProvider<InAppState>& save, engine::PendingSaves& pendingSaves,
                 platform::Preferences& preferences, platform::IAnalytics& analytics, platform::ISalesAnalytics& sales,
                 platform::ISocialNetwork& social, Lazy<BoosterService> boosters, Lazy<CurrencyPackService> packs,
                 Lazy<HeroService> heroes);

    const std::vector<InAppEntity>& InAppPriceInfos() const override { return _products; }
    Task<Payment> BuyInApp(std::string inAppId) override;
    Event<>& OnPurchaseStarted() override { return _purchaseStarted; }
    Event<>& OnPurchaseFinished() override { return _purchaseFinished; }

private:
    struct Purchase {
        std::string ProductId;
        CompletionSource<std::string> Bought;   // its id; empty: not bought
    };

    Task<> OpenStore();
    void UpdatePrices();
    const InAppDef* GetInAppDef(std::string_view id) const;   // or none
    Task<Payment> BuyFromStore(std::string productId);
    Task<> KeepDelivered(platform::StorePurchase purchase, CompletionSource<bool> delivered);
    void MarkDelivered(const platform::StorePurchase& purchase);
    void ConfirmSaved(const std::string& purchaseId);
    /// The buy that waits for this product, or none.
    Purchase* FindWaiting(const std::string& productId);
    void ProcessPurchase(const platform::StorePurchase& purchase);
    void ProcessFailure(const std::string& productId, const std::string& reason);
    bool TryGrant(const std::string& productId);
    void LogCheckout(const InAppEntity& product);
    void LogPurchase(const std::string& productId);

    std::vector<InAppDef> _defs;
    platform::IStore& _store;
    Frames& _frames;
    engine::SaveProvider<InAppState>& _save;
    engine::PendingSaves& _pendingSaves;
    platform::Preferences& _preferences;
    platform::IAnalytics& _analytics;
    platform::ISalesAnalytics& _sales;
    platform::ISocialNetwork& _social;
    Lazy<BoosterService> _boosters;
    Lazy<CurrencyPackService> _packs;
    Lazy<HeroService> _heroes;

    std::vector<InAppEntity> _products;
    std::list<Purchase> _purchases;   // under way
    Event<> _purchaseStarted, _purchaseFinished;
    Subscription _ready, _completed, _failed;
};

/// While a purchase runs, the screens take no touches.
class BlockInputOnPurchaseHandler final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    BlockInputOnPurchaseHandler(engine::IUiInteractableGate& gate, IInAppService& inApp);

private:
    std::optional<engine::UsingToken> _use;
    Subscription _started, _finished;
};

}   // namespace meta
