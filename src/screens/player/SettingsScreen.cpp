/*
 * Fills the settings page from the services and sends the player's clicks back to them. The
 * presenter takes a snapshot of language and sound, hands it to the view, then sets the nickname
 * and connects the buttons. From there the two sound controllers talk to the sound service
 * directly, while language, nickname and id go through the presenter. The id arrives later, from a
 * task that Show doesn't wait for.
 */
#include "screens/player/SettingsScreen.h"

#include "engine/text/LocalizationService.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/player/Player.h"
#include "meta/player/StorePage.h"
#include "platform/device/IDevice.h"
#include "platform/services/Analytics.h"

namespace screens {

void SettingsScreen::Show(const SettingsScreenState& state, engine::ISoundService& sounds, platform::Audio& audio) {
    using enum engine::SoundType;
    MusicSoundUiController->Initialize(Music, {state.MusicsMuted, state.MusicsVolume}, sounds, audio);
    EffectSoundUiController->Initialize(Effect, {state.EffectsMuted, state.EffectsVolume}, sounds, audio);
    SetLanguage(state.Language);
}

void SettingsScreen::SetLanguage(const std::string& language) {
    // The comparison is exact, and the names are the ones ChangeLanguage passes on. With any other
    // language both rows are "quiet".
    EnglishIndicator->SetStyle(language == "English" ? "row-own" : "quiet");
    RussianIndicator->SetStyle(language == "Russian" ? "row-own" : "quiet");
}

void SettingsScreenPresenter::Show() {
    auto& view = View();
    const auto music = _soundService.GetSoundParams(engine::SoundType::Music);
    const auto effects = _soundService.GetSoundParams(engine::SoundType::Effect);
    view.Show({.Language = _localizationService.CurrentLanguage(),
               .MusicsMuted = music.Mute,
               .MusicsVolume = music.Volume,
               .EffectsMuted = effects.Mute,
               .EffectsVolume = effects.Volume},
              _soundService, _audio);
    view.NickName->SetText(_userService.Nickname().Value());
    const auto onClick = [this](platform::Button& button, auto action) {
        engine::OnClickForeach(button, std::move(action), VisibilityCt());
    };
    onClick(*view.ChangeToEnglish, [this] { ChangeLanguage("English"); });
    onClick(*view.ChangeToRussian, [this] { ChangeLanguage("Russian"); });
    onClick(*view.ChangeNickNameButton, [this] { return TryChangeName(); });
    // The label is read at the click, not here, because ShowId fills it in later.
    onClick(*view.IdInformationButton, [this] { CopyToClipboard(View().UserId->GetText()); });
    onClick(*view.FeedbackButton, [this] { _storePage.OpenOn(_device); });
    onClick(*view.CloseButton, [this] { Answer(); });
    ForgetCosmetic(ShowId(), "the id of the player");
}

void SettingsScreenPresenter::ChangeLanguage(const char* language) {
    _localizationService.SetLanguage(language);
    // The row marks don't follow the service by themselves, so they are set again here.
    View().SetLanguage(language);
}

void SettingsScreenPresenter::CopyToClipboard(const std::string& userId) {
    _device.SetClipboard(userId);
    View().IdCopied->SetSprite("check");
}

Task<> SettingsScreenPresenter::TryChangeName() {
    const bool isChanged = co_await meta::NicknameScreen.AskAsync(Navigation(), Ct());
    // The page may have gone while the nickname screen was open, so the view is checked after the
    // wait and before it is touched.
    if (isChanged && HasView()) View().NickName->SetText(_userService.Nickname().Value());
}

Task<> SettingsScreenPresenter::ShowId() {
    const std::string id = co_await _analytics.GetInstanceIdAsync();
    if (HasView()) View().UserId->SetText(id);
}

}   // namespace screens
