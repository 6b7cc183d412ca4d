#pragma once
#include "engine/runtime/SceneObjectPool.h"
#include "rules/view/IEffects.h"

namespace battle {

/// What an effect is shown with.
class EffectContext {
public:
    EffectContext() = default;
    /// A name that is given twice is an error of the caller.
    EffectContext(engine::ISceneObjectPool* pool, EffectParameters parameters);

    engine::ISceneObjectPool* Pool() const noexcept { return _pool; }   // none in a preview

    /// None when the caller has not given it. A value of another type is an error.
    template <class T>
    const T* TryGet(std::string_view name) const {
        const T* value = _parameters.TryGet<T>(name);
        if (!value && Has(name)) Fail(name, "has another type than the effect expects");
        return value;
    }
    /// The default for an empty name; an error when the caller has not given it.
    template <class T>
    T Get(std::string_view name) const {
        if (name.empty()) return T{};
        const T* value = TryGet<T>(name);
        if (!value) Fail(name, "is missing");
        return *value;
    }

private:
    bool Has(std::string_view name) const noexcept;
    [[noreturn]] static void Fail(std::string_view name, const char* what);

    engine::ISceneObjectPool* _pool = nullptr;
    EffectParameters _parameters;
};

}   // namespace battle
