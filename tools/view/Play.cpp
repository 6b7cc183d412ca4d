/*
 * Plays one effect on a hero or an enemy in a running host and draws a strip of pictures of it at
 * chosen moments. The words give the side, the effect with an optional number, and then times in
 * milliseconds. Camera, world, figures, pool and presenter are set up first, and the effect starts
 * before any frame runs. After that one loop alternates between running frames up to the next time
 * and drawing, the world first and the interface over it.
 */
#include <fmt/format.h>

#include "Strip.h"
#include "TestContent.h"
#include "app/Modules.h"
#include "engine/Host.h"
#include "platform/preferences/Preferences.h"
#include "platform/render/Canvas2D.h"
#include "platform/scene/SceneCamera.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/Painter.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"
#include "platform/world/WorldPainter.h"
#include "stage/view/effects/EffectPlayers.h"
#include "stage/view/effects/EffectViews.h"
#include "stage/view/effects/ParticleSystem.h"
#include "stage/view/effects/WorldOverlay.h"

using namespace platform;

namespace view {
namespace {

constexpr float kFrame = 1 / 60.f;

/// "damage=-14" plays "damage" with that much health, "stun=2" a stun of two turns.
std::pair<std::string, int> IdAndHp(const std::string& word) {
    // Without a sign the whole word is the id and the number is -6. With one, "damage=-14" splits
    // into "damage" and -14; stoi throws if no number follows.
    const std::size_t sign = word.find('=');
    return {word.substr(0, sign), sign == word.npos ? -6 : std::stoi(word.substr(sign + 1))};
}

base::Ref<battle::IEffectHandler> Start(battle::EffectPresenter& presenter, const std::string& word, glm::vec3 target) {
    const auto [id, hp] = IdAndHp(word);
    // The one number goes in under both names, so the effect can read it as health or as a
    // duration.
    const battle::EffectParameters parameters{{"hp", hp}, {"duration", hp}};
    // Persistent effects are asked for by id alone, while the others are spawned and need an
    // anchor or a position.
    if (presenter.HasPersistent(id)) return presenter.PlayEffectAsync(id, {}, parameters);
    // Most that are spawned play on the target, the rest on a hand or a leg.
    for (const auto& [known, anchor] : {std::pair{"kick", "right_leg"},
                                        {"stun_attack", "before_torso"},
                                        {"magic_arrow", "hand"},
                                        {"spears_lightning", "hand"},
                                        {"grenade_object", "hand"}}) {
        if (id == known) return presenter.SpawnEffectAsync(id, anchor, {}, parameters);
    }
    return presenter.SpawnEffectAsync(id, target, {}, {}, parameters);
}

/// One of several stages that needs nothing from a battle. Words rise from a pool, and say a number.
battle::ComplexEffectPlayer* FindStages(const SceneObject& effects, const std::string& id) {
    const SceneObject* effect = effects.Find(id);
    // Null sends the caller on to Start. That happens when the id is unknown, when an EffectView
    // sits among the children, or when there is no ComplexEffectPlayer. The id is the word as
    // given, with any "=" and number still on it.
    if (!effect || effect->GetInChildren<battle::EffectView>(true)) return nullptr;
    return effect->Get<battle::ComplexEffectPlayer>();
}

}   // namespace

void Play(const Desk& desk) {
    const bool isHero = desk.Word(0, "hero or enemy") == "hero";
    const std::string& effect = desk.Word(1, "an effect's id");
    std::vector<float> times;
    // Milliseconds become seconds here: "120" is .12.
    for (std::size_t i = 2; i < desk.Words.size(); ++i) times.push_back(desk.Number(i, 0) / 1000);
    if (times.empty()) times = {.05f, .12f, .2f, .32f, .5f, .7f, .9f};

    const TestContent content;
    engine::Host host(content.Paths(), content.Preferences(), "en");
    app::AddModules(host);
    host.Start();
    host.Ui().SetScreen(kPhone);
    auto& services = *host.Services;
    auto& scene = services.Get<Scene>();
    auto& overlay = services.Get<battle::WorldOverlay>();
    auto& particles = services.Get<battle::ParticleStage>();
    auto& eye = scene.Create("Main Camera").AddComponent<SceneCamera>();
    eye.SetPicture(BattleCamera(kPhone));
    overlay.SetCamera(&eye);

    auto& world = services.Get<World>();
    world.SetCamera(eye);
    world.SetEffects(&particles.Known());

    auto& templates = services.Get<Templates>();
    templates.Instantiate("battle/Crypt");
    // The unit carries place and turn, and the figure hangs below it as a child. The effects are
    // later put under the same unit, so they share its place.
    const auto add = [&](const char* figure, GroundRing ring, glm::vec3 place, float turn) -> SceneObject& {
        SceneObject& unit = scene.Create(figure);
        unit.Place().SetPosition(place);
        unit.Place().SetEulerAngles({0, turn, 0});
        auto& view = scene.Create("Model", &unit).AddComponent<FigureView>(world);
        view.SetFigure(figure);
        view.SetRing(ring);
        return unit;
    };
    SceneObject& hero = add("Knight", GroundRing::Hero, {0, 0, -1}, 0);
    SceneObject& foe = add("SkeletonWarrior", GroundRing::Foe, {0, 0, 0}, 180);
    SceneObject& unit = isHero ? hero : foe;
    // Runs whenever the world gathers a frame: it adds the particles and gives the unit the tint
    // they have for it at that moment. The subscription is held to the end of the function, past
    // the last picture.
    const auto collecting = world.Collecting.Subscribe([&](SceneFrame& frame, const Camera& from) {
        particles.AddTo(frame.Effects, EffectView::Of(from.View));
        unit.GetInChildren<FigureView>()->Tint(particles.TintOn(unit));
    });
    engine::SceneObjectPoolCompositeConfig config;
    const auto pool = base::New<engine::SceneObjectPoolComposite>(config, templates, scene.Create("Pool"));
    auto& presenter = *templates.Instantiate(isHero ? "effects/HeroEffects" : "effects/EnemyEffects", &unit)
                           .Get<battle::EffectPresenter>();
    presenter.Initialize(*pool);

    WorldPainter worldPainter(desk.Renderer, desk.Models, world);
    Atlas atlas(services.Get<Fonts>(), content.Paths());
    Painter painter(desk.Device, atlas);
    // The point lies halfway between the two figures, which stand at -1 and 0 on z, and .9 above
    // the floor.
    Strip strip(desk, times.size(), glm::vec2(eye.ToPixel({0, .9f, -.5f})));

    base::Ref<battle::IEffectHandler> handler;
    // An effect in stages runs by itself and leaves the handler empty, which is why the handler is
    // tested before Dispose.
    if (auto* stages = FindStages(presenter.Owner(), effect)) Forget(stages->TestRun(), "a trial of an effect");
    else handler = Start(presenter, effect, foe.Place().Position());
    float now = -kFrame;   // an effect that waits for its turn begins at the end of the first frame
    for (const float time : times) {
        // Frames have a fixed length, so the pictures do not hang on the speed of the machine.
        // From the start, .12 takes nine frames and leaves now at 8/60. The clock is not set back
        // between times: one that is earlier than now runs no frame and shows the moment already
        // reached.
        for (; now < time; now += kFrame) host.Frames.RunFrame(kFrame);
        worldPainter.Draw(strip.Phone(), host.Frames.Time());
        host.Ui().Draw(painter, strip.Phone());
        strip.Add();
    }
    if (handler) handler->Dispose();
}

}   // namespace view
