/*
 * Keeps the player's document in the store in step with nickname and rating, and reads the list of
 * the best. Changes mark the document as stale and start a write, unless one is running; that one
 * then goes round again. A failed write leaves the mark up for the periodic retry. Reading the
 * list first lets a pending write finish, so that it can hold the player's latest values.
 */
#include "meta/endless/Leaderboard.h"

#include <algorithm>
#include <set>

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "base/tasks/Sources.h"
#include "meta/player/Player.h"
#include "platform/services/Cloud.h"

namespace meta {
namespace {

constexpr std::size_t kPlaces = 10;
constexpr float kRetrySeconds = 30, kPatienceSeconds = 15;

// Null both for a missing field and for one of another type. The pointer leads into the document
// and is valid only as long as that.
template <class T>
const T* Field(const platform::CloudDocument& document, const std::string& name) {
    const auto field = document.Fields.find(name);
    return field != document.Fields.end() ? std::get_if<T>(&field->second) : nullptr;
}

}   // namespace

LeaderboardService::LeaderboardService(const LeaderboardSettings& settings, IUserService& user,
                                       platform::IDocumentStore& store, Frames& frames)
    : _settings(settings), _user(user), _store(store), _frames(frames) {
    const auto follow = [this](const auto& value) {
        Forget(ForEachChange(
                   value,
                   [this](const auto&) {
                       // The mark comes first, since TryUpdateData does nothing without it.
                       _isStale = true;
                       TryUpdateData();
                   },
                   _life.Token()),
               "the leaderboard");
    };
    follow(user.Nickname());
    follow(user.Rating());
    Forget(CatchUp(), "the leaderboard");
}

/// A player who has never been in the list gets there with his first change, or his first look at it.
Task<> LeaderboardService::CatchUp() {
    for (;;) {
        co_await _frames.DelayAsync(kRetrySeconds, {}, TimeKind::Unscaled);
        if (!_user.CloudDocumentId().empty()) TryUpdateData();
    }
}

void LeaderboardService::TryUpdateData() {
    // While a write runs the mark alone is enough: the loop in UpdateData checks it again.
    if (_isStale && _writing.IsDone()) Forget(_writing = UpdateData(), "the leaderboard");
}

Task<> LeaderboardService::UpdateData() {
    while (_isStale) {
        // The new id is stored with the user, so later writes go to the same document.
        if (_user.CloudDocumentId().empty()) _user.SetCloudDocumentId(_store.NewDocumentId(_settings.CollectionName));
        platform::CloudDocument own{.Id = _user.CloudDocumentId()};
        own.Fields["Nickname"] = _user.Nickname().Value();
        own.Fields["Rating"] = std::int64_t{_user.Rating().Value()};
        // Lowered before the wait, not after it: if the rating goes from 100 to 110 during the
        // write, the mark rises again and the loop writes 110.
        _isStale = false;
        try {
            co_await _store.WriteAsync(_settings.CollectionName, std::move(own));
        } catch (const platform::ServiceError& error) {
            _isStale = true;
            // Only the first failure in a row is logged; a success rearms the warning.
            if (!std::exchange(_isBehind, true))
                EngineLog::Warning(std::string("The leaderboard could not be written: ") + error.what());
            co_return;   // until the next change, the next look at the list, or the next half minute
        }
        _isBehind = false;
    }
}

Task<std::vector<LeaderboardData>> LeaderboardService::GetLeaderboardAsync(CancellationToken ct) {
    auto answer = co_await FirstOf(ReadBest(), _frames.DelayAsync(kPatienceSeconds, ct, TimeKind::Unscaled));
    // Silence becomes the same kind of error as a failed network, so callers handle just one.
    if (!answer.Is<0>()) throw platform::ServiceError("no answer");
    co_return std::move(answer.Get<0>());
}

Task<std::vector<LeaderboardData>> LeaderboardService::ReadBest() {
    TryUpdateData();
    // A write that failed with a service error ends normally, so the list is still read, with the
    // player's older values.
    co_await _writing;
    const auto documents = co_await _store.ReadAllAsync(_settings.CollectionName);
    std::set<std::string> banned;
    for (const auto& document : co_await _store.ReadAllAsync(_settings.BanListCollectionName)) {
        if (const auto* id = Field<std::string>(document, "BannedId")) banned.insert(*id);
    }

    std::vector<LeaderboardData> players;
    for (const auto& document : documents) {
        const auto* nickname = Field<std::string>(document, "Nickname");
        const auto* rating = Field<std::int64_t>(document, "Rating");
        // Incomplete and banned documents drop out before the cut to ten, so the next player moves
        // up.
        if (!nickname || !rating || banned.contains(document.Id)) continue;
        players.push_back({.Nickname = *nickname,
                           .Rating = static_cast<int>(std::clamp<std::int64_t>(*rating, 0, INT32_MAX)),
                           .IsCurrentPlayerInTop = document.Id == _user.CloudDocumentId()});
    }
    // Equal ratings keep the order of the store and still get places of their own: 300, 200, 200
    // become 1, 2, 3.
    std::ranges::stable_sort(players, std::greater(), &LeaderboardData::Rating);
    if (players.size() > kPlaces) players.resize(kPlaces);
    for (std::size_t i = 0; i < players.size(); ++i) players[i].Place = static_cast<int>(i) + 1;
    co_return players;
}

}   // namespace meta
