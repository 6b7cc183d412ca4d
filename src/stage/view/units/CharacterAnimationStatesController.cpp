/*
 * Translates state names into indexes of the animator's controller and plays them through the base
 * class, which queues them. It also sets the animator's speed and sinks objects into the floor.
 * Names are looked up at each request, so they follow a change of controller. Initialize has to
 * come before HideDownAsync, which reads _battleTime.
 */
#include "stage/view/units/CharacterAnimationStatesController.h"

#include <fmt/format.h>

#include "base/log/EngineLog.h"
#include "engine/runtime/AsyncUpdate.h"
#include "platform/animator/Animator.h"
#include "platform/scene/Scene.h"
#include "rules/ITimeModel.h"

namespace battle {

void CharacterAnimationStatesController::Initialize(ITimeModel& battleTime) {
    _battleTime = &battleTime;
    // Cancels a pace still awaited from an earlier call, so that it cannot set the speed after the
    // new one.
    _binding.Cancel();
    _binding = CancellationSource();
    Forget(TakePace(_binding.Token()), "the pace of a unit");
}

/// Who comes in during a pause takes the pace that follows: at a speed of 0 he would never end his first action.
Task<> CharacterAnimationStatesController::TakePace(CancellationToken ct) {
    const float pace = co_await _battleTime->RunningTimeScaleAsync(ct);
    GetAnimator().SetSpeed(pace);
}

int CharacterAnimationStatesController::GetIndex(std::string_view stateName) const {
    const auto* controller = GetAnimator().Controller();
    // A missing controller counts as an unknown name. 0 can mean "none" because it is the index of
    // rest, not of an action.
    const int index = controller ? controller->IndexOf(stateName) : 0;
    if (index == 0) EngineLog::Error("Unknown state name: " + std::string(stateName));
    return index;
}

PlayingAnimation CharacterAnimationStatesController::Play(std::string_view stateName, AtEnd atEnd, IfSame ifSame) {
    const int index = GetIndex(stateName);
    // An unknown name does not queue: its ended handle is returned even while another state plays.
    return index ? PlayStateAsync(index, atEnd, ifSame) : PlayingAnimation::FromResult(EmptyHandle());
}

PlayingAnimation CharacterAnimationStatesController::PlayAsync(std::string_view stateName) {
    return Play(stateName, AtEnd::Rest, IfSame::Repeat);
}
PlayingAnimation CharacterAnimationStatesController::PlayDamageAsync() {
    // Hits that land during one reaction share it and its end, rather than lining up one after
    // another.
    return Play("Get Hit", AtEnd::Rest, IfSame::Join);
}
PlayingAnimation CharacterAnimationStatesController::PlayDeathAsync() {
    return Play("Death", AtEnd::Stay, IfSame::Repeat);
}

PlayingAnimation EnemyAnimationStatesController::PlayAdditionalAnimation(int index) {
    return PlayAsync(fmt::format("Additional_{}", index));
}

void CharacterAnimationStatesController::SetFlag(const char* name, bool on) { GetAnimator().SetFlag(name, on); }

Task<> CharacterAnimationStatesController::HideDownAsync(platform::Handle<platform::SceneObject> object,
                                                         CancellationToken ct, bool selfDeath) {
    Frames& frames = GetScene().GetFrames();
    // This wait is in plain seconds; only the sinking below is divided by the pace, so 0.5 s at a
    // pace of 2 takes 0.25 s.
    if (selfDeath) co_await frames.DelayAsync(_moveDownSelfDeathTimeout, ct);
    const float pace = co_await _battleTime->RunningTimeScaleAsync(ct);
    if (!object) co_return;
    const WorldPoint from = object->Place().Position(), down(0, -_moveDownDistance, 0);
    const auto sink = [object, from, down](float share) {
        // Measured from the fixed start, so steps do not add up: half of a distance of 5 is 2.5
        // below it.
        if (object) object->Place().SetPosition(from + down * share);
    };
    co_await engine::AsyncUpdate::ProgressUpdateAsync(frames, sink, _moveDownDuration / pace, ct);
}

}   // namespace battle
