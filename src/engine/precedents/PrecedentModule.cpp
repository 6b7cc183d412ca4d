#include "engine/precedents/PrecedentModule.h"

#include <algorithm>
#include <stdexcept>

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
        Forget(CleanUpAfterDisposePrecedent(precedent), "the end of a precedent");
        const Task<Value> entry = info->Entry.InvokeAsync(*precedent, args);
        context->SetEntryTask(entry);
        Forget(FailWithEntry(context, entry), "the entry of a precedent");
        return precedent;
    } catch (...) {
        // Whoever waits for the entry would wait for ever. The failure is the caller's and, once, the log's.
        context->SetEntryTask(Task<Value>::FromError(std::make_exception_ptr(OperationCancelled{})));
        Forget(context->ResultTask(), "the start of a precedent");
        context->TrySetException(std::current_exception());
        throw;
    }
}

void PrecedentModule::Dispose() {
    while (!_precedents.empty()) {
        // It takes along what it opened, and would open it again if that ended before.
        const Ref<IPrecedent> first = _precedents.front();
        first->Dispose();
        std::erase(_precedents, first);   // one that is in the middle of its end leaves the list later
    }
    _container->Dispose();
}

Task<> PrecedentModule::CleanUpAfterDisposePrecedent(Ref<IPrecedent> precedent) {
    std::exception_ptr failure;
    try {
        co_await precedent->ResultTask();
    } catch (const OperationCancelled&) {
    } catch (...) {
        failure = std::current_exception();
    }
    std::erase(_precedents, precedent);
    if (failure) std::rethrow_exception(failure);
}

Task<> PrecedentModule::FailWithEntry(Ref<PrecedentContext> context, Task<Value> entry) {
    try {
        co_await entry;
    } catch (...) {
        context->TrySetException(std::current_exception());
    }
}

}   // namespace engine
