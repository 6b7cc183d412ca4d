/*
 * Lends out copies of templates and keeps the returned ones for the next user, with one pool for
 * each template name. `Rent` makes the pool on first use, takes an idle copy if one is left and
 * otherwise instantiates a new one. `Return` puts the copy back under the pool's inactive object
 * or destroys it when the pool is full, so it relies on an earlier `Rent` with the same name.
 */
#include "engine/runtime/SceneObjectPool.h"

#include <algorithm>
#include <stdexcept>

#include "base/log/EngineLog.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"

namespace engine {

SceneObjectPoolComposite::SceneObjectPoolComposite(SceneObjectPoolCompositeConfig& config,
                                                   platform::Templates& templates, platform::SceneObject& root)
    : _config(config), _templates(templates), _root(root.GetScene().CreateRectangle(config.PoolName, &root)) {
    _root.SetActive(false);
}

platform::SceneObject& SceneObjectPoolComposite::Rent(const std::string& templateName, platform::SceneObject* parent) {
    auto pool = _pools.find(templateName);
    if (pool == _pools.end()) {
        const auto listed = std::ranges::find(_config.TemplatePoolConfigs, templateName,
                                              &SceneObjectPoolCompositeConfig::TemplatePoolConfig::Template);
        const bool isListed = listed != _config.TemplatePoolConfigs.end();
        if (!isListed && _config.Debug) EngineLog::Warning("Can't find pool config for template " + templateName);
        // A negative count becomes 0 before the cast to an unsigned size, where -1 would turn into
        // a huge limit. With 0 nothing is kept and each returned copy is destroyed.
        const int maxCount = isListed ? listed->MaxCount : _config.DefaultMaxCount;
        pool = _pools
                   .emplace(templateName, SinglePool{static_cast<std::size_t>(std::max(maxCount, 0)),
                                                     &_root.GetScene().CreateRectangle(templateName, &_root),
                                                     {}})
                   .first;
    }
    auto& idle = pool->second.Idle;
    while (!idle.empty()) {
        platform::SceneObject* object = idle.back().Get();
        idle.pop_back();
        // An idle copy may have been destroyed in the meantime; its handle is dropped and the next
        // one tried.
        if (!object) continue;
        _templates.Restore(*object);   // while it is still out of sight
        object->SetParent(parent);
        return *object;
    }
    // The limit counts idle copies only, so renting is never refused for it.
    return _templates.Instantiate(templateName, parent);
}

void SceneObjectPoolComposite::Return(const std::string& templateName, platform::SceneObject& object) {
    if (object.IsDestroyed()) return;   // its scene has gone before its user
    const auto pool = _pools.find(templateName);
    if (pool == _pools.end()) {
        throw std::invalid_argument("Pooled game object free process has failed: " + object.Name());
    }
    // With a limit of 4, a copy that comes back while four lie idle is destroyed.
    if (pool->second.Idle.size() >= pool->second.MaxCount) {
        object.Destroy();
        return;
    }
    object.SetParent(pool->second.Root);
    pool->second.Idle.emplace_back(object);
}

void SceneObjectPoolComposite::UnloadUnused() {
    for (auto& [name, pool] : _pools) {
        // Only the list of idle copies is emptied. The pool and its parent object stay, so copies
        // still rented can be returned afterwards.
        for (const auto& object : std::exchange(pool.Idle, {}))
            if (object) object->Destroy();
    }
}

}   // namespace engine
