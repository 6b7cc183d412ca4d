#include "screens/shop/ShopScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/cards/Screens.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"
#include "screens/shop/Paying.h"
#include "screens/shop/WareInfoScreen.h"

namespace screens {

void ShopScreenPresenter::Show() {
    const auto& ids = _constants.Values();
    BindBoosters(View().CardPacks, ids.ShopCardPacksIds);
    BindBoosters(View().Boosters, ids.ShopBoosterPacksIds);
    BindPacks(View().SoftPacks, _packs.Soft());
    BindPacks(View().HardPacks, _packs.Hard());
    _onPrices = _packs.EventPriceChange().Subscribe([this] { UpdatePrices(); });
    UpdatePrices();
    View().CanvasGroup->SetInteractable(false);   // until it is the chosen tab
}

void ShopScreenPresenter::BindBoosters(const BoosterViews& views, const std::vector<std::string>& ids) {
    for (std::size_t i = 0; i < views.size(); ++i) {
        views[i]->Owner().SetActive(i < ids.size());
        if (i >= ids.size()) continue;
        engine::OnClickForeach(
            *views[i]->Button, [this, booster = Ref(&_boosters.GetBooster(ids[i]))] { return Buy(booster); },
            VisibilityCt());
    }
}

void ShopScreenPresenter::BindPacks(const BoosterViews& views, const std::vector<Ref<meta::CurrencyPackModel>>& packs) {
    for (std::size_t i = 0; i < views.size(); ++i) {
        views[i]->Owner().SetActive(i < packs.size());
        if (i >= packs.size()) continue;
        engine::OnClickForeach(
            *views[i]->Button, [this, pack = packs[i]] { return Buy(pack); }, VisibilityCt());
    }
}

/// The store tells its prices when it likes.
void ShopScreenPresenter::UpdatePrices() {
    const auto& ids = _constants.Values();
    const auto boosters = [this](const BoosterViews& views, const std::vector<std::string>& shown) {
        for (std::size_t i = 0; i < std::min(views.size(), shown.size()); ++i)
            views[i]->Show(_boosters.GetBooster(shown[i]), _texts);
    };
    const auto packs = [this](const BoosterViews& views, const auto& shown) {
        for (std::size_t i = 0; i < std::min(views.size(), shown.size()); ++i) views[i]->Show(*shown[i], _texts);
    };
    boosters(View().CardPacks, ids.ShopCardPacksIds);
    boosters(View().Boosters, ids.ShopBoosterPacksIds);
    packs(View().SoftPacks, _packs.Soft());
    packs(View().HardPacks, _packs.Hard());
}

Task<> ShopScreenPresenter::Focus(meta::TabFocus focus) {
    auto& view = View();
    view.CanvasGroup->SetInteractable(true);
    _offers.OnFreeOfferSeen();
    const auto* anchor = std::get_if<meta::ShopAnchor>(&focus);
    if (!anchor) return Task<>::Done();
    using enum meta::ShopAnchor;
    switch (*anchor) {
        case CardPacks:
            view.Scroll->GlideTo(*view.CardPacksPlace);
            break;
        case Booster:
            view.Scroll->GlideTo(*view.BoostersPlace);
            break;
        case Soft:
            view.Scroll->GlideTo(*view.SoftPlace);
            break;
        case Hard:
            view.Scroll->GlideTo(*view.HardPlace);
            break;
        case Daily:
        case None:
            view.Scroll->SetValue(1);
    }
    return Task<>::Done();
}

Task<> ShopScreenPresenter::Buy(Ref<meta::BoosterModel> booster) {
    const WareInfo info{"item:" + booster->Id(), _texts.Name(*booster), _texts.Amount(*booster), _texts.Lines(*booster),
                        _texts.Price(*booster)};
    if (!co_await meta::WareInfoScreen.AskAsync(Navigation(), Ct(), info)) co_return;
    if (!co_await PrepareForBuy(Navigation(), _device, *booster, Ct())) co_return;
    auto purchase = co_await _boosters.TryPurchase(booster, false);
    if (!purchase.Success) co_return;
    if (purchase.Delivered) purchase.Delivered->TrySetResult(true);
    co_await meta::RewardScreen.AskAsync(Navigation(), Ct(), std::move(purchase.Rewards), meta::RewardGrant::Already,
                                         meta::CardObtaining::Shop);
}

Task<> ShopScreenPresenter::Buy(Ref<meta::CurrencyPackModel> pack) {
    const WareInfo info{"item:" + pack->Id(), {}, _texts.Amount(*pack), {}, _texts.Price(*pack)};
    if (!co_await meta::WareInfoScreen.AskAsync(Navigation(), Ct(), info)) co_return;
    if (co_await PrepareForBuy(Navigation(), _device, *pack, Ct())) co_await _packs.TryBuy(pack);
}

}   // namespace screens
