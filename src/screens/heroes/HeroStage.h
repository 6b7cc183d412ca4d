#pragma once
#include "engine/ui/DragController.h"
#include "screens/heroes/HeroStageRender.h"

namespace meta {
class IHeroService;
}

namespace screens {
using namespace base;

/// The hero on a scene of its own, who turns with the finger.
class HeroStage final : public engine::DragController {
public:
    HeroStage(HeroStageRenderService& stages, Frames& frames) : DragController(frames), _stages(stages) {}

    /// From here on he changes and turns, until `Unbind` or the end of the page.
    void Bind();
    void Unbind();
    void SetHero(const meta::SkinModel& skin);

protected:
    void OnEnable() override { Listen(); }
    void OnDisable() override;

private:
    float DoubleClickDuration() const override { return 0; }
    void OnClick(const platform::PointerEvent&) override {}
    void OnDoubleClick(const platform::PointerEvent&) override {}
    void OnBeginDrag(const platform::PointerEvent&) override {}
    void OnDrag(const platform::PointerEvent& event) override;
    void OnEndDrag(const platform::PointerEvent&) override {}

    HeroStageRenderService& _stages;
    Ref<HeroStageRenderSession> _session;
    platform::Handle<platform::Scenery> _scene;
    float _dragRotateSpeed = 0.3f;   // degrees for each pixel that the finger moves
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
