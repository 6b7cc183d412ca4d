#include "stage/ui/toasts/NotificationScreen.h"

#include <algorithm>

#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "rules/EnumText.h"

namespace battle {
namespace {

enum class TextKind { Fixed, Change, Number, Plot };

TextKind KindOf(NotificationType type) {
    switch (type) {
        case NotificationType::ActionPointChanges:
        case NotificationType::Trick:
        case NotificationType::TitanWrath:
        case NotificationType::Concentration:
        case NotificationType::AltarBuff:
        case NotificationType::AltarDeBuff:
            return TextKind::Change;
        case NotificationType::DeadLordAura:
        case NotificationType::MineLordAura:
        case NotificationType::ImpSummon:
            return TextKind::Number;
        case NotificationType::PlotEnemyMessage:
            return TextKind::Plot;
        default:
            return TextKind::Fixed;
    }
}

std::string ChangeText(int value) { return (value > 0 ? "+" : "-") + std::to_string(std::abs(std::int64_t{value})); }

}   // namespace

const NotificationConfig& NotificationScreen::GetConfig(NotificationType type) const {
    const auto found = std::ranges::find(_configs, type, &NotificationConfig::NotificationType);
    if (found != _configs.end()) return *found;
    throw std::invalid_argument("NotificationScreen.xml has no config for " + EnumText(type));
}

const DungeonNotificationInfo& NotificationScreen::GetInfo(const std::string& dungeonId) const {
    const auto found = std::ranges::find(_dungeons, dungeonId, &DungeonNotificationInfo::DungeonId);
    if (found != _dungeons.end()) return *found;
    throw std::invalid_argument("NotificationScreen.xml: Not found config for " + dungeonId + " dungeon");
}

glm::vec3 NotificationScreen::GetPosition(const std::string& id) const {
    const auto found = std::ranges::find(_movePositionPresets, id, &MovePositionPreset::Id);
    if (found != _movePositionPresets.end()) return found->Transform->Place().Position();
    throw std::invalid_argument("NotificationScreen.xml has no position " + id);
}

/// Answers the words. A message of the wrong kind raises.
std::string NotificationScreen::FillIn(const NotificationConfig& config, const INotificationView::Message& message) {
    std::string text = _texts.Text(config.LocalizedMessage);
    switch (KindOf(config.NotificationType)) {
        case TextKind::Fixed:
            break;
        case TextKind::Change:
            text = platform::FillNumbered(text, {ChangeText(std::get<int>(message))});
            break;
        case TextKind::Number:
            text = platform::FillNumbered(text, {std::to_string(std::get<int>(message))});
            break;
        case TextKind::Plot: {
            const DungeonNotificationInfo& info = GetInfo(std::get<std::string>(message));
            config.Image->SetSprite(info.EnemySprite);
            text = _texts.Text(info.EnemyMessage);
        }
    }
    config.NotificationInfoText->SetText(text);
    return text;
}

platform::Tween NotificationScreen::Grow(const NotificationConfig& config, bool in, const CancellationToken& token) {
    const glm::vec2 from = in ? config.StartScale : config.HoldScale;
    const glm::vec2 to = in ? config.HoldScale : config.EndScale;
    return _tweens.Run(
        in ? config.IncreaseTime : config.DecreaseTime,
        [panel = config.MessagePanel, grows = config.EnableSizeAnimatinon, fades = config.EnableAlphaAnimatinon, from,
         to, in](float share) {
            if (!panel) return false;
            if (grows) panel->Owner().Place().SetLocalScale({from + (to - from) * share, 1});
            if (fades) panel->SetAlpha(in ? share : 1 - share);
            return true;
        },
        token);
}

Task<> NotificationScreen::FadeAsync(NotificationConfig config, CancellationToken token) {
    co_await Grow(config, true, token);
    co_await _frames.DelayAsync(config.HoldingTime, token);
    co_await Grow(config, false, token);
}

Task<> NotificationScreen::MoveAsync(NotificationConfig config, CancellationToken token) {
    platform::SceneObject& panel = config.MessagePanel->Owner();
    panel.Place().SetPosition(GetPosition(config.StartPositionId));
    co_await _tweens.Move(panel, GetPosition(config.HoldPositionId), config.IncreaseTime, token);
    co_await _frames.DelayAsync(config.HoldingTime, token);
    co_await _tweens.Move(panel, GetPosition(config.EndPositionId), config.DecreaseTime, token);
}

Task<> NotificationScreen::ShowAsync(NotificationType type, INotificationView::Message message,
                                     CancellationToken token) {
    const NotificationConfig& config = GetConfig(type);
    for (const NotificationConfig& other : _configs) other.MessagePanel->Owner().SetActive(false);
    const std::string text = FillIn(config, message);
    platform::CanvasGroup& panel = *config.MessagePanel;
    panel.Owner().Place().SetLocalScale({config.EnableSizeAnimatinon ? config.StartScale : config.HoldScale, 1});
    panel.SetAlpha(config.EnableAlphaAnimatinon ? 0 : 1);
    panel.Owner().SetActive(true);
    _hideScreenButton->Owner().SetActive(config.HideByClick || !config.IgnoreRaycast);
    _audio.Play(config.NotificationEvent, token);

    TypeTextAnimationPlayer* typing = config.TypeTextAnimation.Get();
    if (typing) ForgetCosmetic(typing->StartAnimation(text, token), "a toast that types");
    if (config.ShowDownAnimation) ForgetCosmetic(MoveAsync(config, token), "a toast that moves");

    if (!config.HideByClick) {
        ForgetCosmetic(FadeAsync(config, token), "a toast that comes and goes");
        co_await _frames.DelayAsync(config.DisplayTime(), token, TimeKind::Unscaled);
        co_return;
    }
    co_await Grow(config, true, token);
    // The first tap on words that still come only says that they have been read.
    co_await WaitTapAsync(token);
    if (!typing || typing->IsSkipped()) co_return;
    typing->Cancel();
    co_await WaitTapAsync(token);
}

Task<> NotificationScreen::WaitTapAsync(CancellationToken token) {
    co_await _hideScreenButton->Clicks().NextAsync(token);
}

void NotificationScreenPresenter::Show(NotificationType type, INotificationView::Message message) {
    ForgetCosmetic(PlayAsync(type, std::move(message)), "a toast");
}

Task<> NotificationScreenPresenter::PlayAsync(NotificationType type, INotificationView::Message message) {
    try {
        co_await View().ShowAsync(type, std::move(message), VisibilityCt());
        Answer();
    } catch (const std::exception&) {
        Fail(std::current_exception());
    }
}

}   // namespace battle
