/*
 * Connects the SceneCamera on the same object to the world, the surface and the overlay, and keeps
 * its picture up to date. OnEnable hands the camera over, subscribes to size changes and fits
 * once; OnDisable ends the subscription and any nudge. A nudge is a coroutine that rewrites one
 * offset in the picture, step by step.
 */
#include "stage/view/scene/BoardCamera.h"

#include "engine/runtime/AsyncUpdate.h"
#include "platform/input/BoxCollider.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneCamera.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"
#include "stage/view/effects/WorldOverlay.h"

namespace battle {

BoardCamera::BoardCamera(platform::World& world, platform::SceneSurface& surface, WorldOverlay& overlay,
                         platform::UserInterface& ui)
    : _world(world), _surface(surface), _overlay(overlay), _ui(ui) {}

void BoardCamera::OnEnable() {
    auto* camera = Owner().Get<platform::SceneCamera>();
    if (!camera) throw std::logic_error("A BoardCamera needs a SceneCamera beside it");
    _world.SetCamera(camera);
    _surface.SetCamera(camera);
    _overlay.SetCamera(camera);
    _onResized = _ui.Resized.Subscribe([this] { Fit(); });
    Fit();
}

void BoardCamera::OnDisable() {
    _onResized.Remove();
    _nudge.Cancel();
    if (_world.GetCamera() != Owner().Get<platform::SceneCamera>()) return;   // another battle has begun
    _world.SetCamera({});
    _surface.SetCamera({});
    _overlay.SetCamera(nullptr);
}

void BoardCamera::Fit() {
    const glm::ivec2 size = _ui.ScreenPixels();
    if (size.x < 1 || size.y < 1) return;   // a window that is being closed or folded away
    Owner().Get<platform::SceneCamera>()->SetPicture(platform::BattleCamera(size));
}

void BoardCamera::Nudge(const WorldPoint& direction, bool heavy) {
    if (!IsActiveAndEnabled()) return;   // the last blows of a battle that is being left
    const auto* camera = Owner().Get<platform::SceneCamera>();
    const glm::vec3 way(direction.x, 0, direction.z);
    // A blow straight down or without direction has no way along the floor, and normalising a zero
    // vector would divide by zero.
    if (glm::length(way) == 0) return;
    // Only the direction counts, not the length: (3, 0, 4) becomes (0.6, 0, 0.8), and a light
    // nudge then moves (0.036, 0, 0.048) tiles.
    const glm::vec3 to = glm::normalize(way) * (heavy ? _heavyNudgeWay : _nudgeWay);
    // The nudge before is stopped so that two do not write the offset in turn; the new one needs a
    // fresh source, as a cancelled one stays cancelled.
    _nudge.Cancel();
    _nudge = CancellationSource();
    ForgetCosmetic(NudgeAsync(glm::vec2(camera->ToPixel(to) - camera->ToPixel({0, 0, 0})), _nudge.Token()),
                   "the camera's nudge");
}

Task<> BoardCamera::NudgeAsync(glm::vec2 pixels, CancellationToken ct) {
    const auto move = [this](glm::vec2 by) {
        auto* camera = Owner().Get<platform::SceneCamera>();
        // The current picture is read at every step, so a Fit in the middle of a nudge is not
        // overwritten by an old size.
        platform::Camera picture = camera->Picture();
        picture.Nudge = glm::ivec2(glm::round(by));
        camera->SetPicture(picture);
    };
    Frames& frames = GetScene().GetFrames();
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        frames, [&](float part) { move(pixels * part); }, _nudgeOut, ct);
    // The square makes the way back fast at first and slow at the end: at half the time a quarter
    // of the offset is left.
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        frames, [&](float part) { move(pixels * (1 - part) * (1 - part)); }, _nudgeBack, ct);
}

}   // namespace battle
