#pragma once
#include <memory>

#include "rules/Disposable.h"

namespace battle {

/// A gate that only counts its users.
class UsingSyncGate final : public virtual IUsingSyncGate {
public:
    Ref<IDisposable> Use() override;
    bool IsUsed() const override { return *_users > 0; }

private:
    std::shared_ptr<int> _users = std::make_shared<int>(0);   // tokens may outlive the gate
};

}   // namespace battle
