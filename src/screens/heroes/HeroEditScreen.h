#pragma once
#include "meta/lobby/IMetaGameplay.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Particles.h"
#include "screens/heroes/HeroStage.h"
#include "screens/heroes/SkillIcons.h"

namespace meta {
class UiFormatConfig;
}
namespace platform {
class Audio;
class IDevice;
class Localization;
}   // namespace platform

namespace screens {

/// A hero or a skin to choose from.
class HeroItemView final : public platform::Component {
public:
    void Show(const std::string& picture, bool isAvailable, bool isSelected, bool isChosen);

    platform::Handle<platform::Button> Button;
    platform::Handle<platform::Image> Image;
    platform::Handle<platform::SceneObject> Lock, Selection, Chosen;
    BOOST_DESCRIBE_CLASS(HeroItemView, (), (Button, Image, Lock, Selection, Chosen), (), ())
};

class HeroEditScreen final : public engine::ScreenView<HeroEditScreenPresenter> {
public:
    std::vector<platform::Handle<HeroItemView>> Heroes, Skins;
    platform::Handle<SkillIcons> Skills;
    platform::Handle<HeroStage> Stage;
    platform::Handle<platform::Particles> Sparks;   // round what was bought
    platform::Handle<platform::LocalizedText> HeroName, ChooseText;
    platform::Handle<platform::Text> PriceText;
    platform::Handle<platform::Moves> Price;
    platform::Handle<platform::Button> MainButton, CloseButton;
    platform::SoundName BoughtEvent = "event:/UI/fortune";
    BOOST_DESCRIBE_CLASS(HeroEditScreen, (),
                         (Heroes, Skins, Skills, Stage, Sparks, HeroName, ChooseText, PriceText, Price, MainButton,
                          CloseButton, BoughtEvent),
                         (), ())
};

/// All heroes with their skins: to look at, to choose, to buy, the hero before his skins.
class HeroEditScreenPresenter final : public engine::Screen<HeroEditScreen> {
public:
    HeroEditScreenPresenter(meta::IHeroService& heroService, meta::IMetaGameplay& gameplay,
                            const meta::UiFormatConfig& formats, const platform::Localization& texts,
                            platform::IDevice& device, battle::UnitLooks& looks, platform::Audio& audio,
                            Frames& frames);
    void Show();
    void Hide() { _onCost.Remove(); }

    /// The row of all heroes, as they are now.
    void Bind();
    /// On the main button: what the item costs, also when that changes.
    void DisplayCost(meta::PricedItem& item);
    void HideCost();

private:
    void DisplayHero(Ref<meta::OwnedHero> hero);
    void DisplaySkin(Ref<meta::SkinModel> skin);
    void SelectSkin(std::size_t index);
    void Update();
    void ShowPrice(const meta::PricedItem& item);

    Task<> ChooseOrBuy();
    void ChooseSkin();

    meta::IHeroService& _heroService;
    meta::IMetaGameplay& _gameplay;
    const meta::UiFormatConfig& _formats;
    const platform::Localization& _texts;
    platform::IDevice& _device;
    battle::UnitLooks& _looks;
    platform::Audio& _audio;
    Frames& _frames;
    Ref<meta::OwnedHero> _selectedHero;
    Ref<meta::SkinModel> _selectedSkin;
    Subscription _onCost;   // of what is for sale on the button
};

}   // namespace screens
