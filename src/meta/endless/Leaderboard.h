#pragma once
#include <string>
#include <vector>

#include "base/Tasks.h"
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
    /// The ten best, the first one first. Without a network it raises a `platform::ServiceError`.
    virtual Task<std::vector<LeaderboardData>> GetLeaderboardAsync(CancellationToken ct) = 0;
};

/// Each player has one document that all others can read. Nickname and rating live in the save; the document follows
/// them, and catches up after a time without a network.
class LeaderboardService final : public virtual ILeaderboardService {
public:
    LeaderboardService(IUserService& user, platform::IDocumentStore& store);
    ~LeaderboardService() override { _life.Cancel(); }
    Task<std::vector<LeaderboardData>> GetLeaderboardAsync(CancellationToken ct) override;

private:
    void OnChange();
    Task<> UpdateData();   // one write at a time, so that the last one has the last values

    IUserService& _user;
    platform::IDocumentStore& _store;
    bool _isStale = true;   // at first nobody knows whether the last run's write has arrived
    Task<> _writing = Task<>::Done();
    CancellationSource _life;
};

}   // namespace meta
