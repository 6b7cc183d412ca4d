#pragma once
#include "rules/view/IObstacleView.h"
#include "stage/view/units/TileMapObjectView.h"

namespace battle {

struct ObstacleLook;

/// A wall, a hazard, anything else that stands on the map and is no unit.
class ObstacleView final : public TileMapObjectView, public virtual IObstacleView {
public:
    /// Each time it is taken from the pool; `look` stays where it is.
    void Initialize(UnitStage& stage, const ObstacleLook& look, DirectionType direction);

    DirectionType Direction() const override { return _direction; }
    GridSize Size() const override;
    Task<> PlayEntryEffectAsync(CancellationToken ct) override;
    void Dispose() override;

    void ShowDelayDamage(std::span<const TilePosition> tiles) override;
    void TryHideDelayDamage() override;
    void ShowDamageArea(const TileMapArea& area) override;
    void TryHideDamageArea() override;

private:
    const ObstacleLook* _look = nullptr;
    DirectionType _direction = DirectionType::None;
    BOOST_DESCRIBE_CLASS(ObstacleView, (TileMapObjectView), (), (), ())
};

}   // namespace battle
