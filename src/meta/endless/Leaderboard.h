#pragma once
#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "base/Tasks.h"
#include "base/tasks/Frames.h"
#include "meta/Fwd.h"

namespace platform {
class IDocumentStore;
}

namespace meta {

class IUserService;

struct LeaderboardData {
    std::string Nickname;
    int Rating = 0;
    int Place = 0;   // from 1
    bool IsCurrentPlayerInTop = false;
};

class ILeaderboardService : public virtual Object {
public:
    /// The ten best, the first one first. Raises a `platform::ServiceError` without a network, or when no answer comes.
    virtual Task<std::vector<LeaderboardData>> GetLeaderboardAsync(CancellationToken ct) = 0;
};

/// content/config/LeaderboardSettings.json: the names of two collections of documents.
struct LeaderboardSettings final : public virtual Object {
    std::string CollectionName = "prod-leaderboard", BanListCollectionName = "ban-list";
    BOOST_DESCRIBE_CLASS(LeaderboardSettings, (), (CollectionName, BanListCollectionName), (), ())
};

/// Each player has one document that all others can read. Nickname and rating live in the save; the document follows
/// them, and catches up after a time without a network.
class LeaderboardService final : public virtual ILeaderboardService {
public:
    LeaderboardService(const LeaderboardSettings& settings, IUserService& user, platform::IDocumentStore& store,
                       Frames& frames);
    ~LeaderboardService() override { _life.Cancel(); }
    Task<std::vector<LeaderboardData>> GetLeaderboardAsync(CancellationToken ct) override;

private:
    void TryUpdateData();
    Task<> UpdateData();   // one write at a time, so that the last one has the last values
    Task<> CatchUp();
    Task<std::vector<LeaderboardData>> ReadBest();

    const LeaderboardSettings& _settings;
    IUserService& _user;
    platform::IDocumentStore& _store;
    Frames& _frames;
    bool _isStale = true;     // at first nobody knows whether the last run's write has arrived
    bool _isBehind = false;   // the last write has failed
    Task<> _writing = Task<>::Done();
    CancellationSource _life;
};

}   // namespace meta
