/*
 * Wires the buttons of the lobby's small popups as each one is shown. A handler does its deed,
 * such as a switch of tab or a visit to the store page, and all but the review button's also
 * answer, which gives the caller its result. The handlers are bound to the view's visibility. Two
 * of the popups first look up their texts by type and throw if there is no entry.
 */
#include "screens/lobby/Popups.h"

#include <algorithm>
#include <stdexcept>

#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/player/Player.h"
#include "meta/player/StorePage.h"
#include "rules/EnumText.h"

namespace screens {

void ChangeDeckPopupPresenter::Show() {
    const auto leadTo = [this](meta::MetaScreenType tab, meta::TabFocus focus) {
        // The inner lambda copies tab and focus, since it runs on a later click, when the
        // arguments of leadTo are gone.
        return [this, tab, focus] {
            Answer();
            _gameplay.SwitchScreen(tab, focus);
        };
    };
    engine::OnClickForeach(*View().ShopButton, leadTo(meta::MetaScreenType::Shop, meta::ShopAnchor::Booster),
                           VisibilityCt());
    engine::OnClickForeach(*View().DeckButton, leadTo(meta::MetaScreenType::Deck, {}), VisibilityCt());
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
}

void HeroPreviewScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().GoToHeroesButton,
        [this] {
            Answer();
            _gameplay.SwitchScreen(meta::MetaScreenType::Hero);
        },
        VisibilityCt());
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
}

void UpdatePopupScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().ShopButton,
        [this] {
            _gameplay.SwitchScreen(meta::MetaScreenType::Shop);
            Answer();
        },
        VisibilityCt());
    for (const auto& button : {View().PlayButton, View().CloseButton}) {
        engine::OnClickForeach(
            *button, [this] { Answer(); }, VisibilityCt());
    }
    // Show doesn't wait for the animation, so the buttons are wired while it still plays.
    base::Forget(StartAnimation(), "the picture of the news");
}

base::Task<> UpdatePopupScreenPresenter::StartAnimation() {
    co_await View().Valley->PlayAsync("NewsIn", VisibilityCt());
    // Comes after NewsIn has been awaited; this one is started and left running.
    View().Valley->Play("NewsOn");
}

void CanUpdatePopupPresenter::Show() {
    engine::OnClickForeach(
        *View().OpenUrlButton,
        [this] {
            _storePage.OpenOn(_device);
            Answer();
        },
        VisibilityCt());
    engine::OnClickForeach(
        *View().ContinueButton, [this] { Answer(); }, VisibilityCt());
}

void CompleteScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
    // Gives no answer, so the popup stays until it is closed with the other button.
    engine::OnClickForeach(
        *View().ReviewButton, [this] { _storePage.OpenOn(_device); }, VisibilityCt());
}

void NoInternetScreenPresenter::Show(meta::NoInternetScreenType type) {
    const auto& configs = View().Configs;
    const auto texts = std::ranges::find(configs, type, &NoInternetScreen::NoInternetScreenConfig::ScreenType);
    // Thrown before a text or a button is touched.
    if (texts == configs.end()) throw std::out_of_range("NoInternetScreen.xml has no texts for this place");
    View().Title->SetTerm(texts->Title);
    View().Description->SetTerm(texts->Description);
    View().CloseButtonText->SetTerm(texts->CloseButtonText);
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
}

const InfoScreen::Page& InfoScreen::GetPage(meta::ScreenType type) const {
    const auto page = std::ranges::find(Pages, type, &Page::ScreenType);
    if (page != Pages.end()) return *page;
    throw std::invalid_argument("There is no " + battle::EnumText(type) + " config");
}

void InfoScreenPresenter::Show(meta::ScreenType type) {
    const auto& page = View().GetPage(type);
    const bool isLegend = type == meta::ScreenType::LegendScreen;
    View().Title->SetTerm(page.TitleText);
    // Info and Legend share the page: exactly one of them is set active.
    View().Info->Owner().SetActive(!isLegend);
    View().Legend->SetActive(isLegend);
    // Show gives these two no click handler; the flag just tells the kind of page.
    View().ScreenButton->SetInteractable(!isLegend);
    View().LegendScreenButton->SetInteractable(isLegend);
    // The legend page needs no InfoText, and it is not reported as an opened screen.
    if (!isLegend) {
        View().Info->SetTerm(page.InfoText);
        _screenInfo.ScreenOpened(type);
    }
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
}

}   // namespace screens
