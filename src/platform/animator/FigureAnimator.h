#pragma once
#include <memory>

#include "platform/animation/FigurePlayer.h"
#include "platform/animator/Animator.h"
#include "platform/scene/SceneCamera.h"

namespace platform {

/// Moves the joints of a figure. Whoever draws the figure reads `Joints` in the frame's drawing step.
class FigureAnimator final : public Animator {
public:
    explicit FigureAnimator(AnimationLibrary& library) : Animator(library) {}

    const std::string& FigureName() const noexcept { return _figure; }
    void SetFigure(std::string name);

    const JointMatrices& Joints() const noexcept { return _joints; }
    /// For the ribbon of its weapon; none before it has a figure.
    const FigurePlayer* Player() const noexcept { return _player.get(); }

    /// Where a finger comes upon the body as it stands now, or none. Each part counts as the egg that fills its bounds;
    /// what is held in a hand reaches over other tiles and does not count.
    std::optional<glm::vec3> Meet(const SceneRay& ray) const;

protected:
    const ClipTimes* FindClip(std::string_view name) override;
    void StartClip(const ClipTimes& clip) override;
    void Advance(float seconds, float speed) override;
    ClipClock& Clock() override { return _player ? _player->Clock() : _noClock; }
    void ResetBody() override;
    void UseClips(const std::string& set) override;
    void OnCreate() override;

private:
    void PlaceJoints();

    platform::FigureName _figure;
    std::string _set;
    const FigureClips* _clips = nullptr;
    std::unique_ptr<FigurePlayer> _player;
    ClipClock _noClock;
    JointMatrices _joints{};

    BOOST_DESCRIBE_CLASS(FigureAnimator, (Animator), (), (), (_figure))
};

}   // namespace platform
