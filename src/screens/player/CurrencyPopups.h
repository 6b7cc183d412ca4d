/*
 * Declares two popups, each as a view with its handles and a presenter with its behaviour. The
 * first presenter answers a bool to its caller, while the second gives no value, so its caller has
 * to look at the balance afterwards. The pack popup keeps its price and its price subscription
 * between Show and Hide, because purchases and price events arrive in that time.
 */
#pragma once
// What opens when a purse is too light.
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/player/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Text.h"
#include "screens/shop/WareView.h"

namespace meta {
class ICurrencyPackService;
class ICurrencyService;
class UiFormatConfig;
}   // namespace meta
namespace platform {
class Audio;
class IDevice;
}   // namespace platform

namespace screens {
using namespace base;

class LackOfCurrencyScreen final : public engine::ScreenView<LackOfCurrencyScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton, ShopButton;
    BOOST_DESCRIBE_CLASS(LackOfCurrencyScreen, (), (OkButton, ShopButton), (), ())
};
// Answers true when the shop button was pressed and false for the OK button.
class LackOfCurrencyScreenPresenter final : public engine::Screen<LackOfCurrencyScreen, bool> {
public:
    void Show();
};

class HardOfferScreen final : public engine::ScreenView<HardOfferScreenPresenter> {
public:
    platform::Handle<platform::Text> Missing;
    // Slots are matched to the service's packs by position, so their order here is the order on
    // screen.
    std::vector<platform::Handle<WareView>> Packs;
    platform::Handle<platform::Button> CloseButton;
    BOOST_DESCRIBE_CLASS(HardOfferScreen, (), (Missing, Packs, CloseButton), (), ())
};
/// Gems for a price that cannot be paid yet. Closes when it can.
class HardOfferScreenPresenter final : public engine::Screen<HardOfferScreen> {
public:
    // Only references are kept, so everything passed in has to outlive the presenter.
    HardOfferScreenPresenter(meta::ICurrencyService& currency, meta::ICurrencyPackService& packs,
                             platform::IDevice& device, WareTexts& texts, const meta::UiFormatConfig& formats,
                             platform::Audio& audio, Frames& frames)
        : _currency(currency),
          _packs(packs),
          _device(device),
          _texts(texts),
          _formats(formats),
          _audio(audio),
          _frames(frames) {}
    void Show(int price);
    // The price callback writes into the view, so it must not stay subscribed once the popup is
    // hidden.
    void Hide() { _onPrices.Remove(); }

private:
    void UpdateView();
    Task<> Buy(Ref<meta::CurrencyPackModel> pack);

    meta::ICurrencyService& _currency;
    meta::ICurrencyPackService& _packs;
    platform::IDevice& _device;
    WareTexts& _texts;
    const meta::UiFormatConfig& _formats;
    platform::Audio& _audio;
    Frames& _frames;
    // Set first in Show; UpdateView and Buy both measure the balance against it.
    int _price = 0;
    Subscription _onPrices;
};

}   // namespace screens
