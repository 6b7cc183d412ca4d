/*
 * Fills the popup with one card and ties its close button to the answer that ends it.
 */
#include "screens/fight/BattleCardInfoPopup.h"

#include "engine/precedents/PrecedentUtils.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "rules/abilities/IAbilityCard.h"

namespace screens {

void BattleCardInfoPopupScreenPresenter::Show(Ref<battle::IAbilityCard> card) {
    auto& view = View();
    view.CardView->SetAllData(*card);
    view.AttributesView->SetData(card->Stats().EffectAttributes, card->Stats().RarityValue);
    view.CardInfoView->SetData(*card);
    _audio.Play(view.InfoTapEvent, VisibilityCt());
    // Puts the arrows and the button into their plain state, whatever an earlier lesson left, so a
    // lesson must change them after Show.
    HideApHint();
    HideDamageHint();
    EnableCloseButton();
    engine::OnClickForeach(
        *view.CloseButton, [this] { HideSelf(); }, VisibilityCt());
}

Task<> BattleCardInfoPopupScreenPresenter::Closed() { co_await engine::WaitExitAsync(Ref<engine::IPrecedent>(this)); }

}   // namespace screens
