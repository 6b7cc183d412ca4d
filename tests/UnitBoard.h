/*
 * Starts a whole engine host on the game's content, instantiates the battle scene's template and
 * hands the parts of it to the factories that make unit views. Pace and Enemy supply what those
 * views read from a battle. The constructor keeps a strict order, since the services and the scene
 * have to exist before what is built on them. Afterwards time passes only when Run() drives the
 * program's frames.
 */
#pragma once
// A board with real units but without rules: for tests and for tools that draw them.
#include "TestContent.h"
#include "engine/Host.h"
#include "looks/UnitLooks.h"
#include "platform/scene/SceneCamera.h"
#include "platform/templates/Templates.h"
#include "rules/ITimeModel.h"
#include "rules/abilities/IAbilityCard.h"
#include "rules/hazards/Obstacles.h"
#include "rules/input/PlayerInput.h"
#include "rules/map/Health.h"
#include "rules/run/BattleRun.h"
#include "stage/view/effects/ParticleSystem.h"
#include "stage/view/effects/Register.h"
#include "stage/view/effects/WorldOverlay.h"
#include "stage/view/scene/AreaMarkers.h"
#include "stage/view/scene/BattleSounds.h"
#include "stage/view/scene/BoardCamera.h"
#include "stage/view/scene/Register.h"
#include "stage/view/scene/TileMapView.h"
#include "stage/view/scene/TileToScreenPoint.h"
#include "stage/view/units/Register.h"
#include "stage/view/units/UnitViewFactories.h"

namespace battle {

class UnitBoard {
public:
    // Battle time stands still here, as both deltas are 0. The scale can be changed, and whoever
    // listens hears of it.
    struct Pace final : public virtual ITimeModel {
        float Scale = 1;
        Event<float> Changed;
        float TimeScale() const override { return Scale; }
        // The assignment happens before the event is raised, so a listener that asks TimeScale()
        // already gets the new value.
        void SetTimeScale(float scale) override { Changed.Raise(Scale = scale); }
        float DeltaTime() const override { return 0; }
        float FixedDeltaTime() const override { return 0; }
        Event<float>& EventTimeScaleChange() override { return Changed; }
    };
    /// As much of an enemy as its view reads.
    struct Enemy final : public virtual IPresentableEnemy {
        Enemy(ITimeModel& pace, int health, int damage) : Pace(pace), Health(health, health), Hits(damage) {}
        // Throws so that a view which begins to read the model is noticed at once.
        const IEnemyModel& Model() const override { throw std::logic_error("Views don't read the model."); }
        ITimeModel& BattleTime() const override { return Pace; }
        IHealthServiceReadOnly& HealthModel() const override { return Health; }
        const ReactiveProperty<int>& Damage() const override { return Hits; }
        // Not owned: the pace must outlive the enemy.
        ITimeModel& Pace;
        // Mutable because HealthModel() is const and yet hands out a reference through which the
        // health can be changed.
        mutable HealthService Health;
        ReactiveProperty<int> Hits;
    };

    UnitBoard() {
        // The component types have to be known before the scene's template is instantiated below.
        RegisterEffects(Program.Components);
        RegisterBattleScene(Program.Components);
        RegisterUnits(Program.Components);
        RegisterBattleScene(*Program.Services, Program.Registry);
        Program.Start();
        auto& services = *Program.Services;
        auto& scene = services.Get<platform::Scene>();
        auto& root = services.Get<platform::Templates>().Instantiate("scenes/BattleScene");
        Camera = root.Find("Camera")->Get<platform::SceneCamera>();
        Markers = New<AreaMarkerControllerFactory>(services.Get<AreaMarkersConfig>(), *Map);
        Pool = New<engine::SceneObjectPoolComposite>(PoolConfig, services.Get<platform::Templates>(),
                                                     scene.Create("Pool"));
        ToPoint = New<TileToScreenPoint>(*Camera, *Map, services.Get<platform::SceneSurface>());
        Sounds = New<BattleSounds>(services.Get<platform::Audio>());
        Units = New<UnitViewFactories>(services.Get<UnitLooks>());
        // Comes last: Markers, Pool, ToPoint and Sounds have been empty references until the lines
        // above.
        Units->Initialize({.TileMapView = *Map,
                           .TileToScreenPoint = *ToPoint,
                           .MarkerFactory = *Markers,
                           .Sounds = *Sounds,
                           .ObjectPool = *Pool,
                           .Stage = *root.Find("Stage"),
                           .Camera = *root.Find("Camera")->Get<BoardCamera>(),
                           .PlayerInput = *Input,
                           .BattleTime = *Time,
                           .DungeonVisual = Visual});
    }
    // The factories are disposed of while the map, the pool and the program still live, since
    // members go only after this body.
    ~UnitBoard() { Units->Dispose(); }

    void Run(float seconds, float step = 0.02f) {
        // The thousandth absorbs rounding: 0.1 seconds in steps of 0.02 make five frames, even if
        // the sum of five steps falls a trace short of 0.1.
        for (float time = 0; time + 0.001f < seconds; time += step) Program.Frames.RunFrame(step);
    }

    // Declared before Program, which is built from its paths, and therefore destroyed after it.
    // Moving it down would break both.
    TestContent Content;
    engine::Host Program{Content.Paths(), Content.Preferences(), "en"};
    engine::SceneObjectPoolCompositeConfig PoolConfig;
    DungeonVisual Visual;
    Ref<Pace> Time = New<Pace>();
    Ref<PlayerInput> Input = New<PlayerInput>();
    Ref<TileMapView> Map = New<TileMapView>();
    // From here on the references are filled in the constructor's body, because they need services
    // of the started program.
    Ref<AreaMarkerControllerFactory> Markers;
    Ref<engine::SceneObjectPoolComposite> Pool;
    Ref<TileToScreenPoint> ToPoint;
    Ref<BattleSounds> Sounds;
    Ref<UnitViewFactories> Units;
    platform::SceneCamera* Camera = nullptr;
};

}   // namespace battle
