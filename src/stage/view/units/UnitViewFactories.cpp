/*
 * Makes the views of heroes, enemies and obstacles from pooled templates and sees that they go
 * back. Initialize opens a stage for one battle and Dispose closes it. In between, each GetView
 * picks a look, rents its template and initializes the view, while _rented remembers what to
 * return. Enemies go back when they raise EventDispose, obstacles through DestroyView, the hero
 * when the battle is disposed.
 */
#include "stage/view/units/UnitViewFactories.h"

#include <fmt/format.h>

#include "looks/UnitLooks.h"
#include "platform/scene/Scene.h"
#include "rules/hazards/Obstacles.h"
#include "rules/run/BattleRun.h"
#include "stage/view/scene/AreaMarkers.h"
#include "stage/view/units/EnemyView.h"
#include "stage/view/units/HeroView.h"
#include "stage/view/units/ObstacleView.h"
#include "stage/view/units/UnitInputs.h"

namespace battle {

void UnitViewFactories::Initialize(const SceneParts& parts) {
    // A battle that is still open is closed first, so its hero goes back to the pool he came from.
    Dispose();
    _stage = New<UnitStage>(parts);
}

void UnitViewFactories::Dispose() {
    if (!_stage) return;
    // This has to happen while _stage is set, because Return finds the pool through it.
    if (_hero) {
        _hero->Dispose();
        Return(*_hero);
    }
    _stage->EnemyMarkers->Dispose();
    _stage->ObstacleMarkers->Dispose();
    _stage = nullptr;
}

UnitStage& UnitViewFactories::Stage() const {
    if (_stage) return *_stage;
    throw std::logic_error("There is no battle on the scene that could have a new unit.");
}

template <class View>
View& UnitViewFactories::Rent(const std::string& templateName) {
    auto& object = Stage().Parts.ObjectPool.Rent(templateName, &Stage().Parts.Stage);
    auto* view = object.Get<View>();
    if (!view) throw std::logic_error(fmt::format("templates/{}.xml has no view on its root.", templateName));
    // Input is optional, but one that is there needs the stage before the first touch.
    if (auto* input = object.Get<UnitInput>()) input->Initialize(Stage());
    // Replaces an older record under the same address, since the pool may hand out the same view
    // again. The subscription stays empty here; GetView fills it for enemies.
    _rented[view] = {templateName, object, {}};
    return *view;
}

HeroView* UnitViewFactories::Hero() const noexcept { return _hero.Get(); }

/// Ignores who has been given back already.
void UnitViewFactories::Return(const Object& view) {
    const auto found = _rented.find(&view);
    if (found == _rented.end()) return;
    // The record leaves the map before the pool gets the object, so a nested call for the same
    // view finds nothing. The local keeps the subscription alive until the end, as this may run
    // inside its own event.
    const Rented gone = std::move(found->second);
    _rented.erase(found);
    if (gone.Object && _stage) _stage->Parts.ObjectPool.Return(gone.Template, *gone.Object);
}

Ref<IHeroView> UnitViewFactories::GetView(const HeroLook& look) {
    const HeroSkinView& skin = _looks.Hero(look);
    auto& view = Rent<HeroView>(skin.Template);
    view.Initialize(Stage(), skin.Figure);
    _hero = view;
    return Ref<IHeroView>(view);
}

Ref<IEnemyView> UnitViewFactories::GetView(EnemyType type, EnemyMode mode) {
    const std::string& dungeon = Stage().Parts.DungeonVisual.EnemyTemplatesOverride;
    const EnemyLook& look = _looks.Enemy(type, mode, dungeon, Stage().Chance);
    auto& view = Rent<EnemyView>(look.Template);
    view.Initialize(Stage(), look, mode);
    // Must follow Rent, which writes the whole record and would drop an earlier subscription.
    _rented[&view].OnDispose = view.EventDispose.Subscribe([this](EnemyView& gone) { Return(gone); });
    return Ref<IEnemyView>(view);
}

const ObstacleLook& UnitViewFactories::Pick(ObstacleType type) {
    // Without a stage the room number stands in for the frame, with an empty views config and the
    // factory's own generator. GetSize and GetView both choose through here, so within one frame
    // they ask for a type with the same arguments.
    if (!_stage) return _looks.Obstacle(type, {}, _room, _chance);
    const auto frame = _stage->Parts.Stage.GetScene().GetFrames().FrameNumber();
    return _looks.Obstacle(type, _stage->Parts.DungeonVisual.ObstacleViewsConfig, frame, _stage->Chance);
}

GridSize UnitViewFactories::GetSize(ObstacleType type) { return Pick(type).Size; }

Ref<IObstacleView> UnitViewFactories::GetView(const ObstacleSpawnInfo& spawnInfo) {
    // Throws when there is no battle. Pick alone would not notice, as it can choose without a
    // stage.
    Stage();
    const ObstacleLook& look = Pick(spawnInfo.ObstacleType);
    auto& view = Rent<ObstacleView>(look.Template);
    view.Initialize(Stage(), look, spawnInfo.Direction);
    return Ref<IObstacleView>(view);
}

void UnitViewFactories::DestroyView(IObstacleView& view) { Return(view); }

}   // namespace battle
