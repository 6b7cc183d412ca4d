/*
 * Shows the chosen hero in the lobby and opens the editor for him. `Bind` reads him from the
 * service each time, so it is called again on focus and after the editor. There is one render
 * session for all pages, so the stage is given up before the editor opens and taken back
 * afterwards.
 */
#include "screens/heroes/HeroScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void HeroScreenPresenter::Show() {
    View().Stage->Bind();
    Bind();   // what slides in has its picture already
    View().Skills->Bind(Navigation(), VisibilityCt());
    engine::OnClickForeach(
        *View().EditHeroButton, [this] { return OpenHeroEditScreen(); }, VisibilityCt());
}

Task<> HeroScreenPresenter::Focus(meta::TabFocus) {
    Bind();
    return Task<>::Done();
}

void HeroScreenPresenter::Bind() {
    const meta::OwnedHero& hero = _heroService.CurrentHero();
    View().HeroName->SetTerm(hero.Name());
    View().Stage->SetHero(hero.CurrentSkin());
    View().Skills->Show(hero.Skills());
}
void HeroScreenPresenter::Unbind() {
    if (HasView()) View().Skills->Unbind();
}

Task<> HeroScreenPresenter::OpenHeroEditScreen() {
    // Kept only to compare addresses later.
    const meta::SkinModel* const look = &_heroService.CurrentHero().CurrentSkin();
    View().Stage->Unbind();   // the editor needs it
    const Task<> edited = meta::HeroEditScreen.AskAsync(Navigation(), VisibilityCt());
    // Waits for the end without raising, so that the stage is taken back even after a failure; the
    // last `co_await` then passes that on.
    co_await edited.EndAsync();
    if (!HasView()) co_return;
    if (look != &_heroService.CurrentHero().CurrentSkin()) {   // the last picture would come back for a moment
        View().Stage->Owner().SetActive(false);
        View().Stage->Owner().SetActive(true);
    }
    // Comes after the switch off and on, because `OnDisable` of the stage ends its session.
    View().Stage->Bind();
    Bind();
    co_await edited;
}

}   // namespace screens
