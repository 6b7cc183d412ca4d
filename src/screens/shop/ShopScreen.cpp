#include "screens/shop/ShopScreen.h"

#include "engine/ui/Controls.h"
#include "meta/shop/InApp.h"
#include "screens/shop/Paying.h"
#include "screens/shop/WareInfoScreen.h"

namespace screens {

void ShopScreenPresenter::Show() {
    const auto& ids = _constants.Values();
    BindBoosters(View().CardPacks, ids.ShopCardPacksIds);
    BindBoosters(View().Boosters, ids.ShopBoosterPacksIds);
    BindOffers();
    BindPacks(View().SoftPacks, _packs.Soft());
    BindPacks(View().HardPacks, _packs.Hard());
    _onPrices = _packs.EventPriceChange().Subscribe([this] { UpdatePrices(); });
    UpdatePrices();
    View().CanvasGroup->SetInteractable(false);   // until it is the chosen tab
}

void ShopScreenPresenter::BindBoosters(const BoosterViews& views, const std::vector<std::string>& ids) {
    engine::ShowItems(views, ids, [this](WareView& view, const std::string& id) {
        engine::OnClickForeach(
            *view.Button, [this, id] { return Buy(_offers.GetOfferModel(id)); }, VisibilityCt());
    });
}

void ShopScreenPresenter::BindPacks(const BoosterViews& views, const std::vector<Ref<meta::CurrencyPackModel>>& packs) {
    engine::ShowItems(views, packs, [this](WareView& view, const auto& pack) {
        engine::OnClickForeach(
            *view.Button, [this, pack] { return Buy(pack); }, VisibilityCt());
    });
}

/// The store tells its prices when it likes.
void ShopScreenPresenter::UpdatePrices() {
    const auto& ids = _constants.Values();
    const auto boosters = [this](const BoosterViews& views, const std::vector<std::string>& shown) {
        for (std::size_t i = 0; i < std::min(views.size(), shown.size()); ++i)
            views[i]->Show(_offers.GetOfferModel(shown[i]), _texts);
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
    for (const auto kind :
         {meta::TimedOffer::MiniSpecial, meta::TimedOffer::Personal, meta::TimedOffer::DailySpecial}) {
        if (_offers.GetOffer(kind).CurrentModel()) _offers.OnOfferSuggested(kind);
    }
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
            view.Scroll->GlideTo(*view.DailyPlace);
            break;
        case None:
            view.Scroll->SetValue(1);
    }
    return Task<>::Done();
}

Task<> ShopScreenPresenter::Buy(meta::OfferModel shown) {
    if (!co_await _buyer.Buy(Navigation(), std::move(shown), Ct())) co_return;
    UpdateOffers();
    UpdatePrices();   // the next pack may be free
}

void ShopScreenPresenter::BindOffers() {
    for (std::size_t i = 0; i < View().Offers.size(); ++i) {
        engine::OnClickForeach(
            *View().Offers[i]->Button, [this, i] { return Buy(_shownOffers.at(i)); }, VisibilityCt());
    }
    for (std::size_t i = 0; i < View().DailyCards.size(); ++i) {
        engine::OnClickForeach(
            *View().DailyCards[i]->Button, [this, i] { return Buy(_shownCards.at(i)); }, VisibilityCt());
    }
    UpdateOffers();
    Forget(FollowOffers(), "the shop's offers");
}

/// Offers come, go and turn over while the shop is open.
Task<> ShopScreenPresenter::FollowOffers() {
    const auto ct = VisibilityCt();
    for (;;) {
        co_await _frames.DelayAsync(1, ct);
        UpdateOffers();
    }
}

void ShopScreenPresenter::UpdateOffers() {
    _shownOffers.clear();
    const auto& views = View().Offers;
    using enum meta::TimedOffer;
    for (const auto kind : {Free, Started, MiniSpecial, Personal, DailySpecial}) {
        auto& offer = _offers.GetOffer(kind);
        auto model = offer.CurrentModel();
        if (!model || _shownOffers.size() == views.size()) continue;
        model->Cost = _offers.GetOfferModel(model->Id()).Cost;   // the next pack may be free
        auto& view = *views[_shownOffers.size()];
        view.Show(*model, _texts);
        view.ShowTime(offer.TimeLeft());
        _shownOffers.push_back(*model);
    }
    for (std::size_t i = 0; i < views.size(); ++i) views[i]->Owner().SetActive(i < _shownOffers.size());

    _shownCards.clear();
    const auto& cards = _offers.DailyCards();
    for (std::size_t i = 0; i < View().DailyCards.size(); ++i) {
        auto& view = *View().DailyCards[i];
        view.Owner().SetActive(i < cards.size());
        if (i >= cards.size()) continue;
        _shownCards.push_back(*cards[i]->CurrentModel());
        view.Show(_shownCards.back(), _cards, _texts);
        view.Countdown->Show(cards[i]->TimeLeft());
    }
}

Task<> ShopScreenPresenter::Buy(Ref<meta::CurrencyPackModel> pack) {
    const WareInfo info{"item:" + pack->Id(), {}, _texts.Amount(*pack), {}, _texts.Price(*pack)};
    if (!co_await meta::WareInfoScreen.AskAsync(Navigation(), Ct(), info)) co_return;
    if (co_await PrepareForBuy(Navigation(), _device, *pack, Ct())) co_await _packs.TryBuy(pack);
}

}   // namespace screens
