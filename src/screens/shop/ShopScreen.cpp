#include "screens/shop/ShopScreen.h"

#include "engine/ui/Controls.h"
#include "meta/shop/InApp.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/audio/Audio.h"
#include "screens/shop/Paying.h"
#include "screens/shop/WareInfoScreen.h"

namespace screens {

void ShopScreenPresenter::Show() {
    const auto& ids = _constants.Values();
    BindOffers();
    BindBoosters(View().CardPacks, ids.ShopCardPacksIds);
    BindBoosters(View().Boosters, ids.ShopBoosterPacksIds);
    BindPacks(View().SoftPacks, _packs.Soft());
    BindPacks(View().HardPacks, _packs.Hard());
    _onPrices = _packs.EventPriceChange().Subscribe([this] { UpdateAll(); });
    _onPurse = _currency.EventCurrencyChanged().Subscribe([this](const meta::CurrencyChangeParams&) { UpdateAll(); });
    _onLanguage = _localization.Changed.Subscribe([this] { UpdateAll(); });
    UpdateAll();
    Forget(FollowOffers(), "the shop's offers");
    View().CanvasGroup->SetInteractable(false);   // until it is the chosen tab
}

void ShopScreenPresenter::Hide() {
    _onPrices.Remove();
    _onPurse.Remove();
    _onLanguage.Remove();
}

void ShopScreenPresenter::BindOffers() {
    _offerViews = OfferView::AllOf(View().Owner());
    for (const auto& offer : _offerViews) {
        engine::OnClickForeach(
            *offer->Button, [this, &offer = *offer] { return BuyOffer(*offer.Shown()); }, VisibilityCt());
    }
    for (std::size_t i = 0; i < View().DailyCards.size(); ++i) {
        engine::OnClickForeach(
            *View().DailyCards[i]->Button, [this, i] { return Buy(_shownCards.at(i)); }, VisibilityCt());
    }
}

void ShopScreenPresenter::BindBoosters(const WareViews& views, const std::vector<std::string>& ids) {
    engine::ShowItems(views, ids, [this](WareView& view, const std::string& id) {
        engine::OnClickForeach(
            *view.Button, [this, id] { return Buy(_offers.GetOfferModel(id)); }, VisibilityCt());
    });
}

void ShopScreenPresenter::BindPacks(const WareViews& views, const std::vector<Ref<meta::CurrencyPackModel>>& packs) {
    engine::ShowItems(views, packs, [this](WareView& view, const auto& pack) {
        engine::OnClickForeach(
            *view.Button, [this, pack] { return Buy(pack); }, VisibilityCt());
    });
}

// What is on sale

/// Offers come, go and turn over while the shop is open.
Task<> ShopScreenPresenter::FollowOffers() {
    const auto ct = VisibilityCt();
    for (;;) {
        co_await _frames.DelayAsync(meta::kClockPeriod, ct);
        if (View().CanvasGroup->IsInteractable()) UpdateOffers();   // else another tab is seen
    }
}

void ShopScreenPresenter::UpdateAll() {
    UpdateOffers();
    UpdateWares();
}

void ShopScreenPresenter::UpdateOffers() {
    for (const auto& view : _offerViews) view->Show(_offers, _texts);

    auto ids = _constants.Values().DailyUniqueOfferIds;
    ids.push_back(_offers.UniqueOfferId());
    _shownCards.clear();
    engine::ShowItems(View().DailyCards, ids, [this](UniqueOfferView& view, const std::string& id) {
        const auto& shown = _shownCards.emplace_back(_offers.GetOfferModel(id));
        view.Show(shown, _payment->CanPay(shown.Cost), _cards, _texts);
    });
}

void ShopScreenPresenter::UpdateWares() {
    const auto& ids = _constants.Values();
    const auto boosters = [this](const WareViews& views, const std::vector<std::string>& shown) {
        engine::ShowItems(views, shown, [this](WareView& view, const std::string& id) {
            const auto offer = _offers.GetOfferModel(id);
            view.Show(offer, _payment->CanPay(offer.Cost), _texts);
        });
    };
    const auto packs = [this](const WareViews& views, const auto& shown) {
        engine::ShowItems(views, shown, [this](WareView& view, const auto& pack) { view.Show(*pack, _texts); });
    };
    boosters(View().CardPacks, ids.ShopCardPacksIds);
    boosters(View().Boosters, ids.ShopBoosterPacksIds);
    packs(View().SoftPacks, _packs.Soft());
    packs(View().HardPacks, _packs.Hard());
    View().Promotion->SetActive(_offers.PacksPurchasedCount() < 1);
}

Task<> ShopScreenPresenter::Focus(meta::TabFocus focus) {
    auto& view = View();
    view.CanvasGroup->SetInteractable(true);
    UpdateAll();
    for (const auto& offer : _offerViews) {
        if (offer->Shown()) _offers.OnOfferShow(offer->Shown()->Id());
    }
    const auto* anchor = std::get_if<meta::ShopAnchor>(&focus);
    using enum meta::ShopAnchor;
    switch (anchor ? *anchor : None) {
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
            view.Scroll->GlideTo(*view.DailyPlace);
            break;
        case None:
            view.Scroll->SetValue(1);
    }
    return Task<>::Done();
}

// Purchases

Task<> ShopScreenPresenter::BuyOffer(meta::OfferModel shown) {
    const auto toCoins = [this] { Forget(Focus(meta::ShopAnchor::Soft), "the way to the coins"); };
    if (co_await _buyer.BuyAtOnce(Navigation(), std::move(shown), toCoins, Ct())) UpdateAll();
}

Task<> ShopScreenPresenter::Buy(meta::OfferModel shown) {
    if (co_await _buyer.Buy(Navigation(), std::move(shown), Ct())) UpdateAll();   // the next pack may be free
}

Task<> ShopScreenPresenter::Buy(Ref<meta::CurrencyPackModel> pack) {
    if (pack->Cost().CostType == meta::CostType::InApp && !co_await RequireNetwork(Navigation(), _device, Ct()))
        co_return;
    auto info = _texts.Info(*pack);
    info.CanPay = pack->CanPay();
    if (!co_await meta::WareInfoScreen.AskAsync(Navigation(), Ct(), std::move(info))) co_return;
    if (co_await _packs.TryBuy(pack)) _audio.Play(kPurseSound);
}

}   // namespace screens
