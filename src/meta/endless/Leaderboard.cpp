#include "meta/endless/Leaderboard.h"

#include <algorithm>
#include <set>

#include "base/log/EngineLog.h"
#include "base/tasks/Sources.h"
#include "meta/player/Player.h"
#include "platform/services/Cloud.h"

namespace meta {
namespace {

const std::string kPlayers = "prod-leaderboard", kBanned = "ban-list";
constexpr std::size_t kPlaces = 10;

template <class T>
const T* Field(const platform::CloudDocument& document, const std::string& name) {
    const auto field = document.Fields.find(name);
    return field != document.Fields.end() ? std::get_if<T>(&field->second) : nullptr;
}

}   // namespace

LeaderboardService::LeaderboardService(IUserService& user, platform::IDocumentStore& store)
    : _user(user), _store(store) {
    const auto follow = [this](const auto& value) {
        Forget(ForEachChange(
                   value, [this](const auto&) { OnChange(); }, _life.Token()),
               "the leaderboard");
    };
    follow(user.Nickname());
    follow(user.Rating());
}

void LeaderboardService::OnChange() {
    _isStale = true;
    if (_writing.IsDone()) Forget(_writing = UpdateData(), "the leaderboard");
}

Task<> LeaderboardService::UpdateData() {
    while (_isStale) {
        if (_user.CloudDocumentId().empty()) _user.SetCloudDocumentId(_store.NewDocumentId(kPlayers));
        platform::CloudDocument own{.Id = _user.CloudDocumentId()};
        own.Fields["Nickname"] = _user.Nickname().Value();
        own.Fields["Rating"] = std::int64_t{_user.Rating().Value()};
        _isStale = false;
        try {
            co_await _store.WriteAsync(kPlayers, std::move(own));
        } catch (const platform::ServiceError& error) {
            _isStale = true;
            EngineLog::Warning(std::string("The leaderboard could not be written: ") + error.what());
            co_return;   // the next change or look at the list tries again
        }
    }
}

Task<std::vector<LeaderboardData>> LeaderboardService::GetLeaderboardAsync(CancellationToken ct) {
    if (_writing.IsDone()) _writing = UpdateData();
    co_await _writing;
    const auto documents = co_await _store.ReadAllAsync(kPlayers);
    ct.ThrowIfCancelled();
    std::set<std::string> banned;
    for (const auto& document : co_await _store.ReadAllAsync(kBanned)) {
        if (const auto* id = Field<std::string>(document, "BannedId")) banned.insert(*id);
    }
    ct.ThrowIfCancelled();

    std::vector<LeaderboardData> players;
    for (const auto& document : documents) {
        const auto* nickname = Field<std::string>(document, "Nickname");
        const auto* rating = Field<std::int64_t>(document, "Rating");
        if (!nickname || !rating || banned.contains(document.Id)) continue;
        players.push_back({.Nickname = *nickname,
                           .Rating = static_cast<int>(std::clamp<std::int64_t>(*rating, 0, INT32_MAX)),
                           .IsCurrentPlayerInTop = document.Id == _user.CloudDocumentId()});
    }
    std::ranges::stable_sort(players, std::greater(), &LeaderboardData::Rating);
    if (players.size() > kPlaces) players.resize(kPlaces);
    for (std::size_t i = 0; i < players.size(); ++i) players[i].Place = static_cast<int>(i) + 1;
    co_return players;
}

}   // namespace meta
