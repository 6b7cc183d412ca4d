/*
 * Shows a unit's health, planned loss and damage on a plate and keeps that plate over the unit on
 * the screen. Follow binds the figure and Initialize the health, whose changes run through
 * OnHealthServiceChangeEvent into ShowHealth; SetPlanned joins them there. The _loss tween writes
 * to the rear slider, so it is killed before ShowHealth sets that slider anew. In each frame
 * GiveWay has to come after Place, because it adds its shift to the position that Place has set.
 */
#include "stage/view/units/BasicHealthBar.h"

#include <cmath>

#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "stage/view/effects/WorldOverlay.h"
#include "stage/view/units/HealthPlates.h"

namespace battle {

static constexpr float kFromEdge = 6;   // of the screen

void BasicHealthBar::Follow(platform::SceneObject& unit, float height, const std::string& damageIcon) {
    _unit = unit;
    _height = height;
    const bool strikes = !damageIcon.empty();
    if (_damage) _damage->SetActive(strikes);
    if (_damageIcon && strikes) _damageIcon->SetSprite(damageIcon);
    Place();
}

void BasicHealthBar::Initialize(IHealthServiceReadOnly& health, int damage) {
    _loss.Kill();
    _planned.reset();
    // If 30 were left here, a new unit with 12 would seem to have lost 18 and start the shrinking.
    _health = 0;   // its last unit's
    _onHealth = health.HealthChangedEvent().Subscribe(
        [this](const HealthPointsPack& pack) { OnHealthServiceChangeEvent(pack); });
    // The subscription tells of later changes, so the present values go through the same handler
    // by hand.
    OnHealthServiceChangeEvent({health.CurrentHealth(), health.MaxHealth(), health.CurrentShield()});
    SetDamage(damage);
}

void BasicHealthBar::SetDamage(int damage) {
    if (_damageText) _damageText->SetText(std::to_string(damage));
}

void BasicHealthBar::SetPlanned(std::optional<int> health) {
    _loss.Kill();
    _planned = health;
    ShowHealth();
}

void BasicHealthBar::ShowStatuses(const IStatusable* unit) {
    if (_statuses) _statuses->Follow(unit);
}

void BasicHealthBar::Deinitialize() {
    ShowStatuses(nullptr);
    _onHealth.Remove();
    _loss.Kill();
}

void BasicHealthBar::OnHealthServiceChangeEvent(const HealthPointsPack& pack) {
    const int current = pack.CurrentPoints, maximum = pack.MaximumPoints;
    const int before = std::exchange(_health, current);
    _maximum = maximum;
    if (_hideIfHpFull && _body) _body->SetActive(current < maximum);
    _loss.Kill();
    ShowHealth();
    // After ShowHealth, which has already put the rear slider at the new health; LetGo lifts it
    // back to the old one.
    if (current < before && _lossSlider) LetGo(static_cast<float>(before));
    for (std::size_t i = 0; i < _hitMarks.size(); ++i) _hitMarks[i]->SetActive(static_cast<int>(i) < current);
}

void BasicHealthBar::ShowHealth() {
    for (const auto& slider : {_hpSlider, _lossSlider}) {
        // At least 1, so that a maximum of 0 still leaves the slider a range.
        if (slider) slider->SetRange(0, static_cast<float>(std::max(_maximum, 1)));
    }
    // With a health of 20 and a plan of 14 the front slider stands at 14 and the rear one at 20,
    // which leaves 6 to be seen between them. A plan above the health changes nothing.
    if (_hpSlider) _hpSlider->SetValue(static_cast<float>(std::min(_planned.value_or(_health), _health)));
    if (_lossSlider) _lossSlider->SetValue(static_cast<float>(_health));
    // Each number has its place and its size, but only one of them is seen.
    const bool isPlanned = _planned && *_planned < _health;
    if (_hpText) {
        _hpText->Owner().SetActive(!isPlanned);
        _hpText->SetText(std::to_string(_health));
    }
    if (_plannedText) {
        _plannedText->Owner().SetActive(isPlanned);
        if (isPlanned) _plannedText->SetText(*_planned == 0 ? "<sprite name=skull>" : std::to_string(*_planned));
    }
}

void BasicHealthBar::LetGo(float before) {
    // The share of the whole time that is spent holding. With 0.3 s of hold and 0.6 s of shrinking
    // it is 1/3; at a share of 2/3 half is gone, so a fall from 20 to 14 shows 17. The easing has
    // to be linear for shares to match seconds.
    const float hold = _lossHold / (_lossHold + _lossDuration);
    _lossSlider->SetValue(before);
    _loss = _tweens.Run(_lossHold + _lossDuration,
                        [this, before, hold](float share) {
                            const float gone = std::max(0.f, (share - hold) / (1 - hold));
                            _lossSlider->SetValue(glm::mix(before, static_cast<float>(_health), gone));
                            return true;
                        },
                        DestroyToken(), {.Way = platform::EaseLinear});
}

void BasicHealthBar::OnEnable() {
    // Forgotten so that the first GiveWay takes its place at once instead of sliding there from an
    // old one.
    _up.reset();
    _plates.Add(*this);
}
void BasicHealthBar::OnDisable() { _plates.Remove(*this); }

float BasicHealthBar::Distance() const { return _unit ? _unit->Place().Position().z : 0; }

platform::RectArea BasicHealthBar::Place() {
    if (_unit) {
        const WorldPoint above = _unit->Place().Position() + WorldPoint(0, _height, 0), half(0.5f, 0, 0);
        _overlay.Place(Owner(), above);
        // The width on the screen of one world unit at the unit's depth. If it is 60 and
        // _tileWidth is 80, the plate is scaled to 0.75.
        const float tile = glm::distance(_overlay.PointOf(above - half), _overlay.PointOf(above + half));
        if (_tileWidth > 0 && tile > 0) Owner().Place().SetLocalScale(WorldPoint(tile / _tileWidth));
    }
    const float scale = Owner().Place().LocalScale().x;
    const auto areaOf = [scale](const platform::SceneObject& part) {
        // The middle is converted with the scale included, but the size is local and has to be
        // multiplied by it.
        const glm::vec2 middle = part.Place().PointToWorld({part.Rect()->Area().Middle(), 0}),
                        half = part.Rect()->Size() * scale * 0.5f;
        return platform::RectArea{middle - half, middle + half};
    };
    platform::RectArea area = areaOf(*_body);
    if (_statuses && _statuses->Owner().Rect()->Size().x > 0) {
        const platform::RectArea above = areaOf(_statuses->Owner());
        area = {glm::min(area.Min, above.Min), glm::max(area.Max, above.Max)};
    }
    // In an outer column it stands beside its unit rather than half out of sight.
    const platform::RectArea screen = _overlay.Root().Rect()->Area();
    // With a left screen edge at 0, a plate that begins at -10 moves 16 to the right. The returned
    // area is shifted as well, so it matches what is seen.
    const glm::vec2 aside(
        std::max(screen.Min.x + kFromEdge - area.Min.x, 0.f) - std::max(area.Max.x - screen.Max.x + kFromEdge, 0.f), 0);
    Owner().Place().SetPosition(Owner().Place().Position() + WorldPoint(aside, 0));
    return {area.Min + aside, area.Max + aside};
}

void BasicHealthBar::SetVeiled(bool veiled) {
    const bool isRead = _planned.has_value();   // he aims at this one
    if (_veil) _veil->SetAlpha(Near(_veil->Alpha(), veiled && !isRead ? _veiledAlpha : 1));
}

/// Most of the way from one value to another, however long a frame takes.
float BasicHealthBar::Near(float from, float to) const {
    // Depends on elapsed time, not on the number of frames: with a duration of 0.1 s, two frames
    // of 0.05 s leave the same 37% of the way as one of 0.1 s. A duration of 0 arrives at once.
    const float rest = _slideDuration > 0 ? std::exp(-GetScene().GetFrames().DeltaTime() / _slideDuration) : 0;
    return glm::mix(to, from, rest);
}

void BasicHealthBar::GiveWay(float up) {
    _up = Near(_up.value_or(up), up);
    Owner().Place().SetPosition(Owner().Place().Position() + WorldPoint(0, *_up, 0));
}

}   // namespace battle
