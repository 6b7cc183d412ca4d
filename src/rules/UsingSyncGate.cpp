/*
 * Hands out tokens that each count as one user of the gate until disposed.
 */
#include "rules/UsingSyncGate.h"

#include <utility>

namespace battle {

namespace {

class GateToken final : public virtual IDisposable {
public:
    explicit GateToken(std::shared_ptr<int> users) noexcept : _users(std::move(users)) { ++*_users; }
    void Dispose() override {
        // Emptying the pointer first makes a second call leave the count alone.
        if (_users) --*std::exchange(_users, nullptr);
    }

private:
    std::shared_ptr<int> _users;
};

}   // namespace

Ref<IDisposable> UsingSyncGate::Use() { return New<GateToken>(_users); }

}   // namespace battle
