#pragma once
#include <string_view>

#include "stage/view/units/AnimationStatesController.h"

namespace battle {

/// The body of a hero or an enemy. Its animator's controller says which state a name means.
class CharacterAnimationStatesController : public AnimationStatesController {
public:
    /// From now on it moves at the pace that the battle has at this moment; later changes do not reach it.
    void Initialize(ITimeModel& battleTime);

    /// "Attack", "Block", ... A name that the controller lacks is logged, and its handle has ended already.
    PlayingAnimation PlayAsync(std::string_view stateName);
    PlayingAnimation PlayDamageAsync();   // joins a hit that it is still taking
    PlayingAnimation PlayDeathAsync();    // and stays down

    void SetMove(bool on) { SetFlag("Move", on); }
    void SetStun(bool on) { SetFlag("Stun", on); }
    void SetRoll(bool on) { SetFlag("Roll", on); }
    void SetSpin(bool on) { SetFlag("Spin", on); }
    void SetAim(bool on) { SetFlag("Aim", on); }
    void SetFastMove(bool on) { SetFlag("FastMove", on); }

    /// Sinks something into the floor. Who died by his own hand waits a little first.
    Task<> HideDownAsync(platform::Handle<platform::SceneObject> object, CancellationToken ct, bool selfDeath);

private:
    int GetIndex(std::string_view stateName) const;   // 0: there is none
    PlayingAnimation Play(std::string_view stateName, AtEnd atEnd, IfSame ifSame);
    void SetFlag(const char* name, bool on);
    Task<> TakePace(CancellationToken ct);

    float _moveDownSelfDeathTimeout = 0, _moveDownDuration = 0.5f;
    float _moveDownDistance = 5;
    ITimeModel* _battleTime = nullptr;
    CancellationSource _binding;

    BOOST_DESCRIBE_CLASS(CharacterAnimationStatesController, (AnimationStatesController), (), (),
                         (_moveDownSelfDeathTimeout, _moveDownDuration, _moveDownDistance))
};

}   // namespace battle
