/*
 * Describes the tab bar as a view of parallel lists and a presenter that is steered through an
 * interface. A click only asks the gameplay object for a tab; Focus moves the highlight, and
 * Select tells the offer service that the free offer is seen. Show leaves the input off, so
 * EnableInput has to follow before the bar takes clicks. The lesson's mark on the deck is a state
 * apart from the chosen tab.
 */
#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "engine/ui/UiRenderOnTopSession.h"
#include "engine/ui/Widgets.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/lobby/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"

namespace meta {
class IDeckMetaService;
class IFreeOfferModel;
class IOfferMetaService;
}   // namespace meta

namespace screens {
using namespace base;

class MetaNavigationScreen final : public engine::ScreenView<MetaNavigationScreenPresenter> {
public:
    // One for each tab, in the order of MetaScreenType
    std::vector<platform::Handle<platform::Button>> Tabs;
    // Focus compares each index with the tab's number, so the order must match that of Tabs.
    std::vector<platform::Handle<engine::SceneObjectSwitch>> Switches;   // which tab is open
    platform::Handle<platform::SceneObject> ShopIconBadge, DeckIconBadge;
    // The lesson points at the deck, and darkens everything else
    platform::Handle<platform::SceneObject> Background;
    std::vector<platform::Handle<platform::SceneObject>> DeckMarkers;   // an arrow, and the icon in white
    platform::Handle<platform::Canvas> DeckLayer;
    // Its interactable flag is what EnableInput and DisableInput turn.
    platform::Handle<platform::CanvasGroup> CanvasGroup;
    BOOST_DESCRIBE_CLASS(MetaNavigationScreen, (),
                         (Tabs, Switches, ShopIconBadge, DeckIconBadge, Background, DeckMarkers, DeckLayer,
                          CanvasGroup),
                         (), ())
};

/// The bar with the lobby's five tabs.
class MetaNavigationScreenPresenter final : public engine::Screen<MetaNavigationScreen>,
                                            public virtual meta::IMetaNavigationScreenPresenter {
public:
    MetaNavigationScreenPresenter(meta::IMetaGameplay& gameplay, meta::IOfferMetaService& offerMetaService,
                                  meta::IDeckMetaService& deckService, Frames& frames)
        : _gameplay(gameplay), _offerMetaService(offerMetaService), _deckService(deckService), _frames(frames) {}

    void Show(meta::MetaScreenType selected);

    void EnableInput() override { View().CanvasGroup->SetInteractable(true); }
    void DisableInput() override { View().CanvasGroup->SetInteractable(false); }
    // Leaves the highlight alone; for a tab other than the shop it does nothing.
    void Select(meta::MetaScreenType tab) override;
    void Focus(meta::MetaScreenType tab) override;
    void ShowDeckMarkerButton() override { Mark(true); }
    void HideMarker() override { Mark(false); }

private:
    void Mark(bool isMarked);
    void UpdateBadges();
    // Asks the service anew on each call instead of keeping a reference.
    meta::IFreeOfferModel& FreeOffer() const;

    meta::IMetaGameplay& _gameplay;
    meta::IOfferMetaService& _offerMetaService;
    meta::IDeckMetaService& _deckService;
    Frames& _frames;
    // Holds DeckLayer on top while the deck is marked; Mark(false) disposes of it.
    engine::UiRenderOnTopSession _deckOnTop;
};

}   // namespace screens
