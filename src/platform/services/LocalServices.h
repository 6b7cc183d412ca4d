#pragma once
// The outside services for a machine that has none of them: everything works, for this player alone.
#include "base/Random.h"
#include "platform/assets/ContentPaths.h"
#include "platform/preferences/Preferences.h"
#include "platform/services/Ads.h"
#include "platform/services/Analytics.h"
#include "platform/services/Cloud.h"
#include "platform/services/Notifications.h"
#include "platform/services/Store.h"

namespace platform {

/// What the local services do when they are asked: all that the real ones may do. Tests change it.
struct LocalAnswers final : public virtual Object {
    static constexpr bool kIsRegistered = true;
    static constexpr float kLateSeconds = 300;   // nobody waits any more

    enum class Answer {
        Success,
        Refusal,
        Silence,
        Late,
        NextSession   // done, but told only when the program has begun anew
    };
    Answer Store = Answer::Success, Ads = Answer::Success, Cloud = Answer::Success;
};

/// Events become lines of the log.
class LocalAnalytics final : public IAnalytics {
public:
    explicit LocalAnalytics(Preferences& preferences) : _preferences(preferences) {}
    void LogEvent(std::string_view name, AnalyticsParameters parameters) override;
    Task<std::string> GetInstanceIdAsync() override;

private:
    Preferences& _preferences;
};

class LocalSalesAnalytics final : public ISalesAnalytics {
public:
    void LogEvent(std::string_view name, AnalyticsParameters parameters) override;
    void LogPurchaseReport(const std::string& productId, const Price& price) override;
};

class LocalSocialNetwork final : public ISocialNetwork {
public:
    bool IsInitialized() const override { return _initialized; }
    Task<> InitializeAsync() override;
    void ActivateApp() override;
    void LogEvent(std::string_view name, std::optional<double> value, AnalyticsParameters parameters) override;
    void LogPurchase(const Price& price, AnalyticsParameters parameters) override;

private:
    bool _initialized = false;
};

class LocalCloudPlatform final : public ICloudPlatform {
public:
    explicit LocalCloudPlatform(const LocalAnswers& answers) : _answers(answers) {}
    Task<std::string> CheckDependenciesAsync() override;

private:
    const LocalAnswers& _answers;
};

/// Knows the values that it was made with.
class LocalRemoteConfiguration final : public IRemoteConfiguration {
public:
    explicit LocalRemoteConfiguration(std::map<std::string, std::string> values) : _values(std::move(values)) {}
    Task<> FetchAsync(TimeSpan) override { return Task<>::Done(); }
    Task<> ActivateAsync() override { return Task<>::Done(); }
    std::string GetText(const std::string& key) const override;

private:
    std::map<std::string, std::string> _values;
};

/// Keeps the documents among the preferences.
class LocalDocumentStore final : public IDocumentStore {
public:
    LocalDocumentStore(Preferences& preferences, Frames& frames, const LocalAnswers& answers)
        : _documents(preferences), _frames(frames), _answers(answers) {}
    std::string NewDocumentId(const std::string& collection) override;
    Task<> WriteAsync(std::string collection, CloudDocument document) override;
    Task<std::vector<CloudDocument>> ReadAllAsync(std::string collection) override;

private:
    Task<> AnswerAsync() const;

    Preferences& _documents;
    Frames& _frames;
    const LocalAnswers& _answers;
    Random _random;
};

/// There is nothing to watch: after a moment of waiting, the player has his reward.
class LocalAds final : public IAds {
public:
    LocalAds(Frames& frames, const LocalAnswers& answers) : _frames(frames), _answers(answers) {}
    std::string DeviceId() const override { return "local"; }
    void SetTestDevices(std::vector<std::string>) override {}
    void Initialize(std::function<void()> done) override { _frames.Post(std::move(done)); }
    Ref<IRewardedAd> CreateRewarded(const std::string& adUnitId) override;

private:
    Frames& _frames;
    const LocalAnswers& _answers;
};

/// Remembers when a reminder is due. Nothing appears outside the game.
class LocalNotifications final : public INotificationService {
public:
    LocalNotifications(FrameLoop& frames, Preferences& preferences, Clock& clock);
    void RegisterChannel(const NotificationChannel&) override {}
    void SendNotification(const Notification& notification) override;
    void CancelNotification(int id) override;
    void CancelAllDisplayedNotifications() override;
    NotificationStatus StatusOf(int id) const override;
    std::optional<int> GetLastNotificationId() const override { return {}; }

private:
    void Update();

    struct Reminder {
        DateTime FireTime;
        TimeSpan Repeat;
        bool WasShown = false;
    };

    Preferences& _preferences;
    Clock& _clock;
    std::map<int, Reminder> _reminders;
    Subscription _everyFrame;
};

/// A shop without a till: it asks the prices of content/config/StorePrices.json, but every purchase completes at once
/// and costs nothing.
class LocalStore final : public IStore {
public:
    LocalStore(Frames& frames, Preferences& preferences, const LocalAnswers& answers, const ContentPaths& paths);
    bool Knows(std::string_view productId) const;

    void Open(std::vector<std::string> productIds) override;
    const std::vector<StoreProduct>& Products() const override { return _products; }
    void Buy(const std::string& productId) override;
    void ConfirmDelivery(const std::string& purchaseId) override;

private:
    Task<> OpenLater(std::vector<std::string> productIds);
    Task<> CompleteLater(std::string productId);

    Frames& _frames;
    Preferences& _preferences;
    const LocalAnswers& _answers;
    std::vector<StoreProduct> _prices, _products;
};

}   // namespace platform
