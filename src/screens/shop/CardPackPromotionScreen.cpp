#include "screens/shop/CardPackPromotionScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void CardPackPromotionScreenPresenter::Show() {
    const auto& ids = _constants.Values().ShopCardPacksIds;
    const auto& views = View().Packs;
    for (std::size_t i = 0; i < views.size(); ++i) {
        views[i]->Owner().SetActive(i < ids.size());
        if (i >= ids.size()) continue;
        const auto pack = _offers.GetOfferModel(ids[i]);
        views[i]->Show(pack, _texts);
        engine::OnClickForeach(
            *views[i]->Button, [this, pack] { return Buy(pack); }, VisibilityCt());
    }
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
}

Task<> CardPackPromotionScreenPresenter::Buy(meta::OfferModel shown) {
    if (co_await _buyer.Buy(Navigation(), std::move(shown), Ct())) Answer();
}

}   // namespace screens
