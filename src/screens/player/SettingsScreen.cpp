#include "screens/player/SettingsScreen.h"

#include "engine/text/LocalizationService.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/player/Player.h"
#include "meta/player/StorePage.h"
#include "platform/device/IDevice.h"
#include "platform/services/Analytics.h"

namespace screens {

void SettingsScreen::SetLanguage(const std::string& language) {
    EnglishIndicator->SetStyle(language == "English" ? "row-own" : "quiet");
    RussianIndicator->SetStyle(language == "Russian" ? "row-own" : "quiet");
}

void SettingsScreenPresenter::Show() {
    auto& view = View();
    view.MusicSoundUiController->Initialize(engine::SoundType::Music, _soundService, _audio);
    view.EffectSoundUiController->Initialize(engine::SoundType::Effect, _soundService, _audio);
    view.SetLanguage(_localizationService.CurrentLanguage());
    view.NickName->SetText(_userService.Nickname().Value());
    const auto onClick = [this](platform::Button& button, auto action) {
        engine::OnClickForeach(button, std::move(action), VisibilityCt());
    };
    onClick(*view.ChangeToEnglish, [this] { ChangeLanguage("English"); });
    onClick(*view.ChangeToRussian, [this] { ChangeLanguage("Russian"); });
    onClick(*view.ChangeNickNameButton, [this] { return TryChangeName(); });
    onClick(*view.IdInformationButton, [this] { CopyToClipboard(View().UserId->GetText()); });
    onClick(*view.FeedbackButton, [this] { _storePage.OpenOn(_device); });
    onClick(*view.CloseButton, [this] { Answer(); });
    ForgetCosmetic(ShowId(), "the id of the player");
}

void SettingsScreenPresenter::ChangeLanguage(const char* language) {
    _localizationService.SetLanguage(language);
    View().SetLanguage(language);
}

void SettingsScreenPresenter::CopyToClipboard(const std::string& userId) {
    _device.SetClipboard(userId);
    View().IdCopied->SetSprite("check");
}

Task<> SettingsScreenPresenter::TryChangeName() {
    const bool isChanged = co_await meta::NicknameScreen.AskAsync(Navigation(), Ct());
    if (isChanged && HasView()) View().NickName->SetText(_userService.Nickname().Value());
}

Task<> SettingsScreenPresenter::ShowId() {
    const std::string id = co_await _analytics.GetInstanceIdAsync();
    if (HasView()) View().UserId->SetText(id);
}

}   // namespace screens
