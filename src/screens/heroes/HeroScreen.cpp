#include "screens/heroes/HeroScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void HeroScreenPresenter::Show() {
    DisplayHero();   // what slides in has its picture already
    View().Skills->Bind(Navigation(), VisibilityCt());
    engine::OnClickForeach(
        *View().EditHeroButton, [this] { return OpenHeroEditScreen(); }, VisibilityCt());
}

Task<> HeroScreenPresenter::Focus(meta::TabFocus) {
    DisplayHero();
    return Task<>::Done();
}

void HeroScreenPresenter::DisplayHero() {
    const meta::OwnedHero& hero = _heroService.CurrentHero();
    View().HeroName->SetTerm(hero.Name());
    View().Stage->SetHero(hero.CurrentSkin());
    View().Skills->Show(hero.Skills());
}

Task<> HeroScreenPresenter::OpenHeroEditScreen() {
    co_await meta::HeroEditScreen.AskAsync(Navigation(), VisibilityCt());
    if (HasView()) DisplayHero();
}

}   // namespace screens
