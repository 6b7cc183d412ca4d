/*
 * Shows a knight in a room, walks him to where the floor is tapped and lets him strike at a
 * button. The view keeps the camera fitted to the screen, while the presenter turns taps into
 * walks and opens the button's screen over the room. Both actions share `_way`, the cancellation
 * of the current walk: a new tap or a blow cancels it first, so two walks never pull at the body
 * together.
 */
#include "app/guardroom/Guardroom.h"

#include "engine/runtime/Cancel.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/ScreenUtils.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/audio/Audio.h"
#include "platform/input/BoxCollider.h"
#include "platform/input/PointerStreams.h"
#include "platform/scene/SceneCamera.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"

namespace app {

constexpr engine::ScreenOf<GuardroomScreenPresenter, void(base::Ref<GuardroomPresenter>)> kScreen;
constexpr float kPace = 3;   // tiles in a second
constexpr const char* kWalking = "Move";

// ---- What is seen

void Guardroom::OnCreate() {
    _surface.SetCamera(_camera);
    _world.SetCamera(_camera);
    _onResized = _ui.Resized.Subscribe([this] { Look(); });
    // The subscription tells only of later changes, so the first picture is set by hand.
    Look();
}

void Guardroom::Look() { _camera->SetPicture(platform::BattleCamera(_ui.ScreenPixels())); }

// ---- What happens

void GuardroomPresenter::Entry() {
    Guardroom& room = *View();
    _audio.Play("event:/Ambience/cave", Ct());
    _onMoment = room.Knight->MomentReached.Subscribe([this](const std::string& moment) {
        if (moment == "Cast") _audio.Play("event:/Combat/Abilities/sword_swing");
    });
    Forget(ForEachChange(
               room.Floor->Click,
               [this](const platform::PointerEvent& tap) {
                   _audio.Play("event:/UI/battle_tap");
                   engine::TryCancelDisposeNull(_way);
                   // Linked to the presenter's own token, so the walk ends with the room as well
                   // as with the next tap.
                   _way.emplace(Ct());
                   Forget(WalkAsync(tap.WorldPoint, _way->Token()), "the knight's way");
               },
               Ct()),
           "taps on the floor");
    kScreen.Open(Navigation(), Ct(), base::Ref(this));
}

base::Task<> GuardroomPresenter::WalkAsync(glm::vec3 to, base::CancellationToken ct) {
    const platform::Handle<platform::FigureAnimator> knight = View()->Knight;
    platform::SceneObject& body = knight->Owner();
    // The target takes the body's height, which keeps both the walk and the look level.
    to.y = body.Place().Position().y;
    body.Place().LookAlong(to - body.Place().Position());
    knight->SetFlag(kWalking, true);
    co_await _tweens.MoveAtSpeed(body, to, kPace, ct);
    // The figure may have gone during the wait, hence the test of the handle.
    if (knight) knight->SetFlag(kWalking, false);
}

base::Task<> GuardroomPresenter::StrikeAsync() {
    engine::TryCancelDisposeNull(_way);
    platform::FigureAnimator& knight = *View()->Knight;
    // Clears the flag before the blow instead of leaving that to the broken walk.
    knight.SetFlag(kWalking, false);
    co_await knight.PlayAsync("Attack", Ct());
}

void GuardroomScreenPresenter::Show(base::Ref<GuardroomPresenter> room) {
    engine::OnClickForeach(
        *View().Strike, [room] { return room->StrikeAsync(); }, VisibilityCt());
}

}   // namespace app
