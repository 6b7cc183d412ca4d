/*
 * Declares the lobby's top strip, the level panel hanging from it, and a plain record of level
 * figures. The strip's presenter owns the flow: it fills the labels, opens the panel and leads to
 * the shop, the settings and the energy popup. The panel is a component that only displays what
 * Init reads from two services, and its presenter decides when it opens. Other code reaches the
 * presenter through meta::IPlayerStatsScreenPresenter to block or release the buttons.
 */
#pragma once
#include "engine/ui/Counters.h"
#include "engine/ui/Screen.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/player/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"

namespace meta {
class ICurrencyService;
class IEnergyService;
class IExperienceLevelService;
class ILevelLimitService;
class ITutorialService;
}   // namespace meta

namespace screens {
using namespace base;

/// The figures below as a record. The page itself asks the services.
struct PlayerStatsInfo {
    struct ExperienceThreshold {
        int Low = 0, Up = 0;
        BOOST_DESCRIBE_CLASS(ExperienceThreshold, (), (Low, Up), (), ())
    };
    int CurrentHp = 0, CurrentLevel = 0, NextLevel = 0, MaxLevel = 0, UpHpValue = 0, HardValue = 0,
        CurrentExperience = 0;
    // The experience range is nested as its own described type, so a reader of the description
    // sees Low and Up grouped under one member.
    ExperienceThreshold Threshold;
    BOOST_DESCRIBE_CLASS(PlayerStatsInfo, (),
                         (CurrentHp, CurrentLevel, NextLevel, MaxLevel, UpHpValue, HardValue, CurrentExperience,
                          Threshold),
                         (), ())
};

/// What the player's level gives, and what the next one will: hangs below the level button.
class PlayerStatsView final : public platform::Component {
public:
    // Reads everything at the moment of the call and keeps neither service. Call it before
    // EnableView, or the panel shows old figures.
    void Init(const meta::IExperienceLevelService& stats, const meta::ILevelLimitService& levelLimits);
    // Switches the owning object as a whole; it does not refresh the contents.
    void EnableView() { Owner().SetActive(true); }
    void DisableView() { Owner().SetActive(false); }
    // Exposed so that the presenter can wire closing with its own visibility token. The handle
    // must be set, as it is dereferenced unchecked.
    platform::Button& CloseButton() const { return *_closeButton; }

private:
    platform::Handle<platform::LocalizedText> _levelInfoText, _hpInfoText, _nextLevelInfo, _cardLevelInfo,
        _cardLevelInfoHint;
    platform::Handle<platform::Text> _currentHp, _upHpValue, _hardValue, _experience, _currentLimit, _nextLimit;
    platform::Handle<platform::Slider> _expSlider, _levelLimitSlider;
    platform::Handle<platform::Button> _closeButton;
    // Reaches the text as a hex parameter named Color, so the localized string decides which part
    // is coloured.
    platform::Colour _nextLevelColor;
    BOOST_DESCRIBE_CLASS(PlayerStatsView, (), (), (),
                         (_levelInfoText, _hpInfoText, _nextLevelInfo, _cardLevelInfo, _cardLevelInfoHint, _currentHp,
                          _upHpValue, _hardValue, _experience, _currentLimit, _nextLimit, _expSlider, _levelLimitSlider,
                          _closeButton, _nextLevelColor))
};

class PlayerStatsScreen final : public engine::ScreenView<PlayerStatsScreenPresenter> {
public:
    platform::Handle<platform::Text> LevelText, ExperienceText, EnergyMaxText;
    platform::Handle<platform::Slider> ExperienceSlider;
    // These count towards a new value, whereas the plain texts above are simply replaced.
    platform::Handle<engine::AnimatedValueText> SoftAnimatedText, HardAnimatedText, EnergyAnimatedText;
    platform::Handle<platform::Button> LevelStatsInfoButton, SoftButton, HardButton, EnergyButton, SettingsButton;
    // The member bears the name of its type, so the type is written with its namespace to keep the
    // two apart.
    platform::Handle<screens::PlayerStatsView> PlayerStatsView;
    BOOST_DESCRIBE_CLASS(PlayerStatsScreen, (),
                         (LevelText, ExperienceText, EnergyMaxText, ExperienceSlider, SoftAnimatedText,
                          HardAnimatedText, EnergyAnimatedText, LevelStatsInfoButton, SoftButton, HardButton,
                          EnergyButton, SettingsButton, PlayerStatsView),
                         (), ())
};

/// The strip at the top of the lobby: level, energy and both purses, and the ways to what they are about.
class PlayerStatsScreenPresenter final : public engine::Screen<PlayerStatsScreen>,
                                         public virtual meta::IPlayerStatsScreenPresenter {
public:
    // Keeps references only; all services and Frames must outlive the presenter.
    PlayerStatsScreenPresenter(meta::IExperienceLevelService& experienceService,
                               meta::ICurrencyService& currencyService, meta::IMetaGameplay& gameplay,
                               meta::IEnergyService& energyService, meta::ITutorialService& tutorialService,
                               meta::ILevelLimitService& levelLimitService, Frames& frames)
        : _experienceService(experienceService),
          _currencyService(currencyService),
          _gameplay(gameplay),
          _energyService(energyService),
          _tutorialService(tutorialService),
          _levelLimitService(levelLimitService),
          _frames(frames) {}

    void Show();
    // Replaces the experience subscription with an empty one, as its callback writes into the
    // view. Currencies and energy stop through the visibility token.
    void Hide() { _onExperienceChanged = {}; }

    bool Interactable() const override { return _interactable; }
    // May be called with no view on screen; the buttons are then skipped. Show starts again from
    // false.
    void SetInteractable(bool interactable) override;

private:
    void UpdateExperienceInfo(const meta::IExperienceLevelService& experience);
    // The purse is held by reference in the change callback, so it has to live as long as the
    // strip is visible.
    void ShowPurse(engine::AnimatedValueText& purse, meta::CurrencyType currency);
    // Combines the strip's own state with the tutorial flag. SetInteractable and FollowEnergy both
    // ask it, so they cannot set the button differently.
    bool CanOpenEnergy() const;
    Task<> FollowEnergy();
    // Disables the strip for as long as the popup is open and restores it afterwards, unless the
    // strip was hidden meanwhile.
    Task<> ShowEnergyScreen();

    meta::IExperienceLevelService& _experienceService;
    meta::ICurrencyService& _currencyService;
    meta::IMetaGameplay& _gameplay;
    meta::IEnergyService& _energyService;
    meta::ITutorialService& _tutorialService;
    meta::ILevelLimitService& _levelLimitService;
    Frames& _frames;
    // What was last asked for, not what each button shows: the energy button may be disabled while
    // this is true.
    bool _interactable = false;
    Subscription _onExperienceChanged;
};

}   // namespace screens
