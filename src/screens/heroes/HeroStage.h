#pragma once
#include "platform/input/PointerEvents.h"
#include "platform/scene/Component.h"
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
class HeroStage final : public platform::Component,
                        public platform::IDragBegin,
                        public platform::IDrag {
public:
    explicit HeroStage(battle::UnitLooks& looks) : _looks(looks) {}

    void SetHero(const meta::SkinModel& skin);

    bool OnDragBegin(const platform::PointerEvent&) override { return true; }
    void OnDrag(const platform::PointerEvent& event) override;

private:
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
