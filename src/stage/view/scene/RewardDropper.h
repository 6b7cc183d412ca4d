#pragma once
#include "rules/view/IBattleScene.h"
#include "stage/view/units/UnitStage.h"

namespace platform {
class Tweens;
}

namespace battle {

class UnitViewFactories;

/// What a fallen foe leaves behind springs out of his tile, lies there for a moment and flies to the hero.
class RewardDropper final : public virtual IRewardDropper {
public:
    RewardDropper(UnitViewFactories& units, platform::Tweens& tweens) : _units(units), _tweens(tweens) {}
    void DropReward(const TileMapRectTransform& place, const DungeonRewards& reward, CancellationToken ct) override;

private:
    Task<> ShowReward(Ref<UnitStage> stage, std::string templateName, WorldPoint from, CancellationToken ct);
    static WorldPoint ChooseLanding(UnitStage& stage, const WorldPoint& from);
    WorldPoint HeroPoint(const WorldPoint& otherwise) const;

    UnitViewFactories& _units;
    platform::Tweens& _tweens;
};

}   // namespace battle
