/*
 * Answers come from public fields, and what is asked for is noted in lists, maps and counters that
 * a test reads afterwards. The returned tasks are already finished, except that CloudPlatform
 * waits for the test to complete Answer and DocumentStore can be held up by Silence. Clearing
 * IsReachable makes the remote configuration and the document store fail with a ServiceError. Ads
 * and purchases do not move on by themselves: the test sets HasLoaded, calls Initialized or calls
 * Complete to play the part of the outside world.
 */
#pragma once
// Outside services and a device that do what a test says: it sets their fields, raises their events and reads what was
// asked of them.
#include "platform/device/IDevice.h"
#include "platform/services/Ads.h"
#include "platform/services/Analytics.h"
#include "platform/services/Cloud.h"
#include "platform/services/Notifications.h"
#include "platform/services/Store.h"

namespace scripted {
using namespace platform;

// Equality covers the name and the parameters, so a test can compare a whole list of events with
// the one it expects.
struct LoggedEvent {
    std::string Name;
    AnalyticsParameters Parameters;
    bool operator==(const LoggedEvent&) const = default;
};

struct Analytics final : IAnalytics {
    std::vector<LoggedEvent> Events;
    std::string InstanceId = "player";

    // The name is only a view of the caller's text, so it is copied into a string that outlives
    // the call.
    void LogEvent(std::string_view name, AnalyticsParameters parameters) override {
        Events.push_back({std::string(name), std::move(parameters)});
    }
    Task<std::string> GetInstanceIdAsync() override { return Task<std::string>::FromResult(InstanceId); }
};

struct SalesAnalytics final : ISalesAnalytics {
    std::vector<LoggedEvent> Events;
    std::vector<std::string> Purchases;

    void LogEvent(std::string_view name, AnalyticsParameters parameters) override {
        Events.push_back({std::string(name), std::move(parameters)});
    }
    // The price is not kept; a test can check here which products were reported and how often, but
    // not for how much.
    void LogPurchaseReport(const std::string& productId, const Price&) override { Purchases.push_back(productId); }
};

struct SocialNetwork final : ISocialNetwork {
    bool Initialized = false, CanInitialize = true;
    int Activations = 0;
    std::vector<LoggedEvent> Events;

    bool IsInitialized() const override { return Initialized; }
    Task<> InitializeAsync() override {
        // With CanInitialize off the task still ends normally. That it did not work shows in
        // IsInitialized() alone.
        Initialized = CanInitialize;
        return Task<>::Done();
    }
    void ActivateApp() override { ++Activations; }
    void LogEvent(std::string_view name, std::optional<double> value, AnalyticsParameters parameters) override {
        // The value becomes an ordinary parameter in front of the others: 3.0 with no parameters
        // is logged as {"value", 3.0}. Without a value the parameters stay as they came.
        if (value) parameters.insert(parameters.begin(), {"value", *value});
        Events.push_back({std::string(name), std::move(parameters)});
    }
    // Ends up in Events like any other event, named "purchase" and with the amount as its "value".
    // Nothing else of the price is recorded.
    void LogPurchase(const Price& price, AnalyticsParameters parameters) override {
        LogEvent("purchase", price.Amount, std::move(parameters));
    }
};

struct CloudPlatform final : ICloudPlatform {
    CompletionSource<std::string> Answer;   // empty: all is there
    Task<std::string> CheckDependenciesAsync() override { return Answer.GetTask(); }
};

struct RemoteConfiguration final : IRemoteConfiguration {
    std::map<std::string, std::string> Values;
    bool IsReachable = true;

    Task<> FetchAsync(TimeSpan) override {
        // The failure lies in the returned task and is not thrown by the call itself, so it meets
        // the caller where he awaits the task.
        if (!IsReachable) return Task<>::FromError(std::make_exception_ptr(ServiceError("no network")));
        return Task<>::Done();
    }
    Task<> ActivateAsync() override { return Task<>::Done(); }
    // Values count at once, without a fetch or an activation. A key that is not there gives the
    // same empty text as one set to nothing.
    std::string GetText(const std::string& key) const override { return Values.contains(key) ? Values.at(key) : ""; }
};

/// Keeps documents in memory.
struct DocumentStore final : IDocumentStore {
    std::map<std::string, std::vector<CloudDocument>> Collections;
    bool IsReachable = true;
    std::optional<CompletionSource<>> Silence;   // while there is one, nothing is answered before it ends
    int Writes = 0;

