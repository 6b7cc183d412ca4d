/*
 * Declares the popup that shows a single card and the one that announces a hero level. Each is a
 * pair: a view class holding handles and texts, and a presenter that fills it. Callers open them
 * through the ScreenOf constants, whose signatures carry the arguments of the presenter's Show.
 * The card popup also implements IUpgradeCardPopup, through which the lesson can wait for an
 * upgrade without knowing the screen itself.
 */
#pragma once
#include <optional>

#include "engine/ui/Screen.h"
#include "engine/ui/ScreenUtils.h"
#include "meta/lobby/IMetaGameplay.h"
#include "platform/audio/Audio.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Particles.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "screens/cards/CardDeckScreenInteractor.h"

namespace battle {
class CardAttributesView;
class CardInfoView;
class CardView;
class CardViewConfig;
}   // namespace battle
namespace meta {
class ICurrencyService;
class IExperienceLevelService;
}   // namespace meta
namespace platform {
class Canvas;
class CanvasGroup;
}   // namespace platform

namespace screens {

// Declared ahead because the ScreenOf constants and the views name the presenters before they are
// defined.
class CardDeckInfoPopupScreenPresenter;
class LevelUpInfoPopupScreenPresenter;

/// What the player gets with a new level.
struct LevelUpInfo {
    // Plain values taken at the moment of the level-up. PrevHp and CurrentHp are shown side by
    // side as old and new.
    int CurrentLevel = 0, PrevHp = 0, CurrentHp = 0, HardValue = 0, CurrentCardLevelLimit = 0;
    // False hides the line about the card level limit.
    bool LevelLimitChanged = false;
};

/// A card and where the player met it, in one piece.
struct CardDeckInfoPopupScreenShowParam {
    Ref<CardDeckScreenInteractor> Observer;
    Ref<screens::CardInLibrary> CardInLibrary;
    std::optional<int> DeckSlot;
};

// The signature has to match Show of the presenter: a change to one needs the same change to the
// other.
inline constexpr engine::ScreenOf<CardDeckInfoPopupScreenPresenter, void(Ref<CardInLibrary> card)> CardDeckInfoPopup;
inline constexpr engine::ScreenOf<LevelUpInfoPopupScreenPresenter, void(LevelUpInfo info)> LevelUpInfoPopup;

// Holds no logic: the presenter reads and writes these members directly, which is why they are
// public.
class CardDeckInfoPopupScreen final : public engine::ScreenView<CardDeckInfoPopupScreenPresenter> {
public:
    // Written with its namespace because the member bears the name of its own type.
    platform::Handle<battle::CardView> CardView;
    platform::Handle<battle::CardAttributesView> AttributesView;
    platform::Handle<battle::CardInfoView> CardInfoView;
    platform::Handle<platform::CanvasGroup> CardTone;   // of all that tells of the card
    platform::Handle<platform::Text> CardsInDeck;
    platform::Handle<platform::SceneObject> AvailableCardPanel, UnavailableCardPanel;

    // A card that he has
    platform::Handle<platform::Text> CurrentLevelText, NextLevelText, Copies;
    // NextLevel and MaxLevelPanel exclude each other. CopiesWord goes with Copies, and both are
    // hidden for special cards and at the last level.
    platform::Handle<platform::SceneObject> NextLevel, MaxLevelPanel, CopiesWord;
    platform::Handle<platform::Slider> CardLevelSlider, HeroExperienceSlider;
    platform::Handle<platform::Image> MainStatIcon;
    platform::Handle<platform::LocalizedText> MainStatUnits;
    platform::Handle<platform::Text> MainStatValue, MainStatValueUpgrade, HeroLevel, HeroExperience,
        HeroExperienceUpgrade;
    std::vector<platform::Handle<platform::Moves>> Raised;   // what an upgrade changes: the card, its level, its value
    platform::Handle<platform::Particles> Sparks;            // that fly from it
    platform::Handle<platform::Button> UpgradeButton;
    platform::Handle<platform::LocalizedText> UpgradeButtonText;
    platform::Handle<platform::LocalizedText> LevelLimitInfo;   // in place of the button

    // One that he has not
    platform::Handle<platform::LocalizedText> AvailabilityText;
    // Chosen in ShowAvailability: DungeonText if the shop may have the card as well,
    // DungeonOnlyText if it does not, and AnywhereText for a card with no special source.
    platform::TextName AnywhereText, DungeonText, DungeonOnlyText;
    platform::Handle<platform::Button> ToShopButton;

