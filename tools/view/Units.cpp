/*
 * Stages one action between the hero and an enemy and shows it as a strip of moments. A board
 * supplies the running program and the views; after a second of rest, a coroutine starts the
 * action and the frames drive it on. At each wanted time the world and then the interface are
 * drawn to the strip's phone, from which a cut is added to the picture.
 */
#include <fmt/format.h>

#include "Strip.h"
#include "UnitBoard.h"
#include "base/Text.h"
#include "platform/animation/FigureClips.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/render/Canvas2D.h"
#include "platform/ui/Atlas.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/Painter.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"
#include "platform/world/WorldPainter.h"
#include "stage/view/units/HeroView.h"

using namespace platform;

namespace view {
namespace {

constexpr float kFrame = 1 / 60.f;

// Runs as the frames advance, and keeps references, so the views and the enemy must outlive the
// task.
base::Task<> Strike(battle::IHeroView& hero, battle::IEnemyView& foe, battle::UnitBoard::Enemy& enemy) {
    const auto swing = co_await hero.AttackAnimation();
    // The blow lands at the swing's Cast event, not at its start; the loss of health and the
    // effects wait for it.
    co_await swing->WaitEvent(battle::AnimationEventType::Cast, {});
    enemy.Health.InflictDamage(5);
    // Not awaited, so that the hit, the number and the flinch below run together instead of one
    // after another.
    Forget(PlayOnce(foe.PlayEffectAsync("hit", {})), "a hit");
    Forget(foe.TryPlayDamageEffect(5, {}), "its number");
    co_await foe.DamageAnimation({});
}

// The mirror of Strike, except that no health is taken: the hero has only the animations and the
// number 5.
base::Task<> StrikeBack(battle::IHeroView& hero, battle::IEnemyView& foe) {
    const auto swing = co_await foe.AttackAnimation({});
    co_await swing->WaitEvent(battle::AnimationEventType::Cast, {});
    Forget(PlayOnce(hero.PlayEffectAsync("hit", {})), "a hit");
    Forget(hero.TryPlayDamageEffect(5, {}), "its number");
    co_await hero.DamageAnimation({});
}

}   // namespace

/// The hero and a foe, each with the numbers that players see.
void Units(const Desk& desk) {
    const std::string& kind = desk.Word(0, "the number of an enemy's kind");
    const std::string& action = desk.Word(1, "hero, foe, shoot, death or spawn");
    std::vector<float> times;
    // Given in milliseconds, kept in seconds: 140 becomes 0.14.
    for (std::size_t i = 2; i < desk.Words.size(); ++i) times.push_back(desk.Number(i, 0) / 1000);
    if (times.empty()) times = {0, .14f, .21f, .25f, .3f, .4f, .6f};

    battle::UnitBoard board;
    auto& services = *board.Program.Services;
    board.Program.Ui().SetScreen(kPhone);
    services.Get<Templates>().Instantiate("battle/Crypt");
    board.Time->Scale = kBattlePace;
    const auto hero = board.Units->GetView(battle::HeroLook{.HeroId = "Knight"});
    // A word that is no number falls back to kind 0.
    const auto foe = board.Units->GetView(static_cast<battle::EnemyType>(base::ParseNumber<int>(kind).value_or(0)),
                                          battle::EnemyMode::Default);
    const auto enemy = base::New<battle::UnitBoard::Enemy>(*board.Time, 12, 4);
    foe->SetPresenter(*enemy);
    board.Units->Hero()->Owner().Find("Model")->Get<FigureAnimator>()->SetSpeed(board.Time->Scale);
    // For a shot the hero stands three tiles away instead of one, which leaves the arrow a way to
    // fly.
    hero->SetIndexPosition({0, action == "shoot" ? -3.f : -1.f});
    foe->SetIndexPosition({0, 0});
    foe->LookAt(battle::TilePosition{.Z = -1, .X = 0}, false);
    // A second passes before the action starts, so the strip's time 0 is not the board's
    // beginning.
    for (int i = 0; i < 60; ++i) board.Program.Frames.RunFrame(kFrame);

    WorldPainter world(desk.Renderer, desk.Models, services.Get<World>());
    services.Get<World>().SetEffects(&services.Get<battle::ParticleStage>().Known());
    // Adds the particles to each frame that the world collects, placed for the camera that looks
    // at it.
    const auto onCollecting = services.Get<World>().Collecting.Subscribe([&](SceneFrame& frame, const Camera& camera) {
        services.Get<battle::ParticleStage>().AddTo(frame.Effects, EffectView::Of(camera.View));
    });
    Atlas atlas(services.Get<Fonts>(), board.Content.Paths());
    Painter painter(desk.Device, atlas);
    // Cuts around the pixel where this point of the world appears, so both figures' surroundings
    // stay in view whatever the camera's place.
    Strip strip(desk, times.size(), glm::vec2(board.Camera->ToPixel({0, .9f, -.5f})));

    // Declared after the views it works on, so it is destroyed before them. Any action other than
    // the four named ones is shown as a spawn.
    base::Task<> shown;
    if (action == "hero") shown = Strike(*hero, *foe, *enemy);
    else if (action == "foe") shown = StrikeBack(*hero, *foe);
    else if (action == "shoot") shown = foe->ShootArrowAsync(hero->Position(), {});
    else if (action == "death") shown = foe->DeathAnimation({}, false);
    else shown = foe->SpawnAnimationAsync({});
    float now = 0;
    for (const float time : times) {
        // Time only moves forward, so the times should ascend; an earlier one repeats the current
        // state. Whole frames are run: 0.14 s is reached after 9 of them, at 0.15.
        for (; now < time; now += kFrame) board.Program.Frames.RunFrame(kFrame);
        world.Draw(strip.Phone(), now);
        // Comes after the world, so that numbers and bars lie on top of the figures.
        board.Program.Ui().Draw(painter, strip.Phone());
        strip.Add();
    }
    for (int i = 0; i < 120; ++i) board.Program.Frames.RunFrame(kFrame);   // so that numbers still in turn can end
}

}   // namespace view
