#pragma once
#include <vector>

#include "engine/Fwd.h"
#include "platform/scene/Component.h"

namespace engine {

/// Which components that exist once have begun and not ended yet. It finds those that are destroyed without their end.
class InitUtils {
public:
    using Components = std::vector<Ref<platform::Component>>;

    static const Components& InitedObjects() noexcept { return InitedObjectsInternal; }
    /// Destroyed, and still among the others.
    static Components NotDeinitedObjects();
    static bool IsInited(const platform::Component& component);

    /// Refuses one that is there already.
    static void ValidateInit(platform::Component& component);
    static void ValidateDeInit(const platform::Component& component);

private:
    static inline Components InitedObjectsInternal;
};

}   // namespace engine
