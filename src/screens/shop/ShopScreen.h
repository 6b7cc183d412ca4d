#pragma once
#include <vector>

#include "base/tasks/Frames.h"
#include "engine/ui/Screen.h"
#include "meta/cards/Collection.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/shop/Screens.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ScrollView.h"
#include "screens/shop/OfferBuyer.h"
#include "screens/shop/OfferView.h"
#include "screens/shop/UniqueOfferView.h"
#include "screens/shop/WareView.h"

namespace meta {
class ICurrencyPackService;
class IConstantBalanceService;
class IOfferMetaService;
}   // namespace meta
namespace platform {
class Audio;
class IDevice;
}   // namespace platform

namespace screens {
using namespace base;

class ShopScreen final : public engine::ScreenView<ShopScreenPresenter> {
public:
    platform::Handle<platform::ScrollView> Scroll;
    std::vector<platform::Handle<UniqueOfferView>> DailyCards;
    std::vector<platform::Handle<WareView>> CardPacks, Boosters, SoftPacks, HardPacks;
    platform::Handle<platform::SceneObject> Promotion;   // until the first pack is bought
    platform::Handle<platform::SceneObject> DailyPlace, CardPacksPlace, BoostersPlace, SoftPlace, HardPlace;
    platform::Handle<platform::CanvasGroup> CanvasGroup;
    BOOST_DESCRIBE_CLASS(ShopScreen, (),
                         (Scroll, DailyCards, CardPacks, Boosters, SoftPacks, HardPacks, Promotion, DailyPlace,
                          CardPacksPlace, BoostersPlace, SoftPlace, HardPlace, CanvasGroup),
                         (), ())
};

/// The lobby's first tab.
class ShopScreenPresenter final : public engine::Screen<ShopScreen>, public virtual meta::IMetaFocusableScreen {
public:
    ShopScreenPresenter(meta::ICurrencyPackService& packs, const meta::IConstantBalanceService& constants,
                        meta::IOfferMetaService& offers, platform::IDevice& device, WareTexts& texts, OfferBuyer& buyer,
                        meta::IPlayerCardsService& cards, meta::ICurrencyService& currency,
                        Lazy<meta::IPaymentService> payment, platform::Localization& localization,
                        platform::Audio& audio, Frames& frames)
        : _packs(packs),
          _constants(constants),
          _offers(offers),
          _device(device),
          _texts(texts),
          _buyer(buyer),
          _cards(cards),
          _currency(currency),
          _payment(payment),
          _localization(localization),
          _audio(audio),
          _frames(frames) {}
    void Show();
    void Hide();

    platform::SceneObject& UiRect() override { return View().Owner(); }
    Task<> Focus(meta::TabFocus focus) override;
    void UnFocus() override { View().CanvasGroup->SetInteractable(false); }

private:
    using WareViews = std::vector<platform::Handle<WareView>>;
    void BindOffers();
    void BindBoosters(const WareViews& views, const std::vector<std::string>& ids);
    void BindPacks(const WareViews& views, const std::vector<Ref<meta::CurrencyPackModel>>& packs);
    Task<> FollowOffers();
    void UpdateAll();
    void UpdateOffers();
    void UpdateWares();
    Task<> BuyOffer(meta::OfferModel shown);
    Task<> Buy(meta::OfferModel shown);
    Task<> Buy(Ref<meta::CurrencyPackModel> pack);

    meta::ICurrencyPackService& _packs;
    const meta::IConstantBalanceService& _constants;
    meta::IOfferMetaService& _offers;
    platform::IDevice& _device;
    WareTexts& _texts;
    OfferBuyer& _buyer;
    meta::IPlayerCardsService& _cards;
    meta::ICurrencyService& _currency;
    Lazy<meta::IPaymentService> _payment;
    platform::Localization& _localization;
    platform::Audio& _audio;
    Frames& _frames;
    std::vector<platform::Handle<OfferView>> _offerViews;
    std::vector<meta::OfferModel> _shownCards;   // what stands in the views, and is bought by a touch
    Subscription _onPrices, _onPurse, _onLanguage;
};

}   // namespace screens
