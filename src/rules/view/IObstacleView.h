#pragma once
#include "rules/Disposable.h"
#include "rules/map/ITileMapObjectView.h"
#include "rules/view/IEffects.h"
#include "rules/view/IMarkers.h"

namespace battle {

class IObstacleView : public virtual ITileMapObjectView,
                      public virtual IDamageAreaMarker,
                      public virtual IEffectPresenter,
                      public virtual IDisposable {
public:
    virtual DirectionType Direction() const = 0;   // as it was placed
    virtual GridSize Size() const = 0;
    /// When a unit steps onto it.
    virtual Task<> PlayEntryEffectAsync(CancellationToken ct) = 0;
};

class IObstacleViewFactory : public virtual Object {
public:
    virtual Ref<IObstacleView> GetView(const ObstacleSpawnInfo& spawnInfo) = 0;
    virtual GridSize GetSize(ObstacleType type) = 0;     // of a look that is picked as for a view, and counts as such
    virtual void DestroyView(IObstacleView& view) = 0;   // ignores a stranger
};

}   // namespace battle
