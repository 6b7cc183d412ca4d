#pragma once
#include "base/Object.h"
#include "meta/Fwd.h"

namespace meta {

class EndlessBattleProgressService;
class IConstantBalanceService;
class IUserService;

/// A battle that was closed with the program counts as lost.
class UncompletedEndlessBattleHandler final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    UncompletedEndlessBattleHandler(IUserService& user, EndlessBattleProgressService& progress,
                                    const IConstantBalanceService& constants)
        : _user(user), _progress(progress), _constants(constants) {}

    /// On every arrival in the lobby.
    void Handle();

private:
    IUserService& _user;
    EndlessBattleProgressService& _progress;
    const IConstantBalanceService& _constants;
};

}   // namespace meta
