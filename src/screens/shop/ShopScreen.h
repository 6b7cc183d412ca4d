#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/shop/Screens.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ScrollView.h"
#include "screens/shop/WareView.h"

namespace meta {
class BoosterService;
class ICurrencyPackService;
class IConstantBalanceService;
class IOfferMetaService;
}   // namespace meta
namespace platform {
class IDevice;
}

namespace screens {
using namespace base;

class ShopScreen final : public engine::ScreenView<ShopScreenPresenter> {
public:
    platform::Handle<platform::ScrollView> Scroll;
    std::vector<platform::Handle<WareView>> CardPacks, Boosters, SoftPacks, HardPacks;
    platform::Handle<platform::SceneObject> CardPacksPlace, BoostersPlace, SoftPlace, HardPlace;   // their headings
    platform::Handle<platform::CanvasGroup> CanvasGroup;
    BOOST_DESCRIBE_CLASS(ShopScreen, (),
                         (Scroll, CardPacks, Boosters, SoftPacks, HardPacks, CardPacksPlace, BoostersPlace, SoftPlace,
                          HardPlace, CanvasGroup),
                         (), ())
};

/// The lobby's first tab.
class ShopScreenPresenter final : public engine::Screen<ShopScreen>, public virtual meta::IMetaFocusableScreen {
public:
    ShopScreenPresenter(meta::BoosterService& boosters, meta::ICurrencyPackService& packs,
                        const meta::IConstantBalanceService& constants, meta::IOfferMetaService& offers,
                        platform::IDevice& device, WareTexts& texts)
        : _boosters(boosters), _packs(packs), _constants(constants), _offers(offers), _device(device), _texts(texts) {}
    void Show();
    void Hide() { _onPrices.Remove(); }

    platform::SceneObject& UiRect() override { return View().Owner(); }
    Task<> Focus(meta::TabFocus focus) override;
    void UnFocus() override { View().CanvasGroup->SetInteractable(false); }

private:
    using BoosterViews = std::vector<platform::Handle<WareView>>;
    void UpdatePrices();
    void BindBoosters(const BoosterViews& views, const std::vector<std::string>& ids);
    void BindPacks(const BoosterViews& views, const std::vector<Ref<meta::CurrencyPackModel>>& packs);
    Task<> Buy(Ref<meta::BoosterModel> booster);
    Task<> Buy(Ref<meta::CurrencyPackModel> pack);

    meta::BoosterService& _boosters;
    meta::ICurrencyPackService& _packs;
    const meta::IConstantBalanceService& _constants;
    meta::IOfferMetaService& _offers;
    platform::IDevice& _device;
    WareTexts& _texts;
    Subscription _onPrices;
};

}   // namespace screens
