#pragma once
#include "engine/ui/DragController.h"
#include "platform/ui/Scenery.h"

namespace battle {
class UnitLooks;
}
namespace meta {
class IHeroService;
class SkinModel;
}   // namespace meta

namespace screens {
using namespace base;

/// The hero on a scene of its own, who turns with the finger.
class HeroStage final : public engine::DragController {
public:
    HeroStage(battle::UnitLooks& looks, Frames& frames) : DragController(frames), _looks(looks) {}

    void SetHero(const meta::SkinModel& skin);

protected:
    void OnEnable() override { Listen(); }
    void OnDisable() override { Dispose(); }

private:
    float DoubleClickDuration() const override { return 0; }
    void OnClick(const platform::PointerEvent&) override {}
    void OnDoubleClick(const platform::PointerEvent&) override {}
    void OnBeginDrag(const platform::PointerEvent&) override {}
    void OnDrag(const platform::PointerEvent& event) override;
    void OnEndDrag(const platform::PointerEvent&) override {}

    battle::UnitLooks& _looks;
    platform::Handle<platform::Scenery> _scene;
    float _dragRotateSpeed = 0.3f;   // degrees for each pixel that the finger moves
    float _turn = 0;
    BOOST_DESCRIBE_CLASS(HeroStage, (), (), (), (_scene, _dragRotateSpeed))
};

/// Beside a Scenery that shows a `hero`: it is the one whom the player has chosen.
class ChosenHero final : public platform::Component {
public:
    ChosenHero(const meta::IHeroService& heroes, battle::UnitLooks& looks) : _heroes(heroes), _looks(looks) {}
    /// For a page that stays while he is changed.
    void Update();

protected:
    void OnEnable() override { Update(); }

private:
    const meta::IHeroService& _heroes;
    battle::UnitLooks& _looks;
    BOOST_DESCRIBE_CLASS(ChosenHero, (), (), (), ())
};

}   // namespace screens
