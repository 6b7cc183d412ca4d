#pragma once
#include "rules/Disposable.h"
#include "rules/view/IMarkers.h"
#include "rules/view/IPresentableEnemy.h"
#include "rules/view/IUnitView.h"

namespace battle {

class IEnemyAnimationsPresenter : public virtual IAnimationsPresenter {
public:
    virtual PlayingAnimation AttackAnimation(CancellationToken ct) = 0;
    virtual PlayingAnimation PlayAbility(CancellationToken ct) = 0;
    virtual PlayingAnimation PlayAdditionalAnimationAsync(int index, CancellationToken ct) = 0;   // counted from 0

    virtual Task<> SpawnAnimationAsync(CancellationToken ct) = 0;
    virtual Task<> DeathAnimation(CancellationToken ct, bool selfDeath) = 0;   // until the body is gone
    virtual Task<> VictoryAnimation() = 0;
    virtual void StartSpinAnimation() = 0;
    virtual void StopSpinAnimation() = 0;

    /// With the attack animation; ends when the arrow has landed and the animation has ended.
    virtual Task<> ShootArrowAsync(WorldPoint to, CancellationToken ct) = 0;
    virtual Task<> ThrowKnifeAsync(WorldPoint to, CancellationToken ct) = 0;      // so too, with the ability animation
    virtual Task<> ShootFireballAsync(WorldPoint to, CancellationToken ct) = 0;   // without an animation
};

/// An enemy in the scene. Disposing it gives it back for the next one.
class IEnemyView : public virtual IUnitView,
                   public virtual IEnemyAnimationsPresenter,
                   public virtual IEnemyDamageMarker,
                   public virtual IDisposable {
public:
    virtual GridSize Size() const = 0;   // the unit's footprint
    virtual void SetPresenter(IPresentableEnemy& enemy) = 0;

    virtual Task<> TryPlayHealEffect(int value, CancellationToken ct) = 0;

    virtual void EnableView() = 0;
    virtual void DisableView() = 0;
    virtual void SetActiveShadow(bool active) = 0;
    virtual void StopAnimation() = 0;

    // The charge of the fat demons
    virtual float AdditionalAnimationTimeOut() const = 0;       // seconds between clip and charge
    virtual float AdditionalRangeAttackMoveSpeed() const = 0;   // world units per second
};

class IEnemyViewFactory : public virtual Object {
public:
    virtual Ref<IEnemyView> GetView(EnemyType type, EnemyMode mode) = 0;
};

}   // namespace battle
