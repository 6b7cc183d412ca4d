/*
 * Takes real-money purchases from the request to the store's confirmed delivery. A buy waits in
 * `_purchases` until a store event settles it by product id, and then hands its caller a source to
 * set once the player has the goods. Purchases that nobody waits for are offered to the boosters,
 * packs and heroes instead. Both ways end in MarkDelivered, which notes the id, writes the save
 * and only then tells the store. The handler at the end holds the interface gate between the
 * started and finished events.
 */
#include "meta/shop/InAppService.h"

#include <algorithm>

#include "base/Json.h"
#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "base/tasks/Frames.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/save/SaveProvider.h"
#include "meta/heroes/HeroService.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/CurrencyPackService.h"
#include "meta/shop/State.h"
#include "platform/preferences/Preferences.h"
#include "platform/services/Store.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

/// A store that does not answer must not keep the screens shut. What it completes later is given all the same.
constexpr float kPatienceSeconds = 180;
/// Only the latest purchases can be open. The save does not grow with the others.
constexpr std::size_t kRememberedPurchases = 100;

}   // namespace

InAppService::InAppService(engine::IJsonSettingLoader& tables, platform::IStore& store, Frames& frames,
                           engine::SaveProvider<InAppState>& save, engine::PendingSaves& pendingSaves,
                           platform::Preferences& preferences, platform::IAnalytics& analytics,
                           platform::ISalesAnalytics& sales, platform::ISocialNetwork& social,
                           Lazy<BoosterService> boosters, Lazy<CurrencyPackService> packs, Lazy<HeroService> heroes)
    : _defs(tables.GetData<InAppDef>()),
      _store(store),
      _frames(frames),
      _save(save),
      _pendingSaves(pendingSaves),
      _preferences(preferences),
      _analytics(analytics),
      _sales(sales),
      _social(social),
      _boosters(boosters),
      _packs(packs),
      _heroes(heroes) {
    // The subscriptions come before the store is opened, so that nothing it reports on opening is
    // missed.
    _ready = _store.Ready.Subscribe([this] { UpdatePrices(); });
    _completed = _store.PurchaseCompleted.Subscribe(
        [this](const platform::StorePurchase& purchase) { ProcessPurchase(purchase); });
    _failed = _store.PurchaseFailed.Subscribe(
        [this](const std::string& product, const std::string& reason) { ProcessFailure(product, reason); });
    Forget(OpenStore(), "opening the store");
}

Task<> InAppService::OpenStore() {
    co_await _frames.NextAsync();   // those who give what is bought are still being built
    // Only ids from the table are asked for; the prices come later, with `Ready`.
    std::vector<std::string> ids;
    for (const auto& def : _defs) ids.push_back(def.Id);
    _store.Open(std::move(ids));
}

// Rebuilds the price list from what the store knows; a product without a row in the table is left
// out. The three services are told last, when the list is complete. Pointers into the old list are
// invalid after this.
void InAppService::UpdatePrices() {
    _products.clear();
    for (const auto& product : _store.Products()) {
        if (const InAppDef* def = GetInAppDef(product.Id)) _products.push_back({*def, product.PriceText, product.Cost});
    }
    _boosters->UpdateInAppPriceInfo();
    _packs->UpdateInAppPriceInfo();
    _heroes->UpdateInAppPriceInfo();
}

// The pointer leads into `_defs`, which is not changed after construction, so it holds as long as
// the service does.
const InAppDef* InAppService::GetInAppDef(std::string_view id) const {
    const auto def = std::ranges::find(_defs, id, &InAppDef::Id);
    return def == _defs.end() ? nullptr : &*def;
}

// Raises the two events as a pair around the store's part. An ordinary error is logged and ends as
// a default Payment, so callers see only cancellation as an exception.
Task<Payment> InAppService::BuyInApp(std::string inAppId) {
    _purchaseStarted.Raise();
    Payment payment;
    std::exception_ptr cancelled;
    try {
        payment = co_await BuyFromStore(inAppId);
    } catch (const OperationCancelled&) {
        // Kept until the finished event is raised: rethrown here, it would skip that event and
        // leave the input blocked.
        cancelled = std::current_exception();
    } catch (const std::exception& error) {
        EngineLog::Error("The purchase of " + inAppId + " failed: " + error.what());
    }
    _purchaseFinished.Raise();
    if (cancelled) std::rethrow_exception(cancelled);
    co_return payment;
}

// Waits for the store's answer or the end of patience. `product` is used only before the first
// wait, since a price update may replace the list meanwhile.
Task<Payment> InAppService::BuyFromStore(std::string productId) {
    const InAppEntity* product = FindProduct(productId);
    if (!product) throw std::invalid_argument("the store does not sell it, or has not told its price yet");
    LogCheckout(*product);

    // Entered before Buy is called, so that even an immediate answer finds it. A list keeps the
    // iterator valid while other purchases come and go.
    const auto purchase = _purchases.insert(_purchases.end(), {productId, {}});
    // Takes the entry out on each way out: answer, timeout or cancellation. A purchase that
    // completes after that finds nobody waiting and goes through TryGrant.
    struct End {
        ~End() { All.erase(Own); }
        std::list<Purchase>& All;
        std::list<Purchase>::iterator Own;
    } end{_purchases, purchase};
    _store.Buy(productId);
    auto first =
        co_await FirstOf(purchase->Bought.GetTask(), _frames.DelayAsync(kPatienceSeconds, {}, TimeKind::Unscaled));
    // Index 0 is the store's answer, the other one the delay. After 180 seconds without an answer
    // this throws, which BuyInApp turns into a default Payment.
    if (!first.Is<0>()) throw std::runtime_error("the store does not answer");
    // An empty id is what ProcessFailure sets.
    if (first.Get<0>().empty()) co_return Payment{};

    // The copies in the Payment and in KeepDelivered share one result. Until the caller sets it to
    // true, the purchase is not noted as delivered and the store is not told.
    const CompletionSource<bool> delivered;
    Forget(KeepDelivered({first.Get<0>(), productId}, delivered), "the delivery of a purchase");
    co_return Payment{.Paid = true, .Delivered = delivered};
}

