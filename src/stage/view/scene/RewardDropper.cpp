#include "stage/view/scene/RewardDropper.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/runtime/AsyncUpdate.h"
#include "platform/scene/Scene.h"
#include "rules/ITimeModel.h"
#include "rules/map/ITile.h"
#include "rules/map/ITileMapObject.h"
#include "rules/map/TileMapRectTransform.h"
#include "rules/run/BattleRun.h"
#include "stage/view/scene/TileMapView.h"
#include "stage/view/units/HeroView.h"
#include "stage/view/units/UnitViewFactories.h"

namespace battle {
namespace {

constexpr int kCoins = 10;                                                          // are seen, however many there are
constexpr float kRange = 0.8f, kHeight = 0.7f;                                      // world units
constexpr float kRocking = 40, kRocksPerSecond = 6;                                 // degrees about each axis
constexpr float kJumpSeconds = 0.8f, kRestSeconds = 1.1f, kFlightSeconds = 0.75f;   // at the usual pace

}   // namespace

void RewardDropper::DropReward(const TileMapRectTransform& place, const DungeonRewards& reward, CancellationToken ct) {
    const Ref<UnitStage> stage = _units.CurrentStage();
    if (!stage) return;
    const WorldPoint from = stage->Parts.TileMapView.IndexToTileCenter(place.FloatPosition);
    const auto drop = [&](const char* templateName, int count, const char* sound) {
        if (count <= 0) return;
        stage->Parts.Sounds.PlaySound(sound, ct);
        for (int i = 0; i < count; ++i) ForgetCosmetic(ShowReward(stage, templateName, from, ct), "the loot of a foe");
    };
    drop("units/LootCoin", reward.Soft() > 0 ? kCoins : 0, "event:/UI/coin");
    drop("units/LootGem", reward.Hard(), "event:/UI/reward_rare");
    drop("units/LootCard", reward.Cards(), "event:/UI/card_slide");
}

/// Beside the foe, where one can see it: neither outside nor under an obstacle.
WorldPoint RewardDropper::ChooseLanding(UnitStage& stage, const WorldPoint& from) {
    for (int attempt = 0; attempt < 20; ++attempt) {
        const auto [x, z] = stage.Chance.InUnitCircle();
        const WorldPoint landing = from + WorldPoint(x, 0, z) * kRange;
        const ITile* tile = stage.Parts.TileToScreenPoint.WorldToTile(landing);
        if (tile && (!tile->Object() || tile->Object()->Faction() != Faction::None)) return landing;
    }
    return from;
}

WorldPoint RewardDropper::HeroPoint(const WorldPoint& otherwise) const {
    const HeroView* hero = _units.Hero();
    if (!hero) return otherwise;
    return hero->DropCollect() ? hero->DropCollect()->Place().Position() : hero->Position();
}

Task<> RewardDropper::ShowReward(Ref<UnitStage> stage, std::string templateName, WorldPoint from,
                                 CancellationToken ct) {
    const RentedObject token(*stage, std::move(templateName));
    const auto object = token.Object();
    Frames& frames = object->GetScene().GetFrames();
    const float turns = 360 * stage->Chance.Unit();
    const auto move = [&](const WorldPoint& place, float degrees, glm::vec2 tilt = {}) {
        if (!object) return;
        object->Place().SetPosition(place);
        object->Place().SetEulerAngles({tilt.x, turns + degrees, tilt.y});
    };
    move(from, 0);   // it is seen before its first step
    const float pace = co_await stage->Parts.BattleTime.RunningTimeScaleAsync(ct);
    const WorldPoint landing = ChooseLanding(*stage, from);
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        frames,
        [&](float share) {
            WorldPoint place = glm::mix(from, landing, share);
            place.y += 4 * kHeight * share * (1 - share);
            move(place, 540 * share);
        },
        kJumpSeconds / pace, ct);
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        frames,
        [&](float share) {
            const float rocks = share * kRestSeconds * kRocksPerSecond * glm::two_pi<float>();
            move(landing, 540 + 90 * share,
                 glm::vec2(std::sin(rocks), std::cos(rocks * 0.8f)) * kRocking * (1 - share));
        },
        kRestSeconds / pace, ct);
    // He may walk on meanwhile.
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        frames, [&](float share) { move(glm::mix(landing, HeroPoint(landing), share * share), 630 + 360 * share); },
        kFlightSeconds / pace, ct);
}

}   // namespace battle
