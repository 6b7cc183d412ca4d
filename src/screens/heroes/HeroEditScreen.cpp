#include "screens/heroes/HeroEditScreen.h"

#include "battle/view/units/UnitLooks.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "screens/shop/Paying.h"

namespace screens {

void HeroItemView::Show(const std::string& picture, bool isAvailable, bool isSelected, bool isChosen) {
    Image->SetSprite(picture);
    Lock->SetActive(!isAvailable);
    Selection->SetActive(isSelected);
    Chosen->SetActive(isChosen);
}

HeroEditScreenPresenter::HeroEditScreenPresenter(meta::IHeroService& heroService, const meta::UiFormatConfig& formats,
                                                 const platform::Localization& texts, platform::IDevice& device,
                                                 battle::UnitLooks& looks)
    : _heroService(heroService),
      _formats(formats),
      _texts(texts),
      _device(device),
      _looks(looks),
      _selectedHero(&heroService.CurrentHero()),
      _selectedSkin(&_selectedHero->CurrentSkin()) {}

void HeroEditScreenPresenter::Show() {
    auto& view = View();
    for (std::size_t i = 0; i < view.Heroes.size(); ++i) {
        engine::OnClickForeach(
            *view.Heroes[i]->Button,
            [this, i] {
                if (const auto& hero = _heroService.Heroes().at(i); hero != _selectedHero) DisplayHero(hero);
            },
            VisibilityCt());
    }
    for (std::size_t i = 0; i < view.Skins.size(); ++i) {
        engine::OnClickForeach(
            *view.Skins[i]->Button, [this, i] { SelectSkin(i); }, VisibilityCt());
    }
    view.Skills->Bind(Navigation(), VisibilityCt());
    engine::OnClickForeach(
        *view.MainButton, [this] { return ChooseOrBuy(); }, VisibilityCt());   // a second tap is dropped while it pays
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(); }, VisibilityCt());
    DisplayHero(_selectedHero);
}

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

void HeroEditScreenPresenter::SelectSkin(std::size_t index) {
    const auto& skin = _selectedHero->Skins().at(index);
    if (skin == _selectedSkin) return;
    DisplaySkin(skin);
    if (skin->Available() && _selectedHero->Available()) ChooseSkin();
}

std::string HeroEditScreenPresenter::PictureOf(const meta::SkinModel& skin) const {
    return "portrait:" + _looks.Hero({skin.Hero().Id(), skin.Id()}).Figure;
}

void HeroEditScreenPresenter::Update() {
    auto& view = View();
    const auto& heroes = _heroService.Heroes();
    for (std::size_t i = 0; i < view.Heroes.size(); ++i) {
        view.Heroes[i]->Owner().SetActive(i < heroes.size());
        if (i >= heroes.size()) continue;
        view.Heroes[i]->Show(PictureOf(heroes[i]->DefaultSkin()), heroes[i]->Available(), heroes[i] == _selectedHero,
                             heroes[i]->Chosen());
    }
    const auto& skins = _selectedHero->Skins();
    for (std::size_t i = 0; i < view.Skins.size(); ++i) {
        view.Skins[i]->Owner().SetActive(i < skins.size());
        if (i >= skins.size()) continue;
        view.Skins[i]->Show(PictureOf(*skins[i]), skins[i]->Available(), skins[i] == _selectedSkin,
                            skins[i]->Chosen() && skins[i]->Available());
    }

    // The hero comes first: without him there is nobody to wear a skin.
    const bool hasHero = _selectedHero->Available(), hasSkin = _selectedSkin->Available();
    const meta::PricedItem* forSale = !hasHero   ? static_cast<const meta::PricedItem*>(_selectedHero.Get())
                                      : !hasSkin ? _selectedSkin.Get()
                                                 : nullptr;
    view.ChooseText->Owner().SetActive(!forSale);
    view.PriceText->Owner().SetActive(forSale);
    if (forSale) {
        view.PriceText->SetText(platform::FillNumbered(_formats.GetFormat(forSale->Cost().CostType, _texts),
                                                       {forSale->LocalizedCostValue()}));
    }
    view.MainButton->SetInteractable(forSale || !_selectedHero->Chosen());
}

// Choosing and buying

void HeroEditScreenPresenter::ChooseSkin() {
    _heroService.ChooseSkin(*_selectedSkin);
    _heroService.ChooseHero(*_selectedHero);
    Update();
}

Task<> HeroEditScreenPresenter::ChooseOrBuy() {
    const auto hero = _selectedHero;   // the player may look at another one meanwhile
    const auto skin = _selectedSkin;
    if (!hero->Available()) {
        if (!co_await PrepareForBuy(Navigation(), _device, *hero, Ct()) || !co_await _heroService.TryPurchase(hero)) co_return;
        _heroService.ChooseHero(*hero);
    } else if (!skin->Available()) {
        if (!co_await PrepareForBuy(Navigation(), _device, *skin, Ct()) || !co_await _heroService.TryPurchase(skin)) co_return;
        _heroService.ChooseSkin(*skin);
        _heroService.ChooseHero(*hero);
    } else {
        _heroService.ChooseHero(*hero);
    }
    if (HasView()) Update();
}

}   // namespace screens
