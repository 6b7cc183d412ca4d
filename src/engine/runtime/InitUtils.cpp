/*
 * Keeps one static list, shared by the whole program, that components enter when they begin and
 * leave when they end. Entries are compared by address, so two components of the same class count
 * separately.
 */
#include "engine/runtime/InitUtils.h"

#include <algorithm>
#include <stdexcept>

#include "engine/game/SceneBehaviourExtensions.h"

namespace engine {

InitUtils::Components InitUtils::NotDeinitedObjects() {
    Components left;
    // The projection turns each entry into its component, so the filter asks the component itself
    // whether it is destroyed.
    std::ranges::copy_if(InitedObjectsInternal, std::back_inserter(left), &platform::Component::IsDestroyed,
                         &Ref<platform::Component>::operator*);
    return left;
}

bool InitUtils::IsInited(const platform::Component& component) {
    return std::ranges::find(InitedObjectsInternal, &component, &Ref<platform::Component>::Get) !=
           InitedObjectsInternal.end();
}

void InitUtils::ValidateInit(platform::Component& component) {
    if (IsInited(component))
        throw std::invalid_argument(SceneBehaviourExtensions::GetPath(component) + " has been inited already");
    InitedObjectsInternal.emplace_back(component);
}

void InitUtils::ValidateDeInit(const platform::Component& component) {
    // One that is not in the list changes nothing, so ending twice does no harm here.
    std::erase_if(InitedObjectsInternal, [&](const auto& known) { return known.Get() == &component; });
}

}   // namespace engine
