#pragma once
#include "platform/templates/ContentName.h"
#include "rules/view/IBattleScene.h"
#include "stage/view/units/UnitStage.h"

namespace platform {
class Tweens;
}

namespace battle {

class UnitViewFactories;

/// What is seen and heard of loot.
struct RewardDropperConfig {
    platform::TemplateName RewardSoft, RewardHard, RewardCard;
    SoundName SoftDropSoundPath, HardDropSoundPath, CardDropSoundPath;
    float Range = 0;          // from the middle of the tile, in world units
    int SoftDropCount = 10;   // coins, however much they are worth
    BOOST_DESCRIBE_CLASS(RewardDropperConfig, (),
                         (RewardSoft, RewardHard, RewardCard, SoftDropSoundPath, HardDropSoundPath, CardDropSoundPath,
                          Range, SoftDropCount),
                         (), ())
};

/// What a fallen foe leaves behind springs out of his tile, lies there for a moment and flies to the hero.
class RewardDropper final : public virtual IRewardDropper {
public:
    RewardDropper(UnitViewFactories& units, platform::Tweens& tweens, RewardDropperConfig config)
        : _units(units), _tweens(tweens), _config(std::move(config)) {}
    void DropReward(const TileMapRectTransform& place, const DungeonRewards& reward, CancellationToken ct) override;

private:
    Task<> ShowReward(Ref<UnitStage> stage, std::string templateName, WorldPoint from, CancellationToken ct);
    WorldPoint ChooseLanding(UnitStage& stage, const WorldPoint& from) const;
    WorldPoint HeroPoint(const WorldPoint& otherwise) const;

    UnitViewFactories& _units;
    platform::Tweens& _tweens;
    const RewardDropperConfig _config;
};

}   // namespace battle
