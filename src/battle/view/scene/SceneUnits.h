#pragma once
#include <optional>

#include "battle/view/scene/SceneParts.h"

namespace battle {

/// Units that stand, walk, strike and fall, as plain figures without numbers or effects of their own.
class SceneUnits final : public virtual IHeroViewFactory,
                         public virtual IEnemyViewFactory,
                         public virtual IObstacleViewFactory,
                         public virtual IRewardDropper {
public:
    void Initialize(const SceneParts& parts) { _parts.emplace(parts); }
    void Dispose() { _parts.reset(); }

    Ref<IHeroView> GetView(const HeroLook& look) override;
    Ref<IEnemyView> GetView(EnemyType type, EnemyMode mode) override;
    Ref<IObstacleView> GetView(const ObstacleSpawnInfo& spawnInfo) override;
    void DestroyView(IObstacleView& view) override;
    void DropReward(const TileMapRectTransform&, const DungeonRewards&, CancellationToken) override {}

private:
    std::optional<SceneParts> _parts;   // while there is an arena
};

}   // namespace battle
