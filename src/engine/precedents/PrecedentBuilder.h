/*
 * Collects what one start of a precedent needs: entry arguments, install arguments and named data.
 * The adders only store, and hand back a builder reference so that calls can be chained.
 */
#pragma once
#include <optional>

#include "base/Container.h"
#include "engine/precedents/IPrecedentNavigationSystem.h"

namespace engine {

class PrecedentBuilder final : public IPrecedentBuilder {
public:
    PrecedentBuilder(IPrecedentNavigationSystem& system, Ref<Container> container, CancellationToken ct,
                     std::string id);

    Ref<IPrecedent> Entry() override;
    IPrecedentBuilder& AddEntryArgs(std::vector<Value> args) override { return Append(_entryArgs, std::move(args)); }
    // The braces make a list of one, so a single argument takes the same path as several.
    IPrecedentBuilder& AddEntryArg(Value arg) override { return Append(_entryArgs, {std::move(arg)}); }
    IPrecedentBuilder& AddInstallArgs(std::vector<Value> args) override {
        return Append(_installArgs, std::move(args));
    }
    IPrecedentBuilder& AddInstallArg(Value arg) override { return Append(_installArgs, {std::move(arg)}); }
    IPrecedentBuilder& SetData(const std::string& name, Value data) override;

private:
    IPrecedentBuilder& Append(std::optional<Arguments>& to, std::vector<Value> args);

    // Held by reference, so the system must outlive the builder.
    IPrecedentNavigationSystem& _system;
    Ref<Container> _container;
    CancellationToken _ct;
    std::string _id;
    std::optional<Arguments> _entryArgs, _installArgs;   // none until the first argument
    // There from the start: PrecedentContext::Build stores the opener in it before the caller sees
    // the builder.
    Ref<NamedDataStorage> _data = New<NamedDataStorage>();
};

}   // namespace engine
