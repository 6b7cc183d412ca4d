#pragma once
#include "meta/lobby/IMetaGameplay.h"
#include "screens/heroes/HeroStage.h"
#include "screens/heroes/SkillIcons.h"

namespace screens {

class HeroScreen final : public engine::ScreenView<HeroScreenPresenter> {
public:
    platform::Handle<platform::LocalizedText> HeroName;
    platform::Handle<HeroStage> Stage;
    platform::Handle<SkillIcons> Skills;
    platform::Handle<platform::Button> EditHeroButton;
    BOOST_DESCRIBE_CLASS(HeroScreen, (), (HeroName, Stage, Skills, EditHeroButton), (), ())
};

/// The lobby's tab with the chosen hero.
class HeroScreenPresenter final : public engine::Screen<HeroScreen>, public virtual meta::IMetaFocusableScreen {
public:
    explicit HeroScreenPresenter(meta::IHeroService& heroService) : _heroService(heroService) {}
    void Show();

    platform::SceneObject& UiRect() override { return View().Owner(); }
    Task<> Focus(meta::TabFocus) override;
    void UnFocus() override { Unbind(); }

    /// Shows the chosen hero, with skills that can be asked about until `Unbind`.
    void Bind();
    void Unbind();

private:
    Task<> OpenHeroEditScreen();

    meta::IHeroService& _heroService;
};

}   // namespace screens