// Takes its arguments by value, because it goes on after BuyFromStore has returned.
Task<> InAppService::KeepDelivered(platform::StorePurchase purchase, CompletionSource<bool> delivered) {
    if (co_await delivered) MarkDelivered(purchase);
}

/// In the same frame in which the player got it. It counts as income only now: until then the store repeats it.
void InAppService::MarkDelivered(const platform::StorePurchase& purchase) {
    auto& delivered = _save.State.DeliveredPurchases;
    // New ids go to the end, so the first is the oldest. With 100 noted, one goes and one comes,
    // and the count stays at 100.
    if (delivered.size() == kRememberedPurchases) delivered.erase(delivered.begin());
    delivered.push_back(purchase.Id);
    _save.Save();
    ConfirmSaved(purchase.Id);
    // Reached even if the write failed, as ConfirmSaved does not throw for that. When the store
    // repeats the purchase, its id is already noted, so it is not logged as income twice.
    LogPurchase(purchase.ProductId);
}

// The order matters: if either write throws, the store is not told and brings the purchase again.
// ProcessPurchase then knows the id and comes straight here, without giving anything twice.
void InAppService::ConfirmSaved(const std::string& purchaseId) {
    try {
        _pendingSaves.WriteNow();
        _preferences.Flush();
        _store.ConfirmDelivery(purchaseId);
    } catch (const std::exception& error) {
        EngineLog::Error("The purchase " + purchaseId + " stays open, since it could not be saved: " + error.what());
    }
}

// Passes over buys that have their answer but have not left the list yet. With two buys of one
// product open, the first answer goes to the older and the second to the newer.
InAppService::Purchase* InAppService::FindWaiting(const std::string& productId) {
    const auto found = std::ranges::find_if(
        _purchases, [&](const auto& purchase) { return purchase.ProductId == productId && !purchase.Bought.IsDone(); });
    return found == _purchases.end() ? nullptr : &*found;
}

void InAppService::ProcessPurchase(const platform::StorePurchase& purchase) {
    const auto& [id, productId] = purchase;
    if (std::ranges::count(_save.State.DeliveredPurchases, id) > 0) return ConfirmSaved(id);   // it has not heard
    // Works on a copy of the source, because the answer may let the buyer run on and erase its
    // entry, with the original in it.
    if (Purchase* waiting = FindWaiting(productId)) CompletionSource(waiting->Bought).TrySetResult(id);
    else if (TryGrant(productId)) MarkDelivered(purchase);
}

void InAppService::ProcessFailure(const std::string& productId, const std::string& reason) {
    EngineLog::Error("The purchase of " + productId + " failed: " + reason);
    if (Purchase* waiting = FindWaiting(productId)) CompletionSource(waiting->Bought).TrySetResult(std::string());
}

// Asks one after the other and stops at the first that gives the product. False, also after an
// exception, means that nothing is noted or confirmed, so the purchase stays open at the store.
bool InAppService::TryGrant(const std::string& productId) {
    try {
        if (_boosters->RestoreInApp(productId) || _packs->RestoreInApp(productId) || _heroes->RestoreInApp(productId))
            return true;
        EngineLog::Warning("Nobody can give " + productId + " now, which was bought; the store keeps it");
    } catch (const std::exception& error) {
        EngineLog::Error("The purchase " + productId + " could not be given: " + error.what());
    }
    return false;
}

// Runs before the store is asked, so it also counts purchases that are given up or fail later.
void InAppService::LogCheckout(const InAppEntity& product) {
    _sales.LogEvent("initCheckout");
    _analytics.LogEvent("real_init_buy_" + product.Id, {{"Price", product.LocalizedPrice}});
    if (_social.IsInitialized()) {
        _social.LogEvent(
            "InitiatedCheckout", product.Price.Amount,
            {{"ContentId", product.Id}, {"ContentType", EnumText(product.Type)}, {"Currency", product.Price.Currency}});
    }
}

void InAppService::LogPurchase(const std::string& productId) {
    const InAppEntity* product = FindProduct(productId);   // none: it is older than the prices
    _sales.LogEvent("Purchase", {{"ProductId", productId}});
    // The report needs a price, so it is left out when the product is unknown; the two plain
    // events are sent all the same.
    if (product) _sales.LogPurchaseReport(productId, product->Price);
    _analytics.LogEvent(
        "real_complete_buy_" + productId,
        product ? platform::AnalyticsParameters{{"Price", product->LocalizedPrice}} : platform::AnalyticsParameters());
    if (product && _social.IsInitialized())
        _social.LogPurchase(product->Price, {{"ContentId", productId}, {"ContentType", EnumText(product->Type)}});
}

BlockInputOnPurchaseHandler::BlockInputOnPurchaseHandler(engine::IUiInteractableGate& gate, IInAppService& inApp) {
    _started = inApp.OnPurchaseStarted().Subscribe([this, &gate] {
        // One token is enough: a start while it is held takes no other, and a finish without one
        // does nothing. The gate is held by reference and must outlive the subscription.
        if (!_use) _use.emplace(gate.Use());
    });
    _finished = inApp.OnPurchaseFinished().Subscribe([this] {
        if (_use) _use->Dispose();
        _use.reset();
    });
}

}   // namespace meta
