/*
 * Gathers arguments and data until Entry hands them to the navigation system. Entry moves nothing
 * out, so it can start another precedent from the same state.
 */
#include "engine/precedents/PrecedentBuilder.h"

#include <iterator>

namespace engine {

PrecedentBuilder::PrecedentBuilder(IPrecedentNavigationSystem& system, Ref<Container> container, CancellationToken ct,
                                   std::string id)
    : _system(system), _container(std::move(container)), _ct(std::move(ct)), _id(std::move(id)) {}

Ref<IPrecedent> PrecedentBuilder::Entry() {
    return _system.Execute(_id, _container, _ct, _entryArgs ? &*_entryArgs : nullptr, _data,
                           _installArgs ? &*_installArgs : nullptr);
}

IPrecedentBuilder& PrecedentBuilder::SetData(const std::string& name, Value data) {
    _data->Set(name, std::move(data));
    return *this;
}

IPrecedentBuilder& PrecedentBuilder::Append(std::optional<Arguments>& to, std::vector<Value> args) {
    // Even an empty list fills the optional, so Entry then passes an empty list and not null.
    if (!to) to.emplace();
    std::move(args.begin(), args.end(), std::back_inserter(*to));
    return *this;
}

}   // namespace engine
