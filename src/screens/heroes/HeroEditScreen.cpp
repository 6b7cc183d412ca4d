/*
 * Lets the player look through heroes and skins, and choose or buy what is in view.
 * `_selectedHero` and `_selectedSkin` are what is looked at, which may differ from what the
 * service holds as chosen. Taps on the rows lead to `DisplaySkin` and so to `Update`, which draws
 * rows, price and main button anew from the service. `ChooseOrBuy` changes the service first and
 * then calls `Update` as well.
 */
#include "screens/heroes/HeroEditScreen.h"

#include "engine/ui/Controls.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/audio/Audio.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "screens/heroes/HeroPortrait.h"
#include "screens/shop/Paying.h"

namespace screens {

void HeroItemView::Show(const std::string& picture, bool isAvailable, bool isSelected, bool isChosen) {
    Image->SetSprite(picture);
    Lock->SetActive(!isAvailable);
    Selection->SetActive(isSelected);
    Chosen->SetActive(isChosen);
}

// `_selectedSkin` is read through `_selectedHero`, so the hero has to stay declared before the
// skin in the class.
HeroEditScreenPresenter::HeroEditScreenPresenter(meta::IHeroService& heroService, meta::IMetaGameplay& gameplay,
                                                 const meta::UiFormatConfig& formats,
                                                 const platform::Localization& texts, platform::IDevice& device,
                                                 battle::UnitLooks& looks, platform::Audio& audio, Frames& frames)
    : _heroService(heroService),
      _gameplay(gameplay),
      _formats(formats),
      _texts(texts),
      _device(device),
      _looks(looks),
      _audio(audio),
      _frames(frames),
      _selectedHero(&heroService.CurrentHero()),
      _selectedSkin(&_selectedHero->CurrentSkin()) {}

void HeroEditScreenPresenter::Show() {
    auto& view = View();
    for (std::size_t i = 0; i < view.Heroes.size(); ++i) {
        engine::OnClickForeach(
            *view.Heroes[i]->Button,
            [this, i] {
                // The hero is looked up at the tap, not when the handler is made. A tap on the one
                // in view is ignored, or it would put him back into his current skin.
                if (const auto& hero = _heroService.Heroes().at(i); hero != _selectedHero) DisplayHero(hero);
            },
            VisibilityCt());
    }
    for (std::size_t i = 0; i < view.Skins.size(); ++i) {
        engine::OnClickForeach(
            *view.Skins[i]->Button, [this, i] { SelectSkin(i); }, VisibilityCt());
    }
    // Has to come before `DisplayHero` below: a stage without a session ignores `SetHero`, and the
    // page would open without its hero.
    view.Stage->Bind();
    view.Skills->Bind(Navigation(), VisibilityCt());
    engine::OnClickForeach(
        *view.MainButton, [this] { return ChooseOrBuy(); }, VisibilityCt());   // a second tap is dropped while it pays
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(); }, VisibilityCt());
    DisplayHero(_selectedHero);
}

// The skin in view belongs to the hero in view, so a new hero comes in his own current skin.
// `_selectedHero` is set first because `Update` takes the row of skins from it.
void HeroEditScreenPresenter::DisplayHero(Ref<meta::OwnedHero> hero) {
    _selectedHero = std::move(hero);
    View().HeroName->SetTerm(_selectedHero->Name());
    View().Skills->Show(_selectedHero->Skills());
    DisplaySkin(Ref(&_selectedHero->CurrentSkin()));
}

void HeroEditScreenPresenter::DisplaySkin(Ref<meta::SkinModel> skin) {
    _selectedSkin = std::move(skin);
    View().Stage->SetHero(*_selectedSkin);
    Update();
}

// Looking is choosing when both hero and skin are owned. If one of them is missing, the skin is
// only shown, and the main button offers what has to be bought.
void HeroEditScreenPresenter::SelectSkin(std::size_t index) {
    const auto& skin = _selectedHero->Skins().at(index);
    if (skin == _selectedSkin) return;
    DisplaySkin(skin);
    if (skin->Available() && _selectedHero->Available()) ChooseSkin();
}

void HeroEditScreenPresenter::Bind() {
    engine::ShowItems(View().Heroes, _heroService.Heroes(), [this](auto& item, const auto& hero) {
        item.Show(HeroPortrait(_looks, hero->DefaultSkin()), hero->Available(), hero == _selectedHero, hero->Chosen());
    });
}