    // The id is the same for all, so a second new document written to a collection replaces the
    // first.
    std::string NewDocumentId(const std::string&) override { return "me"; }
    // The arguments are taken by value because the coroutine may be held up in Answer() until long
    // after the caller's own are gone.
    Task<> WriteAsync(std::string collection, CloudDocument document) override {
        // Comes before any change: a write that fails or still waits has touched neither Writes
        // nor the documents.
        co_await Answer();
        ++Writes;
        auto& all = Collections[collection];
        // Keeps one document per id in a collection. One that is written again moves to the end of
        // the list.
        std::erase_if(all, [&](const auto& other) { return other.Id == document.Id; });
        all.push_back(std::move(document));
    }
    Task<std::vector<CloudDocument>> ReadAllAsync(std::string collection) override {
        co_await Answer();
        // A collection that nobody has written to reads as empty, not as an error.
        co_return Collections[collection];
    }
    // The silence is waited for before IsReachable is looked at, so a test can decide during the
    // wait whether the answer will be a failure.
    Task<> Answer() const {
        if (Silence) co_await Silence->GetTask();
        if (!IsReachable) throw ServiceError("no network");
    }
};

struct RewardedAd final : IRewardedAd {
    std::string UnitId;
    bool HasLoaded = false;
    int Loads = 0, Shows = 0;
    bool IsDestroyed = false;

    // Counts the request but loads nothing: IsLoaded() stays false until the test sets HasLoaded.
    void Load() override { ++Loads; }
    bool IsLoaded() const override { return HasLoaded; }
    void Show() override { ++Shows; }
    void Destroy() override { IsDestroyed = true; }
};

struct Ads final : IAds {
    std::function<void()> Initialized;   // the test calls it
    std::vector<std::string> TestDevices;
    // Shares ownership of the ads with the code that asked for them, so a test can still look at
    // IsDestroyed when that code has let go.
    std::vector<Ref<RewardedAd>> Made;

    std::string DeviceId() const override { return "phone"; }
    void SetTestDevices(std::vector<std::string> ids) override { TestDevices = std::move(ids); }
    void Initialize(std::function<void()> done) override { Initialized = std::move(done); }
    Ref<IRewardedAd> CreateRewarded(const std::string& adUnitId) override {
        Made.push_back(New<RewardedAd>());
        Made.back()->UnitId = adUnitId;
        return Made.back();
    }
};

struct Notifications final : INotificationService {
    std::map<int, Notification> Sent;
    std::map<int, NotificationStatus> Status;
    std::optional<int> Opener;

    void RegisterChannel(const NotificationChannel&) override {}
    void SendNotification(const Notification& notification) override {
        // A notification with an id that was sent before replaces the earlier one, and its status
        // goes back to Scheduled.
        Sent[notification.Id] = notification;
        Status[notification.Id] = NotificationStatus::Scheduled;
    }
    void CancelNotification(int id) override {
        Sent.erase(id);
        Status.erase(id);
    }
    void CancelAllDisplayedNotifications() override {
        // Sent is left alone: StatusOf() then says Unknown, while a test can still read what had
        // been sent.
        std::erase_if(Status, [](const auto& entry) { return entry.second == NotificationStatus::Delivered; });
    }
    NotificationStatus StatusOf(int id) const override {
        return Status.contains(id) ? Status.at(id) : NotificationStatus::Unknown;
    }
    std::optional<int> GetLastNotificationId() const override { return Opener; }
};

struct Store final : IStore {
    std::vector<StoreProduct> OnSale;
    std::vector<std::string> Bought, Delivered;   // products, purchases

    /// It was paid, in this run or an earlier one. The product names the purchase, unless there are several.
    void Complete(const std::string& product, const std::string& purchase = {}) {
        // The purchase comes first, then the product: Complete("gems") raises {"gems", "gems"},
        // Complete("gems", "second") raises {"second", "gems"}.
        PurchaseCompleted.Raise({purchase.empty() ? product : purchase, product});
    }

    void Open(std::vector<std::string>) override {}
    const std::vector<StoreProduct>& Products() const override { return OnSale; }
    // Notes the wish and no more. Nothing counts as paid until the test calls Complete().
    void Buy(const std::string& productId) override { Bought.push_back(productId); }
    void ConfirmDelivery(const std::string& purchaseId) override {
        Delivered.push_back(purchaseId);
        // Called after the purchase has been noted, so the hook already finds it in Delivered. It
        // may be left unset.
        if (OnDelivery) OnDelivery();
    }
    std::function<void()> OnDelivery;   // the store hears of it
};

struct Device final : IDevice {
    glm::ivec2 Screen{1080, 2340};
    std::filesystem::path Folder;
    bool HasNetwork = true, HasQuit = false;
    std::vector<std::string> Opened;
    std::string Copied, Language = "en", Version = "1.0";

    glm::ivec2 ScreenSize() const override { return Screen; }
    float DotsPerInch() const override { return 400; }
    // The whole screen, without a notch or rounded corners to keep clear of.
    Area SafeArea() const override { return {{0, 0}, Screen}; }
    std::string SystemLanguage() const override { return Language; }
    std::string Model() const override { return "test phone"; }
    std::string AppId() const override { return "game"; }
    std::string AppVersion() const override { return Version; }
    std::filesystem::path DataFolder() const override { return Folder; }
    bool IsNetworkReachable() const override { return HasNetwork; }
    void OpenAddress(const std::string& address) override { Opened.push_back(address); }
    std::string Clipboard() const override { return Copied; }
    void SetClipboard(const std::string& text) override { Copied = text; }
    // The program runs on; from here IsQuitting() answers true.
    void Quit() override { HasQuit = true; }
    bool IsQuitting() const override { return HasQuit; }
};

}   // namespace scripted
