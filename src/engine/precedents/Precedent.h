#pragma once
#include "engine/precedents/PrecedentContext.h"

namespace engine {

/// The base of every flow and screen. What the constructor needs comes from the container of whoever starts it; then a
/// public `Entry` or `EntryAsync` runs with the arguments of the start. See Lifecycle.h for how it is chosen.
class Precedent : public virtual IPrecedent {
public:
    Task<Value> EntryTask() final { return _context->EntryTask(); }
    Task<Value> ResultTask() final { return _context->ResultTask(); }
    CancellationToken Ct() const final { return _ct; }

    /// Also called when the precedent ends by its result. Called directly, it runs a second time inside itself, so a
    /// subclass must not mind.
    void Dispose() override;
    Task<> DisposeAsync() override;

    /// Called by the module once the object is built and before anybody else sees it.
    void Initialize(PrecedentContext& context);

protected:
    virtual void BeforeInitialize() {}
    virtual void AfterInitialize() {}

    CancellationSource& Cts() noexcept { return _context->Cts(); }
    IPrecedentNavigation& Navigation() noexcept { return *_context; }
    IPrecedentCompletionSource& CompletionSource() noexcept { return *_context; }
    NamedDataStorage& DataStorage() noexcept { return _context->TypedDataStorage(); }
    base::Container& Container() noexcept { return _context->Container(); }
    PrecedentContext& Context() const noexcept { return *_context; }

private:
    Ref<PrecedentContext> _context;
    CancellationToken _ct;
    Subscription _onContextDispose;
};

}   // namespace engine
