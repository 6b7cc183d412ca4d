/*
 * Keeps the component types in the order in which they were added and finds them by name or by the
 * class of an existing component.
 */
#include "platform/templates/ComponentTable.h"

#include <algorithm>
#include <stdexcept>

namespace platform {

void ComponentTable::Add(ComponentType type) {
    if (Find(type.Name))
        throw std::logic_error("Two components are called \"" + type.Name + "\"; templates could not tell them apart.");
    // An index and not a pointer, because _types may move its entries as it grows. For the same
    // reason, do not keep pointers from Find or Of across an Add.
    _byType.emplace(type.Type, _types.size());
    _types.push_back(std::move(type));
}

const ComponentType* ComponentTable::Find(std::string_view name) const noexcept {
    const auto found = std::find_if(_types.begin(), _types.end(), [&](const auto& type) { return type.Name == name; });
    return found == _types.end() ? nullptr : &*found;
}

const ComponentType* ComponentTable::Of(const Component& component) const noexcept {
    // Goes by the exact class: an object of a derived class is not found under its base.
    const auto found = _byType.find(typeid(component));
    return found == _byType.end() ? nullptr : &_types[found->second];
}

}   // namespace platform
