/*
 * Small components that templates place on their objects, with the code that registers them and a
 * cross-fade between two images. Most act only when called; the anchor sets itself up once on
 * start, while the text colour follows its button on every tick.
 */
#include "engine/ui/Widgets.h"

#include "engine/runtime/RoutineRunner.h"
#include "engine/text/TextManager.h"
#include "engine/ui/Counters.h"
#include "platform/animator/Animator.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Bind.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"

namespace engine {

void ParamText::SetValues(std::initializer_list<std::string> values) {
    _text->SetText(platform::FillNumbered(_textFormat, values));
}

void TextSlider::SetValues(int currentValue, int maxValue) {
    _text->SetValues({std::to_string(currentValue), std::to_string(maxValue)});
    // The cast keeps the fraction: 3 of 4 fills 0.75, where whole numbers would give 0. A maximum
    // of 0 shows an empty bar instead of dividing by zero.
    SetValue(maxValue == 0 ? 0 : static_cast<float>(currentValue) / static_cast<float>(maxValue), true);
}

void TextSlider::SetValue(float value, bool showText) {
    _slider->SetValue(value);
    _text->Owner().SetActive(showText);
}

void SceneObjectSwitch::SetState(bool active) {
    _active->SetActive(active);
    _disactive->SetActive(!active);
}

void WorldAnchor::OnStart() {
    platform::Transform& place = Owner().Place();
    place.SetEulerAngles(_worldRotation);
    place.SetPosition(_worldPosition);
    // Dividing by the overall scale cancels what the parents add. Under a parent scaled by 2, a
    // local scale of 3 is 6 overall, so it becomes 0.5 and the object ends at 1 in the world.
    place.SetLocalScale(place.LocalScale() / place.LossyScale());
}

Task<> SingleAnimationPlayer::PlayAnimation(CancellationToken token, bool keepAnimationAfter) {
    token.ThrowIfCancelled();
    // Each play takes a number, by which it can tell after its wait whether a later one has begun.
    const int play = ++_plays;
    SetAnimatorEnabled(false);   // whoever waits for an earlier play goes on
    DisposeRegistration();
    _keepAnimationAfter = keepAnimationAfter;
    SetAnimatorEnabled(true);
    // The callback uses `this`, so OnDestroy must remove the registration.
    _registration = token.Register([this] { SetAnimatorEnabled(_keepAnimationAfter); });
    co_await _animator->PlayAsync(_clip, token);
    token.ThrowIfCancelled();
    // A later play owns the animator and the registration by now; cleaning up here would stop it
    // halfway.
    if (play != _plays) co_return;
    DisposeRegistration();
    SetAnimatorEnabled(_keepAnimationAfter);
}

void SingleAnimationPlayer::SetAnimatorEnabled(bool enabled) {
    if (_animator) _animator->SetEnabled(enabled);
}

// The colour is read once here, so one set on the text later is overwritten by the next tick if a
// button is found.
void TextColorTransition::OnStart() { _defaultColor = _textComponent->GetColour(); }

void TextColorTransition::OnTick() {
    const auto* button = _button ? _button.Get() : Owner().Get<platform::Button>();
    if (button) _textComponent->SetColour(button->IsInteractable() ? _defaultColor : _notInteractableColor);
}

Task<> ChangeImageAsync(platform::Tweens& tweens, platform::Image& origin, platform::Image& dummy, float seconds,
                        CancellationToken token) {
    if (origin.Sprite() == dummy.Sprite()) co_return;
    // Handles, since either image may be destroyed while the blend runs; each step checks them
    // again.
    const platform::Handle<platform::Image> comes = origin, goes = dummy;
    const auto blend = [comes, goes](float share) {
        if (comes) comes->SetColour(platform::Colour(0xFFFFFF, share));
        if (goes) goes->SetColour(platform::Colour(0xFFFFFF, 1 - share));
    };
    dummy.Owner().SetActive(true);
    // Sets the first picture before the tween's first step: the dummy in full and the origin
    // unseen. At a share of 0.25 the origin has 0.25 and the dummy 0.75.
    blend(0);
    co_await tweens.Change(0.f, 1.f, seconds, blend, std::move(token), {.Way = platform::EaseLinear});
    if (goes) goes->Owner().SetActive(false);
}

void RegisterWidgets(platform::ComponentTable& table) {
    table.Add<ParamText>();
    table.Add<TextSlider>();
    table.Add<SceneObjectSwitch>();
    table.Add<WorldAnchor>();
    table.Add<SingleAnimationPlayer>();
    table.Add<TextColorTransition>();
    table.Add<RoutineRunner>();
    table.Add<TextManager>();
    RegisterCounters(table);
}

}   // namespace engine