void HeroEditScreenPresenter::Update() {
    Bind();
    auto& view = View();
    const auto& skins = _selectedHero->Skins();
    engine::ShowItems(view.Skins, skins, [this](auto& item, const auto& skin) {
        // A skin gets the chosen mark only if it is owned too; the row of heroes shows `Chosen` as
        // it is.
        item.Show(HeroPortrait(_looks, *skin), skin->Available(), skin == _selectedSkin,
                  skin->Chosen() && skin->Available());
    });

    const bool hasHero = _selectedHero->Available(), hasSkin = _selectedSkin->Available();
    // The skin's price goes first. With neither owned the button shows what the skin costs; a tap
    // brings back the hero's current skin, and if that one is owned, the button now shows the
    // price of the hero.
    if (!hasSkin) DisplayCost(*_selectedSkin);
    else if (!hasHero) DisplayCost(*_selectedHero);
    else HideCost();
    const bool isForSale = !hasHero || !hasSkin;
    view.ChooseText->Owner().SetActive(!isForSale);
    // Dead only when all in view is owned and the hero is already chosen. An owned skin needs no
    // button, since `SelectSkin` chooses it at once.
    view.MainButton->SetInteractable(isForSale || !_selectedHero->Chosen());
}

// The handler keeps `item` by reference, so the subscription must not outlive it: `HideCost` and
// `Hide` remove it.
void HeroEditScreenPresenter::DisplayCost(meta::PricedItem& item) {
    View().PriceText->Owner().SetActive(true);
    ShowPrice(item);
    _onCost = item.OnCostChanged().Subscribe([this, &item] { ShowPrice(item); });
}
void HeroEditScreenPresenter::HideCost() {
    _onCost.Remove();
    View().PriceText->Owner().SetActive(false);
}

void HeroEditScreenPresenter::ShowPrice(const meta::PricedItem& item) {
    View().PriceText->SetText(
        platform::FillNumbered(_formats.GetFormat(item.Cost().CostType, _texts), {item.LocalizedCostValue()}));
}

// Choosing and buying

void HeroEditScreenPresenter::ChooseSkin() {
    // Both are chosen, so a tap on an owned skin also brings in a hero who was only being looked
    // at. `SelectSkin` has checked that both are available.
    _heroService.ChooseSkin(*_selectedSkin);
    _heroService.ChooseHero(*_selectedHero);
    Update();
}

// One tap does one thing: goes back to the hero's own skin, buys the hero, buys the skin, or just
// chooses the hero. `hero` and `skin` stay fixed over the waits, while the selected ones may
// change.
Task<> HeroEditScreenPresenter::ChooseOrBuy() {
    const auto hero = _selectedHero;   // the player may look at another one meanwhile
    const auto skin = _selectedSkin;
    if (!hero->Available() && !skin->Available()) {
        // Nobody is there to wear it. The hero comes first, in his own clothes, and a second tap was not meant for him:
        // he costs far more, so there is time to see it.
        constexpr float kRest = 1.5f;
        DisplaySkin(Ref(&hero->CurrentSkin()));
        View().Price->Play("Beat");
        // Waiting here keeps the tap unfinished for 1.5 seconds, and that is what drops the next
        // one.
        co_return co_await _frames.DelayAsync(kRest, Ct(), TimeKind::Unscaled);
    }
    // Takes a hero or a skin. This lambda is a coroutine and finds `this` in the lambda object, so
    // `buy` has to live until its task has ended; awaiting it in this function sees to that.
    const auto buy = [this](auto item) -> Task<meta::HeroPurchase> {
        const auto toCoins = [this] {
            // The editor is closed before the lobby turns to the shop.
            Answer();
            _gameplay.SwitchToShop(meta::CurrencyType::Soft);
        };
        // A purchase that was not prepared comes back as an empty `HeroPurchase`, which the caller
        // treats as not paid.
        if (!co_await PrepareForBuy(Navigation(), _device, *item, toCoins, Ct())) co_return meta::HeroPurchase();
        co_return co_await _heroService.TryPurchase(item);
    };
    meta::HeroPurchase bought;
    if (!hero->Available()) {
        bought = co_await buy(hero);
        if (!bought.Paid) co_return;
    } else if (!skin->Available()) {
        bought = co_await buy(skin);
        if (!bought.Paid) co_return;
        // What was just bought is put on at once, before its hero is chosen below.
        _heroService.ChooseSkin(*skin);
    }
    _heroService.ChooseHero(*hero);
    // The page may have closed during the payment. The service is told in any case; whatever
    // touches the view asks `HasView` first.
    if (HasView()) Update();
    // Nothing was bought if both were owned from the start: `bought` is still empty, and the
    // choice was all there was to do.
    if (!bought.Paid) co_return;
    if (HasView()) _audio.Play(View().BoughtEvent);
    const std::string& id = bought.Reward->Id();
    // Sparks only if the purchase is still in view: whoever buys one hero and has moved on to
    // another by then hears the sound but sees none.
    if (HasView() && (id == _selectedHero->Id() || id == _selectedSkin->Id())) View().Sparks->Play();
    co_await _frames.DelayAsync(kRestAfterPaying, Ct(), TimeKind::Unscaled);
}

}   // namespace screens
