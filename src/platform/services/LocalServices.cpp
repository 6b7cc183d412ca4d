/*
 * Answers for analytics, cloud, advertisements, reminders and the shop inside the game itself,
 * without any network. Analytics calls end as log lines, while documents, reminder times,
 * unconfirmed purchases and the installation's id are kept in the preferences, told apart by how
 * their keys begin. LocalAnswers decides whether cloud, advertisement and shop calls succeed,
 * fail, come late or stay silent. Results come back through tasks or events, often after a wait on
 * the frames, so callers must be ready for an answer long after the call.
 */
#include "platform/services/LocalServices.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "base/Json.h"
#include "base/Text.h"
#include "base/log/EngineLog.h"
#include "platform/assets/Records.h"

namespace platform {
namespace {

// The visit formats whichever type the parameter holds, so a sale reads like "sales: purchase
// report ProductId=gems Price=1.5 Currency=EUR".
void Log(std::string_view channel, std::string_view name, const AnalyticsParameters& parameters) {
    std::string line = fmt::format("{}: {}", channel, name);
    for (const auto& parameter : parameters)
        std::visit([&](const auto& value) { line += fmt::format(" {}={}", parameter.Name, value); }, parameter.Value);
    EngineLog::Info(line);
}

// Twenty characters out of 36. The index has to stay within 0 to 35, since 36 would pick the
// literal's closing NUL. Uniqueness is not checked here; NewDocumentId does that for itself.
std::string RandomName(Random& random) {
    std::string name;
    for (int i = 0; i < 20; ++i) name += "0123456789abcdefghijklmnopqrstuvwxyz"[random.Below(36)];
    return name;
}

}   // namespace

// ---- analytics ----

void LocalAnalytics::LogEvent(std::string_view name, AnalyticsParameters parameters) {
    Log("analytics", name, parameters);
}

// The id is made at the first call and read back from the preferences afterwards, so it stays the
// same between runs. The task is already complete when it is returned.
Task<std::string> LocalAnalytics::GetInstanceIdAsync() {
    constexpr std::string_view key = "AnalyticsInstanceId";
    if (!_preferences.Has(key)) {
        Random random;
        _preferences.SetText(key, RandomName(random));
        _preferences.FlushLater();   // the player may pass it on
    }
    return Task<std::string>::FromResult(_preferences.GetText(key));
}

void LocalSalesAnalytics::LogEvent(std::string_view name, AnalyticsParameters parameters) {
    Log("sales", name, parameters);
}
void LocalSalesAnalytics::LogPurchaseReport(const std::string& productId, const Price& price) {
    Log("sales", "purchase report", {{"ProductId", productId}, {"Price", price.Amount}, {"Currency", price.Currency}});
}

Task<> LocalSocialNetwork::InitializeAsync() {
    _initialized = true;
    return Task<>::Done();
}
void LocalSocialNetwork::ActivateApp() { Log("social", "app activated", {}); }
void LocalSocialNetwork::LogEvent(std::string_view name, std::optional<double> value, AnalyticsParameters parameters) {
    // Parameters are logged in their order, so the value is put before those of the caller.
    if (value) parameters.insert(parameters.begin(), {"value", *value});
    Log("social", name, parameters);
}
void LocalSocialNetwork::LogPurchase(const Price& price, AnalyticsParameters parameters) {
    parameters.insert(parameters.begin(), {{"Price", price.Amount}, {"Currency", price.Currency}});
    Log("social", "purchase", parameters);
}

// ---- cloud ----

Task<std::string> LocalCloudPlatform::CheckDependenciesAsync() {
    // Nobody completes this source, so the await never ends. Late and NextSession are not told
    // apart from Success here: both give the empty text at once.
    if (_answers.Cloud == LocalAnswers::Answer::Silence) co_await CompletionSource<>().GetTask();
    co_return _answers.Cloud == LocalAnswers::Answer::Refusal ? "no network" : "";
}

std::string LocalRemoteConfiguration::GetText(const std::string& key) const {
    const auto found = _values.find(key);
    return found == _values.end() ? "" : found->second;
}

// A document's key is its collection, a TAB and its id; its value the fields as JSON.
std::string LocalDocumentStore::NewDocumentId(const std::string& collection) {
    // An id is not reserved by being returned; it counts as taken only when WriteAsync has stored
    // a document under it.
    for (;;) {
        std::string id = RandomName(_random);
        if (!_documents.Has(collection + "\t" + id)) return id;
    }
}

/// Ends when the answer may be given, or never.
Task<> LocalDocumentStore::AnswerAsync() const {
    using enum LocalAnswers::Answer;
    // The exception ends up in the task of whoever awaits this. Success matches none of the three
    // lines and returns at once.
    if (_answers.Cloud == Refusal) throw ServiceError("no network");
    if (_answers.Cloud == Late) co_await _frames.DelayAsync(LocalAnswers::kLateSeconds, {}, TimeKind::Unscaled);
    // The answer is read anew after a late wait, so a change made in the meantime takes effect
    // here.
    if (_answers.Cloud == Silence || _answers.Cloud == NextSession) co_await CompletionSource<>().GetTask();
}

Task<> LocalDocumentStore::WriteAsync(std::string collection, CloudDocument document) {
    // Normally the answer comes first, so a refused or silent write stores nothing. With
    // NextSession the order is turned round: the document is stored, then the caller waits for
    // ever, and only a later read shows that the write was done.
    const bool isUntold = _answers.Cloud == LocalAnswers::Answer::NextSession;
    if (!isUntold) co_await AnswerAsync();
    nlohmann::json fields = nlohmann::json::object();
    for (const auto& [name, value] : document.Fields) std::visit([&](const auto& v) { fields[name] = v; }, value);
    // Without the replace handler, dump would throw on text that is not valid UTF-8; so the bad
    // bytes become replacement characters.
    _documents.SetText(collection + "\t" + document.Id,
                       fields.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
    _documents.FlushLater();
    if (isUntold) co_await AnswerAsync();
}

Task<std::vector<CloudDocument>> LocalDocumentStore::ReadAllAsync(std::string collection) {
    co_await AnswerAsync();
    std::vector<CloudDocument> documents;
    // The TAB belongs to the prefix, so reading "Score" does not also find the documents of
    // "Scores". What follows it in the key is the id.
    const std::string beginning = collection + "\t";
    for (const std::string& key : _documents.KeysWith(beginning)) {
        CloudDocument document{key.substr(beginning.size()), {}};
        // With exceptions switched off, text that is not JSON gives a discarded value, and the
        // document is listed with its id but no fields.
        const auto fields = nlohmann::json::parse(_documents.GetText(key), nullptr, false);
        for (const auto& [name, value] : fields.items()) {
            // Also true for the unsigned numbers that the parser makes of non-negative ones.
            // Fractions, booleans and nested values have no place in CloudDocument::Value and are
            // dropped.
            if (value.is_number_integer()) document.Fields[name] = value.get<std::int64_t>();
            else if (value.is_string()) document.Fields[name] = value.get<std::string>();
        }
        documents.push_back(std::move(document));
    }
    co_return documents;
}

// ---- advertisements ----

namespace {

// Load and Show each start a coroutine that reports by events. Both wait with the token of
// `_gone`, through which Destroy stops them.
class LocalRewardedAd final : public IRewardedAd {
public:
    LocalRewardedAd(Frames& frames, const LocalAnswers& answers) : _frames(frames), _answers(answers) {}
    void Load() override { Forget(LoadAsync(_gone.Token()), "loading an advertisement"); }
    bool IsLoaded() const override { return _loaded; }
    void Show() override {
        // The exchange uses up the load: a second Show without another Load fails.
        if (!std::exchange(_loaded, false)) return FailedToShow.Raise("the advertisement is not loaded");
        Forget(ShowAsync(_gone.Token()), "showing an advertisement");
    }
    void Destroy() override {
        _loaded = false;
        _gone.Cancel();
    }

private:
    Task<> LoadAsync(CancellationToken ct) {
        // Loading does not look at the answers, so an advertisement that is to be refused still
        // loads and fails only in Show.
        co_await _frames.DelayAsync(0.5f, ct, TimeKind::Unscaled);
        _loaded = true;
        Loaded.Raise();
    }
    Task<> ShowAsync(CancellationToken ct) {
        using enum LocalAnswers::Answer;
        if (_answers.Ads == Refusal) co_return FailedToShow.Raise("the advertisement cannot be shown");
        // Neither Closed nor FailedToShow follows, so the caller hears nothing at all.
        if (_answers.Ads == Silence || _answers.Ads == NextSession) co_return;
        if (_answers.Ads == Late) co_await _frames.DelayAsync(LocalAnswers::kLateSeconds, ct, TimeKind::Unscaled);
        Opening.Raise();
        Impression.Raise();
        co_await _frames.DelayAsync(1.5f, ct, TimeKind::Unscaled);
        RewardEarned.Raise({"reward", 1});
        // A handler of the reward may have called Destroy, after which Closed must not be raised.
        ct.ThrowIfCancelled();
        Closed.Raise();
    }

    Frames& _frames;
    const LocalAnswers& _answers;
    CancellationSource _gone;
    bool _loaded = false;
};

}   // namespace

Ref<IRewardedAd> LocalAds::CreateRewarded(const std::string&) { return New<LocalRewardedAd>(_frames, _answers); }

// ---- notifications ----

static constexpr std::string_view kReminder = "Notification ";

LocalNotifications::LocalNotifications(FrameLoop& frames, Preferences& preferences, Clock& clock)
    : _preferences(preferences), _clock(clock), _everyFrame(frames.Tick.Subscribe([this] { Update(); })) {
    // What was due while the game did not run counts as shown. Repetitions are planned anew by the game at each start.
    for (const std::string& key : _preferences.KeysWith(kReminder)) {
        // The id is the rest of the key: "Notification 7" gives 7. Entries whose id or time cannot
        // be read are passed over.
        const auto id = ParseNumber<int>(std::string_view(key).substr(kReminder.size()));
        const auto time = ParseIso(_preferences.GetText(key));
        // Only the time is stored, so the repetition is empty here. An overdue reminder is marked
        // as shown, which keeps Update from raising it.
        if (id && time) _reminders[*id] = {*time, {}, *time <= _clock.Now()};
    }
}

void LocalNotifications::SendNotification(const Notification& notification) {
    // An empty repetition means once only. Clearing the mark lets an id that was already shown
    // become due again.
    _reminders[notification.Id] = {notification.FireTime, notification.RepeatInterval.value_or(TimeSpan{}), false};
    _preferences.SetText(fmt::format("{}{}", kReminder, notification.Id), FormatIso(notification.FireTime));
}

void LocalNotifications::CancelNotification(int id) {
    _reminders.erase(id);
    _preferences.Delete(fmt::format("{}{}", kReminder, id));
}

void LocalNotifications::CancelAllDisplayedNotifications() {
    std::vector<int> shown;
    for (const auto& [id, reminder] : _reminders)
        if (reminder.WasShown) shown.push_back(id);
    // Cancelling erases from the map, which would invalidate the iterator of the loop above; hence
    // the list of ids.
    for (const int id : shown) CancelNotification(id);
}

NotificationStatus LocalNotifications::StatusOf(int id) const {
    const auto found = _reminders.find(id);
    if (found == _reminders.end()) return NotificationStatus::Unknown;
    return found->second.WasShown ? NotificationStatus::Delivered : NotificationStatus::Scheduled;
}

void LocalNotifications::Update() {
    const DateTime now = _clock.Now();
    std::vector<int> due;
    for (auto& [id, reminder] : _reminders) {
        // Skips what is still to come and what was shown and does not repeat.
        if (reminder.FireTime > now || (reminder.WasShown && reminder.Repeat == TimeSpan{})) continue;
        reminder.WasShown = true;
        // Moves to the first time after now, however many were missed: due at 10:00, hourly, seen
        // at 12:30, it goes on to 13:00 and is reported once.
        while (reminder.Repeat > TimeSpan{} && reminder.FireTime <= now)
            reminder.FireTime = reminder.FireTime + reminder.Repeat;
        due.push_back(id);
    }
    // Raised only after the walk through the map, because handlers may change it.
    for (const int id : due) EventNotificationReceived.Raise(id);   // which may plan and cancel others
}

// ---- real money ----

static constexpr std::string_view kBought = "Bought ";

LocalStore::LocalStore(Frames& frames, Preferences& preferences, const LocalAnswers& answers, const ContentPaths& paths)
    : _frames(frames),
      _preferences(preferences),
      _answers(answers),
      _prices(ReadRecords<std::vector<StoreProduct>>(paths.Content / "config/StorePrices.json")) {}

// Looks at the price list, not at what is on sale, so it works before Open. An id listed twice
// counts as unknown.
bool LocalStore::Knows(std::string_view productId) const {
    return std::ranges::count(_prices, productId, &StoreProduct::Id) == 1;
}

void LocalStore::Open(std::vector<std::string> productIds) {
    Forget(OpenLater(std::move(productIds)), "opening the shop");
}

Task<> LocalStore::OpenLater(std::vector<std::string> productIds) {
    // Lets Open return before any event is raised.
    co_await _frames.NextAsync();
    _products.clear();
    // Keeps the order of the price list; requested ids without a price are left out.
    std::ranges::copy_if(_prices, std::back_inserter(_products),
                         [&](const StoreProduct& product) { return std::ranges::count(productIds, product.Id) > 0; });
    Ready.Raise();
    // Purchases that were never confirmed, from this run or an earlier one, are reported again,
    // after Ready so that the products are already filled in. The key carries the purchase's id,
    // the value its product.
    for (const std::string& key : _preferences.KeysWith(kBought))
        PurchaseCompleted.Raise({key.substr(kBought.size()), _preferences.GetText(key)});
}

void LocalStore::Buy(const std::string& productId) { Forget(CompleteLater(productId), "buying"); }

Task<> LocalStore::CompleteLater(std::string productId) {
    using enum LocalAnswers::Answer;
    co_await _frames.NextAsync();
    // Copied once, so that a change during the late wait cannot switch the outcome halfway.
    const LocalAnswers::Answer answer = _answers.Store;
    // Before the shop has opened the list is empty, so every purchase fails here.
    if (std::ranges::find(_products, productId, &StoreProduct::Id) == _products.end())
        co_return PurchaseFailed.Raise(productId, "the shop does not sell it");
    if (answer == Refusal) co_return PurchaseFailed.Raise(productId, "the payment was refused");
    if (answer == Silence) co_return;
    if (answer == Late) co_await _frames.DelayAsync(LocalAnswers::kLateSeconds, {}, TimeKind::Unscaled);
    // Remembered until the game has handed it over, whatever happens in between.
    Random random;
    const StorePurchase purchase{RandomName(random), productId};
    const std::string key = std::string(kBought) + purchase.Id;
    _preferences.SetText(key, productId);
    std::string problem;
    try {
        // The purchase must be on record before anyone hears of it; otherwise a crash could lose
        // what was paid for.
        _preferences.Flush();
    } catch (const std::exception& error) {
        problem = error.what();
    }
    if (!problem.empty()) {
        // A purchase reported as failed must not turn up as completed at the next Open.
        _preferences.Delete(key);
        co_return PurchaseFailed.Raise(productId, problem);
    }
    // With NextSession the record stays behind silently, and OpenLater reports it.
    if (answer != NextSession) PurchaseCompleted.Raise(purchase);
}

// Removing the record ends the repeated reports. It is flushed at once, so that a crash soon after
// does not bring the purchase back and have it handed over twice.
void LocalStore::ConfirmDelivery(const std::string& purchaseId) {
    _preferences.Delete(std::string(kBought) + purchaseId);
    _preferences.Flush();
}

}   // namespace platform
