#pragma once
#include <map>
#include <memory>

#include "platform/animator/Animator.h"

namespace platform {

class UserInterface;

/// Moves the objects below its own, by their names, with the clips of one file: what opens, pulses and flies on a
/// screen. The name of its own object serves too. Positions are those between the anchors (see RectTransform).
class ClipAnimator final : public Animator {
public:
    ClipAnimator(AnimationLibrary& library, UserInterface& ui);
    ~ClipAnimator() override;

protected:
    const ClipTimes* FindClip(std::string_view name) override;
    void StartClip(const ClipTimes& clip) override;
    void Advance(float seconds, float speed) override;
    ClipClock& Clock() override { return _player.Clock(); }
    void ResetBody() override;
    void UseClips(const std::string& set) override;

private:
    class Target;
    IClipTarget* FindTarget(std::string_view name);

    UserInterface& _ui;
    ClipName _clips;   // the file
    std::map<std::string, std::unique_ptr<Target>, std::less<>> _targets;
    ClipPlayer _player;

    BOOST_DESCRIBE_CLASS(ClipAnimator, (Animator), (), (), (_clips))
};

}   // namespace platform
