/*
 * Shows changing numbers in two ways. AnimatedValueText writes its final texts before it animates,
 * so a play cut short still leaves the right number, and a shared count of plays tells a coroutine
 * that has waited whether a later call now has the texts. CountingText rewrites one text step by
 * step and keeps both its tween and the number on show, so the next call can stop the one and
 * start from the other.
 */
#include "engine/ui/Counters.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/ui/Widgets.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Bind.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Text.h"

namespace engine {

namespace {

/// Both the colour's own transparency and what an animation has left behind.
void Reset(platform::Text& text, platform::Colour colour, float alpha) {
    auto* group = text.Owner().Get<platform::CanvasGroup>();
    if (group) group->SetAlpha(alpha);
    else colour.a = alpha;
    text.SetColour(colour);
}

}   // namespace

void AnimatedValueText::SetValue(int newValue) {
    // Puts a play under way out of date, so that it neither fades nor resets the texts written
    // here.
    ++_plays;
    ResetTexts();
    _currentValue = newValue;
    _currentValueText->SetText(std::to_string(newValue));
}

Task<> AnimatedValueText::ChangeValueWithDeltaAsync(int newValue, CancellationToken token, bool keepAnimationAfter) {
    if (newValue == _currentValue) co_return;
    // In 64 bits, since two ints can lie further apart than an int holds: from -2000000000 to
    // 2000000000 is 4000000000. The new value is stored before the first wait, so an overlapping
    // change counts from it.
    const std::int64_t change = std::int64_t{newValue} - std::exchange(_currentValue, newValue);
    const platform::Colour& colour = _animatedValueUiConfig.GetColor(change > 0);
    _deltaValueText->SetText(fmt::format("{:+}", change));
    // From 120 to 100 the change is -20, and 100 - (-20) gives the old 120 back.
    _oldValueText->SetText(std::to_string(newValue - change));
    _currentValueText->SetText(std::to_string(newValue));
    _deltaValueText->SetColour(colour);
    _currentValueText->SetColour(colour);
    co_await PlayAnimation(keepAnimationAfter, std::move(token));
}

Task<> AnimatedValueText::PlayAnimation(bool keepAnimationAfter, CancellationToken token) {
    const int play = ++_plays;
    try {
        co_await _valueAnimationPlayer->PlayAnimation(token, keepAnimationAfter);   // it rests in its last picture
    } catch (const OperationCancelled&) {
        // The number is right already.
    }
    if (keepAnimationAfter || play != _plays || IsDestroyed()) co_return;
    constexpr float kSecondsToUsualColour = 1;
    const auto fade = [text = _currentValueText](glm::vec4 colour) {
        if (text) text->SetColour(colour);
    };
    const glm::vec4 from = _currentValueText->GetColour(), to = _defaultColor;
    co_await _tweens.Run(kSecondsToUsualColour, [this, play, fade, from, to](float share) {
        if (play != _plays) return false;
        fade(glm::mix(from, to, share));
        return true;
    });
    // The fade touches only the current value; this also hides the difference and the old value
    // again.
    if (play == _plays && !IsDestroyed()) ResetTexts();
}

void AnimatedValueText::ResetTexts() {
    if (_currentValueText) Reset(*_currentValueText, _defaultColor, 1);
    if (_deltaValueText) Reset(*_deltaValueText, _defaultColor, 0);
    if (_oldValueText) Reset(*_oldValueText, _defaultColor, 0);
}

void CountingText::SetValue(int value) {
    _counting.Kill();
    _shown = value;
    Owner().Get<platform::Text>()->SetText(platform::FillNumbered(_textFormat, {std::to_string(value)}));
}

platform::Tween CountingText::CountTo(int value, CancellationToken token) {
    _counting.Kill();
    const auto step = [this, from = double(_shown), value](float share) {
        if (IsDestroyed()) return false;
        // The last step takes the value itself, free of rounding. Before that, from 100 to 200, a
        // share of 0.25 gives 125; in doubles the difference of two ints cannot overflow.
        const int shown = share == 1 ? value : int(std::lround(from + (value - from) * double(share)));
        if (shown == _shown && share < 1) return true;
        _shown = shown;
        Owner().Get<platform::Text>()->SetText(platform::FillNumbered(_textFormat, {std::to_string(shown)}));
        return true;
    };
    return _counting = _tweens.Run(_seconds, step, std::move(token), {.Clock = TimeKind::Unscaled});
}

void RegisterCounters(platform::ComponentTable& table) {
    table.Add<AnimatedValueText>();
    table.Add<CountingText>();
}

}   // namespace engine
