/*
 * Plays a toast: finds the config of its type, fills in the text, grows the panel, then either
 * waits for taps or holds and shrinks it. The presenter's Show starts PlayAsync without waiting
 * for it. PlayAsync runs the view's ShowAsync under the visibility token and reports the end, or
 * the exception, through the screen's CompletionSource.
 */
#include "battle/ui/toasts/NotificationScreen.h"

#include <algorithm>

#include "battle/EnumText.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Text.h"

namespace battle {
namespace {

/// These tell by how much something changes; the others just name a number.
bool IsChange(NotificationType type) {
    switch (type) {
        case NotificationType::ActionPointChanges:
        case NotificationType::Trick:
        case NotificationType::TitanWrath:
        case NotificationType::Concentration:
        case NotificationType::AltarBuff:
        case NotificationType::AltarDeBuff:
            return true;
        default:
            return false;
    }
}

}   // namespace

// Takes the first config of the type if there are several, and throws if there is none.
const NotificationConfig& NotificationScreen::GetConfig(NotificationType type) const {
    const auto found = std::ranges::find(_configs, type, &NotificationConfig::NotificationType);
    if (found != _configs.end()) return *found;
    throw std::invalid_argument("NotificationScreen.xml has no config for " + EnumText(type));
}

std::string NotificationScreen::TextOf(const NotificationConfig& config,
                                       const INotificationView::Message& message) const {
    std::string text = _texts.Text(config.LocalizedMessage);
    // A message that holds no int leaves the localized text as it is.
    if (const int* number = std::get_if<int>(&message)) {
        std::string value = std::to_string(*number);
        // For a change 3 becomes "+3" and -2 becomes "−2": the sign is written by hand, hence the
        // abs. For other types 3 stays "3".
        if (IsChange(config.NotificationType)) value = (*number > 0 ? "+" : "−") + std::to_string(std::abs(*number));
        text = platform::FillNumbered(text, {value});
    }
    return text;
}

// Scale and opacity move together. With the default scales, a quarter of the way out gives scale
// 0.75 and alpha 0.75.
platform::Tween NotificationScreen::Grow(const NotificationConfig& config, bool in, const CancellationToken& token) {
    const float from = in ? config.StartScale : config.HoldScale;
    const float to = in ? config.HoldScale : config.EndScale;
    return _tweens.Run(
        in ? config.IncreaseTime : config.DecreaseTime,
        [panel = config.MessagePanel, from, to, in](float share) {
            // The step owns copies of the handle and the scales, and looks at the handle each
            // time, as the panel may go while the tween runs.
            if (!panel) return false;
            panel->Owner().Place().SetLocalScale(glm::vec3(from + (to - from) * share));
            panel->SetAlpha(in ? share : 1 - share);
            return true;
        },
        token);
}

Task<> NotificationScreen::ShowAsync(NotificationType type, INotificationView::Message message,
                                     CancellationToken token) {
    const NotificationConfig& config = GetConfig(type);
    // Every panel goes off, this one too; it comes back below at alpha 0, so that it does not show
    // whole before Grow starts.
    for (const NotificationConfig& other : _configs) other.MessagePanel->Owner().SetActive(false);
    const std::string text = TextOf(config, message);
    config.NotificationInfoText->SetText(text);
    config.MessagePanel->SetAlpha(0);
    config.MessagePanel->Owner().SetActive(true);
    _hideScreenButton->Owner().SetActive(config.HideByClick);
    _audio.Play(config.NotificationEvent, token);

    TypeTextAnimationPlayer* typing = config.TypeTextAnimation.Get();
    // Not awaited: the words are typed while the panel grows.
    if (typing) Forget(typing->StartAnimation(text, token), "a toast that types");

    co_await Grow(config, true, token);
    // A toast that waits for a tap returns from here and skips both HoldingTime and the shrinking.
    if (config.HideByClick) {
        // The first tap on words that still come only says that they have been read.
        co_await WaitTapAsync(token);
        if (typing && !typing->IsSkipped()) {
            typing->Cancel();
            co_await WaitTapAsync(token);
        }
        co_return;
    }
    co_await _frames.DelayAsync(config.HoldingTime, token);
    co_await Grow(config, false, token);
}

Task<> NotificationScreen::WaitTapAsync(CancellationToken token) {
    co_await _hideScreenButton->Clicks().NextAsync(token);
}

void NotificationScreenPresenter::Show(NotificationType type, INotificationView::Message message) {
    Forget(PlayAsync(type, std::move(message)), "a toast");
}

Task<> NotificationScreenPresenter::PlayAsync(NotificationType type, INotificationView::Message message) {
    try {
        co_await View().ShowAsync(type, std::move(message), VisibilityCt());
        CompletionSource().TryComplete();
    } catch (const std::exception&) {
        // Show has no caller waiting on the task, so a failure such as a missing config travels
        // through the CompletionSource.
        CompletionSource().TrySetException(std::current_exception());
    }
}

}   // namespace battle
