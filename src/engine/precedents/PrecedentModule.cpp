#include "engine/precedents/PrecedentModule.h"

#include <stdexcept>

#include "base/log/EngineLog.h"
#include "base/tasks/Frames.h"
#include "engine/precedents/PrecedentBuilder.h"

namespace engine {

PrecedentModule::PrecedentModule(Ref<Container> general, PrecedentRegistry registry)
    : _registry(std::move(registry)), _container(New<Container>(std::move(general))) {
    if (!_container->Has<IDependencyService>()) _container->Single<DefaultDependencyService, IDependencyService>();
    for (const auto& system : _registry._systems) system.Register(*_container);
    _dependencyService = &_container->Get<IDependencyService>();
    for (const auto& installer : _registry._installers) {
        installer.Run(*_container, _dependencyService->GetPrecedentResolverOverride(installer.ShortName));
    }
    for (const auto& system : _registry._systems) system.Create(*_container);
}

Ref<IPrecedentBuilder> PrecedentModule::Build(std::string id, CancellationToken ct) {
    return New<PrecedentBuilder>(*this, _container, std::move(ct), std::move(id));
}

Ref<IPrecedent> PrecedentModule::Execute(const std::string& id, const Ref<Container>& container,
                                         const CancellationToken& ct, const Arguments* args,
                                         const Ref<NamedDataStorage>& data, const Arguments* installArgs) {
    const PrecedentInfo* info = _registry.Find(id);
    if (!info) throw std::out_of_range("There is no precedent " + id + "; add its class to the registry of its module");
    const auto context = New<PrecedentContext>(*this, container ? container : _container, *info, data, ct);
    try {
        if (info->Install) info->Install(*_container, *context, installArgs);
        Overrides overrides = _dependencyService->GetPrecedentResolverOverride(info->ShortName);
        context->SetBuildValues(overrides);
        const Ref<Precedent> precedent = info->Make(context->Container(), overrides.With(*context));
        const Object::OwnerGuard owner(*precedent);   // what it starts is its own, not its caller's
        precedent->Initialize(*context);
        _precedents.push_back(precedent);   // before the entry, which may open others
        Forget(CleanUpAfterDisposePrecedent(context, precedent), "the end of a precedent");
        // A caller that has been cancelled already gets a precedent that was entered and then ended.
        if (!ct.IsCancelled()) context->FollowCaller(ct);
        const Task<Value> entry = info->Entry.InvokeAsync(*precedent, args);
        context->SetEntryTask(entry);
        Forget(FailWithEntry(context, entry), "the entry of a precedent");
        if (ct.IsCancelled()) context->TrySetCanceled();
        return precedent;
    } catch (...) {
        // Whoever waits for the entry would wait for ever.
        context->SetEntryTask(Task<Value>::FromError(std::make_exception_ptr(OperationCancelled{})));
        context->ResultTask().Shared()->GiveUp();   // the failure is the caller's
        context->TrySetException(std::current_exception());
        throw;
    }
}

void PrecedentModule::Dispose() {
    _isClosing = true;
    while (!_precedents.empty()) {
        // It takes along what it opened, and would open it again if that ended before.
        const Ref<IPrecedent> first = _precedents.front();
        first->Dispose();
        std::erase(_precedents, first);   // one that is in the middle of its end leaves the list later
    }
    _container->Dispose();
}

Task<> PrecedentModule::CleanUpAfterDisposePrecedent(Ref<PrecedentContext> context, Ref<IPrecedent> precedent) {
    const Task<Value> result = context->ResultTask();
    co_await result.EndAsync();
    std::erase(_precedents, precedent);
    if (result.Status() != TaskStatus::Failed) co_return;
    // Whoever opened it may begin to wait for it later in this frame. Then the failure is his.
    co_await _container->Get<Frames>().NextAsync({}, Timing::FrameEnd);
    if (result.Shared()->TakeFailure()) MakeUnhandled(result.Error(), context->Info().Id);
}

Task<> PrecedentModule::FailWithEntry(Ref<PrecedentContext> context, Task<Value> entry) {
    co_await entry.EndAsync();
    if (entry.Status() != TaskStatus::Succeeded) context->EndLike(entry);
}

}   // namespace engine
