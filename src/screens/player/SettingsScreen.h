/*
 * Declares the settings page as a passive view and a presenter that holds the services.
 * SettingsScreenState carries the values across when the page opens; later changes don't go
 * through it. The view passes the sound service and the audio on to its two SoundUiControllers,
 * which is why its Show takes them as arguments.
 */
#pragma once
#include <string>

#include "engine/ui/Screen.h"
#include "meta/player/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/Panel.h"
#include "platform/ui/Text.h"
#include "screens/player/SoundUiController.h"

namespace engine {
// The classes named here are used through references only, so a declaration is enough and users of
// this header don't include theirs.
class ILocalizationService;
}
namespace meta {
class IUserService;
class StorePage;
}   // namespace meta
namespace platform {
class IAnalytics;
class IDevice;
}   // namespace platform

namespace screens {

/// What the player has set, when the page opens.
struct SettingsScreenState {
    std::string Language;
    bool MusicsMuted = false;
    float MusicsVolume = 1;
    bool EffectsMuted = false;
    float EffectsVolume = 1;
    bool AoeActivate = false;   // nothing depends on it
};

class SettingsScreen final : public engine::ScreenView<SettingsScreenPresenter> {
public:
    void Show(const SettingsScreenState& state, engine::ISoundService& sounds, platform::Audio& audio);
    // Also called on its own after a change of language, so that the sound controls are not
    // initialized again.
    void SetLanguage(const std::string& language);

    // Both are the same class; the sound type given to Initialize tells them apart.
    platform::Handle<SoundUiController> MusicSoundUiController, EffectSoundUiController;
    platform::Handle<platform::Button> ChangeToEnglish, ChangeToRussian, ChangeNickNameButton, IdInformationButton,
        FeedbackButton, CloseButton;
    platform::Handle<platform::Panel> EnglishIndicator, RussianIndicator;
    platform::Handle<platform::Text> NickName, UserId;
    platform::Handle<platform::Image> IdCopied;   // becomes a tick
    BOOST_DESCRIBE_CLASS(SettingsScreen, (),
                         (MusicSoundUiController, EffectSoundUiController, ChangeToEnglish, ChangeToRussian,
                          ChangeNickNameButton, IdInformationButton, FeedbackButton, CloseButton, EnglishIndicator,
                          RussianIndicator, NickName, UserId, IdCopied),
                         (), ())
};

// Keeps references to what it is given, so all of it must outlive the presenter.
class SettingsScreenPresenter final : public engine::Screen<SettingsScreen> {
public:
    SettingsScreenPresenter(engine::ISoundService& soundService, platform::Audio& audio,
                            engine::ILocalizationService& localizationService, meta::IUserService& userService,
                            platform::IAnalytics& analytics, platform::IDevice& device,
                            const meta::StorePage& storePage)
        : _soundService(soundService),
          _audio(audio),
          _localizationService(localizationService),
          _userService(userService),
          _analytics(analytics),
          _device(device),
          _storePage(storePage) {}
    void Show();

private:
    void ChangeLanguage(const char* language);
    void CopyToClipboard(const std::string& userId);
    // Asks for a new name and refreshes the label only if the answer says that it changed.
    Task<> TryChangeName();
    // Waits for the analytics service to give its instance id, which is what the page shows as the
    // player's id.
    Task<> ShowId();

    engine::ISoundService& _soundService;
    platform::Audio& _audio;
    engine::ILocalizationService& _localizationService;
    meta::IUserService& _userService;
    platform::IAnalytics& _analytics;
    platform::IDevice& _device;
    const meta::StorePage& _storePage;
};

}   // namespace screens
