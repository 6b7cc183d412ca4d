/*
 * Shows numbers and words over units as pooled texts. An EffectView asks LookOf for the value,
 * template and clip, rents a label, lists it under a running number and lets its FloatingText
 * rise; TakeAway gives it back by that number. Hide takes away what is listed, whereas Release
 * empties the list and lets each text finish by itself.
 */
#include "stage/view/effects/EffectViews.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>

#include "platform/animator/Animator.h"
#include "platform/localization/Localization.h"
#include "platform/ui/Text.h"

namespace battle {

// The text

Task<> FloatingText::RiseAsync(const platform::SceneObject& from, std::string text, std::string clip,
                               CancellationToken ct) {
    _from = from;
    _text->SetText(std::move(text));
    // Placed at once, so that it is not seen at an old spot until the next late update.
    Follow();
    _rise = _animation->PlayAsync(std::move(clip));
    co_await _rise.WaitAsync(ct);
}

Task<> FloatingText::StayAsync() {
    // From now on Follow only keeps the text inside the screen. The clip that already runs is
    // waited for, not begun anew.
    _from = {};
    return _rise;
}

void FloatingText::OnEnable() {
    // After everything has moved in this frame.
    _onLateUpdate = GetScene().Loop().LateUpdate.Subscribe([this] { Follow(); });
}

void FloatingText::Follow() {
    if (_from) _overlay.Place(Owner(), _from->Place().Position());
    // Over a tall foe in the last row, or one in an outer column, it would drift out of the picture.
    constexpr float kOutline = 8;
    const platform::Transform& words = _text->Owner().Place();
    const glm::vec2 size(_text->RightOf(_text->CharacterCount()) - _text->LeftEdge() + 2 * kOutline, _text->TypeSize()),
        half = size * glm::vec2(words.LossyScale()) * 0.5f, middle(words.Position());
    const platform::RectArea screen = _overlay.Root().Rect()->Area();
    // A text 84 wide counts as 100 with its outline, so half is 50 at scale 1. On a screen from 0
    // to 1000 a middle at 980 is clamped to 950, and the owner moves by -30.
    const glm::vec2 inside = glm::clamp(middle, screen.Min + half, screen.Max - half);
    Owner().Place().SetPosition(Owner().Place().Position() + WorldPoint(inside - middle, 0));
}

// Who shows it

Task<> EffectView::ShowAsync(EffectContext context, CancellationToken ct) {
    const Look look = LookOf(context.Get<int>(_valueName));
    if (!context.Pool()) throw std::logic_error(fmt::format("The effect {} needs a pool.", Owner().Name()));
    co_await EffectPlayer::ShowAsync(context, ct);

    platform::SceneObject& label = context.Pool()->Rent(look.Label, &_overlay.Root());
    const int number = ++_lastNumber;
    // Listed before the checks below can raise, so that Hide can still give the label back.
    _shown.push_back({number, look.Label, label, context.Pool()});
    auto* text = label.Get<FloatingText>();
    if (!text) throw std::runtime_error(fmt::format("templates/{}.xml needs a FloatingText.", look.Label));
    std::string words = platform::FillNumbered(_texts.Text(_textFormatLocalized), {look.Value});
    try {
        co_await text->RiseAsync(Owner(), std::move(words), look.Clip, ct);
    } catch (...) {
        TakeAway(number);
        throw;
    }
    if (_disableAfterPlay) TakeAway(number);
}

void EffectView::Hide() {
    while (!_shown.empty()) TakeAway(_shown.back().Number);
    EffectPlayer::Hide();
}

void EffectView::Release() {
    // The list is emptied first, so a show that ends later finds no number to take away and leaves
    // the text to EndAlone.
    for (Shown& text : std::exchange(_shown, {})) ForgetCosmetic(EndAlone(std::move(text)), "the last words of a unit");
}

Task<> EffectView::EndAlone(Shown text) {
    const Ref pool = text.Pool.Lock();
    if (text.Object) co_await text.Object->Get<FloatingText>()->StayAsync();
    // Tested again, since the object may have been destroyed while its clip ran.
    if (pool && text.Object) pool->Return(text.Label, *text.Object);
}

void EffectView::TakeAway(int number) {
    const auto found = std::ranges::find(_shown, number, &Shown::Number);
    if (found == _shown.end()) return;
    const Shown gone = std::move(*found);   // giving it back ends its clip, whose waiter comes here again
    _shown.erase(found);
    const Ref pool = gone.Pool.Lock();
    if (pool && gone.Object) pool->Return(gone.Label, *gone.Object);
}

// What they say

EffectView::Look HpChangesEffectView::LookOf(int value) const {
    // Widened first, because the amount of the lowest int, 2147483648, does not fit an int.
    const std::int64_t amount = std::abs(std::int64_t{value});
    if (value > 0) return {fmt::format("+{}", amount), _label, _clip};
    // With a limit of 10, a value of -10 is heavy and -9 is not.
    const bool isHeavy = _heavyDamage > 0 && amount >= _heavyDamage;
    return {fmt::format("-{}", amount), _damageLabel, isHeavy ? _heavyClip : _clip};
}

EffectView::Look StunEffectView::LookOf(int value) const {
    return {std::to_string(std::abs(std::int64_t{value})), _label, _clip};
}

}   // namespace battle
