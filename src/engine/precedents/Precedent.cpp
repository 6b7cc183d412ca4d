/*
 * Ties a precedent to its context, so that the end of the context also runs Dispose.
 */
#include "engine/precedents/Precedent.h"

namespace engine {

void Precedent::Initialize(PrecedentContext& context) {
    BeforeInitialize();
    _context = Ref(&context);
    _ct = context.Cts().Token();
    _onContextDispose = context.EventDispose.Subscribe([this] {
        // Holds the precedent until Dispose returns, even if others let go meanwhile.
        const Ref<Precedent> keep(this);
        _onContextDispose.Remove();
        Dispose();
    });
    AfterInitialize();
}

void Precedent::Dispose() { _context->TrySetCanceled(); }

Task<> Precedent::DisposeAsync() {
    Dispose();
    return Task<>::Done();
}

}   // namespace engine