    platform::Handle<platform::Button> HideSelfButton;
    // The lesson
    platform::Handle<platform::SceneObject> TutorialBack, UpgradeHint, CloseHint;
    platform::Handle<platform::Canvas> UpgradeButtonCanvas;   // lifts it over the dark
    platform::TextName CardsInDeckFormat;
    platform::SoundName CardUpgradeEvent = "event:/UI/card_upgrade";
    // The handles are found by these names, so a member added above has to be listed here too if
    // it is to be described.
    BOOST_DESCRIBE_CLASS(CardDeckInfoPopupScreen, (),
                         (CardView, AttributesView, CardInfoView, CardTone, CardsInDeck, AvailableCardPanel,
                          UnavailableCardPanel, CurrentLevelText, NextLevelText, Copies, NextLevel, MaxLevelPanel,
                          CopiesWord, CardLevelSlider, HeroExperienceSlider, MainStatIcon, MainStatUnits, MainStatValue,
                          MainStatValueUpgrade, HeroLevel, HeroExperience, HeroExperienceUpgrade, Raised, Sparks,
                          UpgradeButton, UpgradeButtonText, LevelLimitInfo, AvailabilityText, AnywhereText, DungeonText,
                          DungeonOnlyText, ToShopButton, HideSelfButton, TutorialBack, UpgradeHint, CloseHint,
                          UpgradeButtonCanvas, CardsInDeckFormat, CardUpgradeEvent),
                         (), ())
};

/// A card to be read, and upgraded if it is his. The library may be built anew below it: it keeps its card.
class CardDeckInfoPopupScreenPresenter final : public engine::Screen<CardDeckInfoPopupScreen>,
                                               public virtual meta::IUpgradeCardPopup {
public:
    // Every service is kept by reference and has to outlive the presenter.
    CardDeckInfoPopupScreenPresenter(CardDeckScreenInteractor& interactor, meta::ICurrencyService& currency,
                                     meta::IExperienceLevelService& level, meta::ILevelLimitService& limits,
                                     meta::IMetaGameplay& gameplay, battle::CardViewConfig& looks,
                                     platform::Localization& texts, platform::Audio& audio, Frames& frames)
        : _interactor(interactor),
          _currency(currency),
          _level(level),
          _limits(limits),
          _gameplay(gameplay),
          _looks(looks),
          _texts(texts),
          _audio(audio),
          _frames(frames) {}

    // Needs a card that is not null, as it is read at once. A second call replaces the card and
    // the subscriptions.
    void Show(Ref<CardInLibrary> card);
    // The subscribed callbacks capture this and draw into the view, so they must not outlast the
    // showing.
    void Hide() { _subscriptions.clear(); }

    // Shows the upgrade hint, returns after the next paid upgrade and takes the hint away. It
    // supports one waiter at a time, because a second call would replace _upgraded.
    Task<> WaitUntilUpgrade() override;
    void ShowCloseHint() override { View().CloseHint->SetActive(true); }

    // The deck can be changed from here, too, though no button does it.
    void ClearSlot();   // the one that it was opened from, if it was one
    // Asks for an empty slot and drops the answer, so the caller does not learn whether the card
    // found a place.
    void AddCard();

private:
    // Picks between the two methods for owned and missing cards, which expect the common part to
    // be drawn by it.
    void SetLevelViews();
    void ShowUpgradeHint(bool shown);
    void ShowUpgrade(const CardStatsModel& stats);
    void ShowAvailability(const CardStatsModel& stats);
    Task<> OnUpgradeClick();
    void LevelUp();

    CardDeckScreenInteractor& _interactor;
    meta::ICurrencyService& _currency;
    meta::IExperienceLevelService& _level;
    meta::ILevelLimitService& _limits;
    meta::IMetaGameplay& _gameplay;
    battle::CardViewConfig& _looks;
    platform::Localization& _texts;
    platform::Audio& _audio;
    Frames& _frames;
    // A shared reference, which keeps the card alive for the popup even after the library has let
    // go of it.
    Ref<CardInLibrary> _card;
    // Currency and level-up events; filled in Show and emptied in Hide.
    std::vector<Subscription> _subscriptions;
    std::optional<base::CompletionSource<>> _upgraded;   // only while the lesson waits for it
};

class LevelUpInfoPopupScreen final : public engine::ScreenView<LevelUpInfoPopupScreenPresenter> {
public:
    platform::Handle<platform::Button> HideSelfButton;
    platform::Handle<platform::Text> Level, OldHp, NewHp, HardReward;
    platform::Handle<platform::LocalizedText> UpgradeLevelInfo, LevelLimit;
    // A reward of 10 appears as the icon followed by 10.
    std::string HardFormat = "<sprite name=hard_icon> {0}";
    BOOST_DESCRIBE_CLASS(LevelUpInfoPopupScreen, (),
                         (HideSelfButton, Level, OldHp, NewHp, HardReward, UpgradeLevelInfo, LevelLimit, HardFormat),
                         (), ())
};

// Has no services and no state of its own: what it shows comes whole in LevelUpInfo.
class LevelUpInfoPopupScreenPresenter final : public engine::Screen<LevelUpInfoPopupScreen> {
public:
    void Show(LevelUpInfo info);
};

}   // namespace screens
