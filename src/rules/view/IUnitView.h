#pragma once
#include "rules/map/ITileMapObjectView.h"
#include "rules/view/IAnimations.h"
#include "rules/view/IEffects.h"

namespace battle {

/// What the hero and the enemies are shown with alike.
class IUnitView : public virtual ITileMapMovableView,
                  public virtual IAnimationsPresenter,
                  public virtual IEffectPresenter {
public:
    virtual Task<> TryPlayDamageEffect(int damage, CancellationToken ct) = 0;   // the number; none below 1
    virtual Task<> DamageAnimation(CancellationToken ct) = 0;
    virtual Task<> BlockAnimation(bool playDamageSound, CancellationToken ct) = 0;
};

}   // namespace battle
