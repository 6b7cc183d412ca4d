/*
 * Offers a row of packs and ends once one of them is bought or the player closes it.
 */
#include "screens/shop/CardPackPromotionScreen.h"

#include "engine/ui/Controls.h"

namespace screens {

void CardPackPromotionScreenPresenter::Show() {
    engine::ShowItems(View().Packs, _constants.Values().ShopCardPacksIds, [this](WareView& view, const auto& id) {
        const auto pack = _offers.GetOfferModel(id);
        view.Show(pack, true, _texts);   // it is free
        engine::OnClickForeach(
            *view.Button, [this, pack] { return Buy(pack); }, VisibilityCt());
    });
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
}

Task<> CardPackPromotionScreenPresenter::Buy(meta::OfferModel shown) {
    // Buy gives false when the player backs out or the purchase fails, so the screen then stays
    // open for another choice.
    if (co_await _buyer.Buy(Navigation(), std::move(shown), Ct())) Answer();
}

}   // namespace screens
