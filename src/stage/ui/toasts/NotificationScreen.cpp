/*
 * Shows a toast: the panel set up for its type gets its words, plays its sound, comes in, holds
 * and goes again. The presenter drives this: its `Show` has the view fill the panel, starts a
 * timer over the whole display time, then starts the animation. Timer and animation run apart but
 * share one token, so cancelling it stops both. A toast ends by the timer or, if its config says
 * `HideByClick`, by taps; `HideAsync` slides it out early. `Resume` works out the remaining phases
 * from the time that `Pause` kept.
 */
#include "stage/ui/toasts/NotificationScreen.h"

#include <algorithm>

#include "engine/runtime/AsyncUpdate.h"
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

// Decides what `FillIn` reads from the message: an int for Change and Number, a string with the
// dungeon's id for Plot. Fixed words ignore the message, and a type not listed here counts as
// Fixed.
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

// The sign is set apart from the digits: 3 gives "+3", -2 gives "-2". The value is widened first
// because the absolute value of the smallest int does not fit into an int.
std::string ChangeText(int value) { return (value > 0 ? "+" : "-") + std::to_string(std::abs(std::int64_t{value})); }

}   // namespace

const NotificationConfig& NotificationScreen::GetConfig(NotificationType type) const {
    // The first entry of a type counts; a second one for the same type is not found.
    const auto found = std::ranges::find(_configs, type, &NotificationConfig::NotificationType);
    if (found != _configs.end()) return *found;
    throw std::invalid_argument("NotificationScreen.xml has no config for " + EnumText(type));
}

const DungeonNotificationInfo& NotificationScreen::GetInfo(const std::string& dungeonId) const {
    const auto found = std::ranges::find(_dungeons, dungeonId, &DungeonNotificationInfo::DungeonId);
    if (found != _dungeons.end()) return *found;
    throw std::invalid_argument("NotificationScreen.xml: Not found config for " + dungeonId + " dungeon");
}

platform::SceneObject& NotificationScreen::GetPositionPreset(const std::string& id) const {
    const auto found = std::ranges::find(_movePositionPresets, id, &MovePositionPreset::Id);
    if (found != _movePositionPresets.end()) return *found->Transform;
    throw std::invalid_argument("NotificationScreen.xml has no position " + id);
}

/// Answers the words. A message of the wrong kind raises.
std::string NotificationScreen::FillIn(const NotificationConfig& config, const INotificationView::Message& message) {
    std::string text = _texts.Text(config.LocalizedMessage);
    switch (KindOf(config.NotificationType)) {
        case TextKind::Fixed:
            break;
        case TextKind::Change:
            // `std::get` throws `std::bad_variant_access` if the message holds the other
            // alternative; the presenter's `Show` catches it and fails the screen.
            text = platform::FillNumbered(text, {ChangeText(std::get<int>(message))});
            break;
        case TextKind::Number:
            text = platform::FillNumbered(text, {std::to_string(std::get<int>(message))});
            break;
        case TextKind::Plot: {
            const DungeonNotificationInfo& info = GetInfo(std::get<std::string>(message));
            config.Image->SetSprite(info.EnemySprite);
            // Replaces the words read from the config above: a plot takes both picture and words
            // from its dungeon.
            text = _texts.Text(info.EnemyMessage);
        }
    }
    config.NotificationInfoText->SetText(text);
    return text;
}

// ---- The panel

void NotificationScreen::Show(NotificationType type, const INotificationView::Message& message,
                              const CancellationToken& token) {
    const NotificationConfig& config = GetConfig(type);
    // All go off before the chosen one goes on, so a panel that several configs share still ends
    // up visible.
    for (const NotificationConfig& other : _configs) other.MessagePanel->Owner().SetActive(false);
    const std::string text = FillIn(config, message);
    config.MessagePanel->Owner().SetActive(true);
    _audio.Play(config.NotificationEvent, token);
    // Typing runs unawaited beside the animation, under the same token. Without a player the words
    // set by `FillIn` just stand there.
    if (auto* typing = config.TypeTextAnimation.Get())
        ForgetCosmetic(typing->StartAnimation(text, token), "a toast that types");
}

