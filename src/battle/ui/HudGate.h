#pragma once
#include "engine/ui/UsingSyncGate.h"
#include "rules/Disposable.h"

namespace battle {

/// A gate of the HUD: `use` runs with the first user, `free` when the last one has gone. Tokens may outlive the HUD, so
/// the actions hold nothing that ends with it.
class HudGate final : public virtual IUsingSyncGate {
public:
    explicit HudGate(std::function<void()> use = {}, std::function<void()> free = {})
        : _gate(New<engine::UsingSyncGate>(std::move(use), std::move(free))) {}

    Ref<IDisposable> Use() override { return New<Token>(_gate->Use()); }
    bool IsUsed() const override { return _gate->IsUsed(); }

private:
    class Token final : public virtual IDisposable {
    public:
        explicit Token(engine::UsingToken use) noexcept : _use(std::move(use)) {}
        void Dispose() override { _use.Dispose(); }

    private:
        engine::UsingToken _use;
    };
    Ref<engine::UsingSyncGate> _gate;
};

}   // namespace battle
