#include "engine/precedents/PrecedentBuilder.h"

#include <iterator>

#include "engine/precedents/PrecedentModule.h"

namespace engine {

PrecedentBuilder::PrecedentBuilder(PrecedentModule& module, Ref<Container> container, CancellationToken ct,
                                   std::string id)
    : _module(module), _container(std::move(container)), _ct(std::move(ct)), _id(std::move(id)) {}

Ref<IPrecedent> PrecedentBuilder::Entry() {
    return _module.Execute(_id, _container, _ct, _entryArgs ? &*_entryArgs : nullptr, _data,
                           _installArgs ? &*_installArgs : nullptr);
}

IPrecedentBuilder& PrecedentBuilder::SetData(const std::string& name, Value data) {
    _data->Set(name, std::move(data));
    return *this;
}

IPrecedentBuilder& PrecedentBuilder::Append(std::optional<Arguments>& to, std::vector<Value> args) {
    if (!to) to.emplace();
    std::move(args.begin(), args.end(), std::back_inserter(*to));
    return *this;
}

}   // namespace engine