void NotificationScreen::StartAnimation(NotificationType type, const CancellationToken& token) {
    const NotificationConfig& config = GetConfig(type);
    platform::SceneObject& panel = config.MessagePanel->Owner();
    // A property whose animation is off gets its holding value at once, because `Grow` will not
    // touch it and the panel may still carry the look of an earlier toast.
    panel.Place().SetLocalScale({config.EnableSizeAnimation ? config.StartScale : config.HoldScale, 1});
    config.MessagePanel->SetAlpha(config.EnableAlphaAnimation ? 0 : 1);
    // `MoveAsync` is told only where to go, so the start must be set before it runs.
    if (config.ShowDownAnimation)
        panel.Place().SetPosition(GetPositionPreset(config.StartPositionId).Place().Position());
    ShowPanelAnimation(config, token);
}

void NotificationScreen::ContinueAnimation(NotificationType type, float leftTime, const CancellationToken& token) {
    // A copy, since the phases are shortened for this one toast and the shared config must keep
    // its times.
    NotificationConfig rest = GetConfig(type);
    const float total = GetDisplayTime(rest), passed = total - leftTime;
    const float grown = rest.IncreaseTime, held = grown + rest.HoldingTime;
    rest.IncreaseTime = std::max(0.0f, grown - passed);
    rest.HoldingTime = std::max(0.0f, held - passed - rest.IncreaseTime);
    // With phases of 1, 0.5 and 1 seconds and 1.2 left, 1.3 have passed: nothing remains of the
    // growing, 0.2 of the holding and 1 of the shrinking. With 0.6 left, only 0.6 of shrinking
    // remains. The three always add up to the time left.
    rest.DecreaseTime = leftTime - rest.HoldingTime - rest.IncreaseTime;
    ShowPanelAnimation(rest, token);
}

void NotificationScreen::ShowPanelAnimation(const NotificationConfig& config, const CancellationToken& token) {
    // A toast that waits for a tap needs the button even if its config lets touches through;
    // otherwise `IgnoreRaycast` decides.
    _hideScreenButton->Owner().SetActive(config.HideByClick || !config.IgnoreRaycast);
    if (config.ShowDownAnimation) ForgetCosmetic(MoveAsync(config, token), "a toast that moves");
    ForgetCosmetic(FadeAsync(config, token), "a toast that comes and goes");
}

platform::Tween NotificationScreen::Grow(const NotificationConfig& config, bool in, const CancellationToken& token) {
    // Starts from the scale and alpha that the panel has now, not from the config, so a resumed
    // toast goes on without a jump.
    const glm::vec2 from = config.MessagePanel->Owner().Place().LocalScale(),
                    to = in ? config.HoldScale : config.EndScale;
    return _tweens.Run(
        in ? config.IncreaseTime : config.DecreaseTime,
        [panel = config.MessagePanel, grows = config.EnableSizeAnimation, fades = config.EnableAlphaAnimation, from, to,
         before = config.MessagePanel->Alpha(), after = in ? 1.0f : 0.0f](float share) {
            // The panel may be gone before the tween is; then the tween ends.
            if (!panel) return false;
            if (grows) panel->Owner().Place().SetLocalScale({glm::mix(from, to, share), 1});
            if (fades) panel->SetAlpha(glm::mix(before, after, share));
            return true;
        },
        token);
}

// Takes its config by value: nobody awaits this coroutine, and the shortened copy in
// `ContinueAnimation` is gone when that returns.
Task<> NotificationScreen::FadeAsync(NotificationConfig config, CancellationToken token) {
    co_await Grow(config, true, token);
    // Holding and shrinking are left out here; the taps end the toast.
    if (config.HideByClick)
        co_return co_await WaitForTapsAsync(Ref(Presenter()), config.TypeTextAnimation.Get(), token);
    co_await _frames.DelayAsync(config.HoldingTime, token);
    co_await Grow(config, false, token);
}

