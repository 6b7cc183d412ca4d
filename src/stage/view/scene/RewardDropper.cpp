/*
 * Shows loot as short-lived objects. DropReward works out how many pieces of each kind to throw,
 * plays one sound per kind and starts a ShowReward coroutine per piece without waiting for it.
 * Each coroutine then takes its own piece through jump, shake and flight.
 */
#include "stage/view/scene/RewardDropper.h"

#include "engine/runtime/AsyncUpdate.h"
#include "platform/scene/Scene.h"
#include "platform/tween/Tweens.h"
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

constexpr float kJumpSeconds = 0.5f;
// At a pace of 1
constexpr float kJumpHeight = 0.6f, kShakeSeconds = 1.8f, kFlightSeconds = 0.5f;

}   // namespace

void RewardDropper::DropReward(const TileMapRectTransform& place, const DungeonRewards& reward, CancellationToken ct) {
    const Ref<UnitStage> stage = _units.CurrentStage();
    if (!stage) return;
    const WorldPoint from = stage->Parts.TileMapView.IndexToWorldPosition(place.FloatPosition);
    const auto drop = [&](const std::string& templateName, int count, const std::string& sound) {
        if (count <= 0) return;
        stage->Parts.Sounds.PlaySound(sound, ct);
        for (int i = 0; i < count; ++i) ForgetCosmetic(ShowReward(stage, templateName, from, ct), "the loot of a foe");
    };
    // The worth of soft loot doesn't change the number of pieces: 1 or 500 both give
    // SoftDropCount. Hard loot and cards drop one piece for each that was won.
    drop(_config.RewardSoft, reward.Soft() > 0 ? _config.SoftDropCount : 0, _config.SoftDropSoundPath);
    drop(_config.RewardHard, reward.Hard(), _config.HardDropSoundPath);
    drop(_config.RewardCard, reward.Cards(), _config.CardDropSoundPath);
}

/// Beside the foe, where one can see it: neither outside nor under an obstacle.
WorldPoint RewardDropper::ChooseLanding(UnitStage& stage, const WorldPoint& from) const {
    // The tries are limited because there may be no free place around the foe; after 20 misses the
    // piece lands where it started.
    for (int attempt = 0; attempt < 20; ++attempt) {
        const auto [x, z] = stage.Chance.InUnitCircle();
        const WorldPoint landing = from + WorldPoint(x, 0, z) * _config.Range;
        const ITile* tile = stage.Parts.TileToScreenPoint.WorldToTile(landing);
        if (tile && (!tile->Object() || tile->Object()->Faction() != Faction::None)) return landing;
    }
    return from;
}

WorldPoint RewardDropper::HeroPoint(const WorldPoint& otherwise) const {
    const HeroView* hero = _units.Hero();
    // Without a hero the piece gets its own landing back as the target and stays there.
    if (!hero) return otherwise;
    return hero->DropCollect() ? hero->DropCollect()->Place().Position() : hero->Position();
}

Task<> RewardDropper::ShowReward(Ref<UnitStage> stage, std::string templateName, WorldPoint from,
                                 CancellationToken ct) {
    const RentedObject token(*stage, std::move(templateName));
    const auto object = token.Object();
    object->Place().SetPosition(from);   // it is seen before its first step
    object->Place().SetEulerAngles({0, 360 * stage->Chance.Unit(), 0});
    const WorldPoint landing = ChooseLanding(*stage, from);
    const float pace = co_await stage->Parts.BattleTime.RunningTimeScaleAsync(ct);
    // The object may have gone during the wait, so the handle is checked here and again in each
    // step of the flight.
    if (!object) co_return;
    const auto shake = _tweens.ShakeRotation(*object, kShakeSeconds / pace, {.Strength = glm::vec3(40)}, ct);
    co_await _tweens.Jump(*object, landing, kJumpHeight / pace, kJumpSeconds, ct);
    co_await shake;
    const auto fly = [&](float share) {   // he may walk on meanwhile
        if (object) object->Place().SetPosition(glm::mix(landing, HeroPoint(landing), share));
    };
    co_await engine::AsyncUpdate::ProgressUpdateAsync(stage->Parts.Stage.GetScene().GetFrames(), fly,
                                                      kFlightSeconds / pace, ct);
}

}   // namespace battle
