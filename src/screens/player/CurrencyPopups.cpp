/*
 * Runs two popups for a player who is short of currency. The first only turns its two buttons into
 * a yes or no for whoever asked. The second sells packs: Show wires the buttons, a tap goes
 * through Buy, and the popup closes itself once the balance covers the price given to Show. Until
 * then UpdateView recomputes the missing amount after each purchase and each price change.
 */
#include "screens/player/CurrencyPopups.h"

#include <algorithm>

#include "engine/ui/Controls.h"
#include "meta/player/Currency.h"
#include "meta/shop/InApp.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "screens/shop/Paying.h"

namespace screens {

void LackOfCurrencyScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().OkButton, [this] { Answer(false); }, VisibilityCt());
    engine::OnClickForeach(
        *View().ShopButton, [this] { Answer(true); }, VisibilityCt());
}

void HardOfferScreenPresenter::Show(int price) {
    _price = price;
    const auto& packs = _packs.Hard();
    // Stops at the shorter list: with 4 slots and 6 packs only the first 4 packs get a button, and
    // a slot without a pack gets no handler.
    for (std::size_t i = 0; i < std::min(View().Packs.size(), packs.size()); ++i) {
        engine::OnClickForeach(
            *View().Packs[i]->Button, [this, pack = packs[i]] { return Buy(pack); }, VisibilityCt());
    }
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
    _onPrices = _packs.EventPriceChange().Subscribe([this] { UpdateView(); });
    UpdateView();
}

void HardOfferScreenPresenter::UpdateView() {
    // With a price of 100 and 30 owned this shows 70; with 120 owned the difference of -20 is
    // raised to 0.
    const int missing = std::max(_price - _currency.Hard().Value(), 0);
    View().Missing->SetText(
        platform::FillNumbered(_formats.GetFormat(meta::CurrencyType::Hard), {std::to_string(missing)}));
    engine::ShowItems(View().Packs, _packs.Hard(),
                      [this](WareView& view, const auto& pack) { view.Show(*pack, _texts); });
}

Task<> HardOfferScreenPresenter::Buy(Ref<meta::CurrencyPackModel> pack) {
    // The order matters: without a network the purchase is not even tried. Either failure leaves
    // the popup open and unchanged.
    if (!co_await RequireNetwork(Navigation(), _device, Ct(), meta::NoInternetScreenType::Standard) ||
        !co_await _packs.TryBuy(pack))
        co_return;
    _audio.Play(kPurseSound);
    // A pack may be too small for the price, so the balance is checked again rather than closing
    // after any purchase. The view may have gone during the waits above, hence HasView.
    if (_currency.CanPay(meta::CurrencyType::Hard, _price)) co_return Answer();
    if (HasView()) UpdateView();
    co_await _frames.DelayAsync(kRestAfterPaying, VisibilityCt(), TimeKind::Unscaled);
}

}   // namespace screens
