/*
 * Runs the modules with one flag, set after the last start and cleared before the first end, so
 * what a module adds or removes during either loop changes the list alone.
 */
#include "kit/objects/Session.h"

#include <algorithm>
#include <stdexcept>

#include "base/checks/AssertBuild.h"

namespace base {

void Session::InitModules() {
    for (std::size_t i = 0; i < _modules.size(); ++i) {   // a module may add another
        // This holder stays valid when a start makes the vector grow.
        const Ref<ISessionModule> module = _modules[i];
        module->Init();
    }
    _modulesInited = true;
}

void Session::DeInitModules() {
    _modulesInited = false;
    // Walks a copy, so a module may leave during its own end.
    for (const auto& module : std::vector(_modules)) module->DeInit();
}

void Session::AddModule(Ref<ISessionModule> module) {
    if (_modulesInited) module->Init();
    _modules.push_back(std::move(module));
}

void Session::RemoveModule(const Ref<ISessionModule>& module) {
    const auto found = std::ranges::find(_modules, module);
    if (found == _modules.end()) {
        const ISessionModule* unknown = module.Get();
        throw std::invalid_argument("Module " + (unknown ? TypeNameOf(typeid(*unknown)) : "null") +
                                    " doesn't registered!");
    }
    // Holds the module past the erase, as the argument may refer to the erased element itself.
    const Ref<ISessionModule> removed = *found;
    _modules.erase(found);
    if (_modulesInited) removed->DeInit();
}

}   // namespace base
