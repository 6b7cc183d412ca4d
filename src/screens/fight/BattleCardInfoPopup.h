/*
 * Declares the popup of a card and the presenter that a lesson can steer through
 * battle::IBattleCardInfoPopup. The lesson may block the close button, light an arrow, close the
 * popup or wait for its end.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "looks/CardView.h"
#include "meta/fight/Screens.h"
#include "platform/audio/Audio.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Button.h"

namespace screens {
using namespace base;

class BattleCardInfoPopupScreen final : public engine::ScreenView<BattleCardInfoPopupScreenPresenter> {
public:
    platform::Handle<battle::CardView> CardView;
    platform::Handle<battle::CardAttributesView> AttributesView;   // with their names
    platform::Handle<battle::CardInfoView> CardInfoView;
    platform::Handle<platform::Button> CloseButton;
    platform::Handle<platform::SceneObject> MainEffectArrow, ApArrow;   // the lesson points with them
    // Played on each Show, with the visibility token of the screen.
    platform::SoundName InfoTapEvent;
    BOOST_DESCRIBE_CLASS(BattleCardInfoPopupScreen, (),
                         (CardView, AttributesView, CardInfoView, CloseButton, MainEffectArrow, ApArrow, InfoTapEvent),
                         (), ())
};

/// A card of the hand that the player holds to read it.
class BattleCardInfoPopupScreenPresenter final : public engine::Screen<BattleCardInfoPopupScreen>,
                                                 public virtual battle::IBattleCardInfoPopup {
public:
    // Keeps a reference, so the audio must outlive the presenter.
    explicit BattleCardInfoPopupScreenPresenter(platform::Audio& audio) : _audio(audio) {}
    void Show(Ref<battle::IAbilityCard> card);

    void EnableCloseButton() override { View().CloseButton->SetInteractable(true); }
    // Blocks only the player's tap: HideSelf still closes the popup from code.
    void DisableCloseButton() override { View().CloseButton->SetInteractable(false); }
    void ShowApHint() override { View().ApArrow->SetActive(true); }
    void HideApHint() override { View().ApArrow->SetActive(false); }
    // The arrow of the main effect serves as the damage hint; the two arrows are switched
    // independently.
    void ShowDamageHint() override { View().MainEffectArrow->SetActive(true); }
    void HideDamageHint() override { View().MainEffectArrow->SetActive(false); }
    void HideSelf() override { Answer(); }
    // Completes when the screen exits, so the caller needs nothing but the interface to wait for
    // it.
    Task<> Closed() override;

private:
    platform::Audio& _audio;
};

}   // namespace screens
