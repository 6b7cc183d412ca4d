/*
 * Supplies inputs that never act: starting one waits for its cancellation.
 */
#include "battle/still/StillInputs.h"

namespace battle {

namespace {

class NoMove final : public virtual IMoveInput {
public:
    // Nobody else holds this completion source, so nothing can complete it and the token is the
    // one way out.
    Task<> StartAsync(CancellationToken ct) override { co_await CompletionSource<>().WaitAsync(ct); }
};

class NoCard final : public virtual ICardInput {
public:
    // The slot and the ability are ignored.
    Task<> StartAsync(Ref<IHandSlot>, IAbilityController&, CancellationToken ct) override {
        co_await CompletionSource<>().WaitAsync(ct);
    }
};

}   // namespace

Ref<IMoveInput> StillInputs::ClickMove() { return New<NoMove>(); }
Ref<IMoveInput> StillInputs::DragMove() { return New<NoMove>(); }
Ref<ICardInput> StillInputs::ClickCard() { return New<NoCard>(); }
Ref<ICardInput> StillInputs::DragCard() { return New<NoCard>(); }

}   // namespace battle
