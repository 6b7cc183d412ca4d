#pragma once
#include <string>
#include <vector>

#include "base/Container.h"
#include "engine/precedents/IPrecedentNavigationSystem.h"
#include "engine/precedents/PrecedentRegistry.h"
#include "engine/precedents/ProjectContext.h"

namespace engine {

/// The root of all navigation: it starts every flow and screen, wherever that was asked for, and keeps them until they
/// have a result. The program makes one, over the container that holds its services, and serves it as
/// IPrecedentNavigation.
class PrecedentModule final : public IPrecedentNavigation, public IPrecedentNavigationSystem {
public:
    /// Runs the installers, then makes the systems.
    PrecedentModule(Ref<Container> general, PrecedentRegistry registry);

    Ref<IPrecedentBuilder> Build(std::string id, CancellationToken ct) override;

    Ref<IPrecedent> Execute(const std::string& id, const Ref<Container>& container, const CancellationToken& ct,
                            const Arguments* args, const Ref<NamedDataStorage>& data,
                            const Arguments* installArgs) override;
    const std::vector<Ref<IPrecedent>>& Precedents() const noexcept override { return _precedents; }
    const PrecedentRegistry& Registry() const noexcept { return _registry; }
    Container& Services() noexcept { return *_container; }
    bool IsClosing() const noexcept { return _isClosing; }

    /// Ends what still runs, oldest first, and disposes the systems. No screen is shown any more.
    void Dispose();

private:
    Task<> CleanUpAfterDisposePrecedent(Ref<PrecedentContext> context, Ref<IPrecedent> precedent);
    static Task<> FailWithEntry(Ref<PrecedentContext> context, Task<Value> entry);

    PrecedentRegistry _registry;
    Ref<Container> _container;
    IDependencyService* _dependencyService;
    std::vector<Ref<IPrecedent>> _precedents;
    bool _isClosing = false;
};

}   // namespace engine