// Its three legs use the same times as growing, holding and shrinking in `FadeAsync`, which keeps
// the two in step when the toast does not wait for taps.
Task<> NotificationScreen::MoveAsync(NotificationConfig config, CancellationToken token) {
    platform::SceneObject& panel = config.MessagePanel->Owner();
    co_await _tweens.Move(panel, GetPositionPreset(config.HoldPositionId).Place().Position(), config.IncreaseTime,
                          token);
    co_await _frames.DelayAsync(config.HoldingTime, token);
    co_await _tweens.Move(panel, GetPositionPreset(config.EndPositionId).Place().Position(), config.DecreaseTime,
                          token);
}

/// The first tap on words that still come only says that they have been read.
Task<> NotificationScreen::WaitForTapsAsync(Ref<NotificationScreenPresenter> toast, TypeTextAnimationPlayer* typing,
                                            CancellationToken token) {
    co_await _hideScreenButton->Clicks().NextAsync(token);
    // Without a typing player, or once typing has been skipped, the first tap already closes the
    // toast.
    if (typing && !typing->IsSkipped()) {
        typing->Cancel();
        co_await _hideScreenButton->Clicks().NextAsync(token);
    }
    toast->HideSelf();
}

Task<> NotificationScreen::HideAsync(NotificationType type, CancellationToken token) {
    const NotificationConfig& config = GetConfig(type);
    if (!config.ShowDownAnimation)
        throw std::logic_error("The toast " + EnumText(type) + " has no ShowDownAnimation to slide out with");
    co_await _tweens.Move(config.MessagePanel->Owner(), GetPositionPreset(config.EndPositionId).Place().Position(),
                          config.DecreaseTime, token);
}

// ---- The toast

void NotificationScreenPresenter::Show(NotificationType type, INotificationView::Message message) {
    _notificationType = type;
    // A new source for each toast, made from the screen's visibility token. It must exist before
    // `StartTimer`, which takes its token from it.
    const CancellationToken token = _cts.emplace(VisibilityCt()).Token();
    try {
        View().Show(type, message, token);
        StartTimer(View().GetDisplayTime(type));
        View().StartAnimation(type, token);
    } catch (const std::exception&) {
        Fail(std::current_exception());
    }
}

void NotificationScreenPresenter::StartTimer(float duration) {
    _leftTime = duration;
    _spendTime = 0;
    Forget(RunTimer(duration, _cts->Token()), "the time of a toast");
}

Task<> NotificationScreenPresenter::RunTimer(float duration, CancellationToken token) {
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        _frames, [this](float share) { _spendTime = share; }, duration, token, Timing::Update, TimeKind::Unscaled);
    // For a toast that waits for taps the timer still runs to its end, but only measures.
    if (!View().HideByClick(_notificationType)) HideSelf();
}

// `_spendTime` is a share, not seconds: of 4 seconds with 0.25 passed, 3 are left. `Resume` starts
// the next timer with that, so the share then counts from 0 again.
void NotificationScreenPresenter::Pause() { _leftTime -= _leftTime * _spendTime; }

void NotificationScreenPresenter::Resume() {
    _cts->Cancel();   // or the time that has gone on would end it
    const CancellationToken token = _cts.emplace(VisibilityCt()).Token();
    View().ContinueAnimation(_notificationType, _leftTime, token);
    StartTimer(_leftTime);
}

Task<> NotificationScreenPresenter::HideAsync() {
    // A cancelled token means that the toast is already on its way out, so a second call does
    // nothing.
    if (_cts->Token().IsCancelled()) co_return;
    _cts->Cancel();
    // Slides under the visibility token, since the toast's own was cancelled above to stop the
    // timer and the running animation.
    co_await View().HideAsync(_notificationType, VisibilityCt());
    HideSelf();
}

}   // namespace battle
