#pragma once
#include "rules/view/IEffects.h"

namespace battle {

/// An effect that shows while its status acts. Merely destroying it leaves the effect in the scene.
class LastingEffect {
public:
    const Ref<IEffectHandler>& Show(Ref<IEffectHandler> effect) {
        End();
        return _effect = std::move(effect);
    }
    void End() {
        if (const auto effect = std::exchange(_effect, nullptr)) effect->Dispose();
    }

private:
    Ref<IEffectHandler> _effect;
};

}   // namespace battle
