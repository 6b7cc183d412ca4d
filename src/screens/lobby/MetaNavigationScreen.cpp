/*
 * Runs the lobby's tab bar: a click is handed to the gameplay object as a tab to switch to, and
 * the highlight moves only when Focus is called. Show sets the bar up with its input off. It also
 * starts the badge updates, which are bound to the view's visibility.
 */
#include "screens/lobby/MetaNavigationScreen.h"

#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/cards/Collection.h"
#include "meta/shop/Offers.h"

namespace screens {

void MetaNavigationScreenPresenter::Show(meta::MetaScreenType selected) {
    DisableInput();
    Mark(false);
    Focus(selected);
    for (std::size_t i = 0; i < View().Tabs.size(); ++i) {
        // The index is the tab: Tabs[2] switches to the enum value 2.
        const auto tab = static_cast<meta::MetaScreenType>(i);
        engine::OnClickForeach(
            *View().Tabs[i], [this, tab] { _gameplay.SwitchScreen(tab); }, VisibilityCt());
    }
    UpdateBadges();
    Forget(engine::AsyncUpdate::UpdateAsync(
               _frames, [this] { UpdateBadges(); }, VisibilityCt()),
           "the badges of the tabs");
}

void MetaNavigationScreenPresenter::UpdateBadges() {
    View().ShopIconBadge->SetActive(FreeOffer().Available());
    View().DeckIconBadge->SetActive(_deckService.HasChanged());
}

meta::IFreeOfferModel& MetaNavigationScreenPresenter::FreeOffer() const {
    return _offerMetaService.GetOfferModel<meta::IFreeOfferModel>(_offerMetaService.FreeOfferId());
}

void MetaNavigationScreenPresenter::Select(meta::MetaScreenType tab) {
    // An offer that has been shown already is not reported again.
    if (tab == meta::MetaScreenType::Shop && !FreeOffer().Shown())
        _offerMetaService.OnOfferShow(_offerMetaService.FreeOfferId());
}

void MetaNavigationScreenPresenter::Focus(meta::MetaScreenType tab) {
    const auto& switches = View().Switches;
    // Sets every switch, so the tab left behind goes off too.
    for (std::size_t i = 0; i < switches.size(); ++i) switches[i]->SetState(i == static_cast<std::size_t>(tab));
}

void MetaNavigationScreenPresenter::Mark(bool isMarked) {
    View().Background->SetActive(isMarked);
    for (const auto& marker : View().DeckMarkers) marker->SetActive(isMarked);
    // Ends the old session before a new one starts, so marking twice never holds two.
    _deckOnTop.Dispose();
    if (isMarked) _deckOnTop = engine::UiRenderOnTopSession(*View().DeckLayer);
}

}   // namespace screens
