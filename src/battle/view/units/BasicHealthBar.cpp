/*
 * Keeps a plate over a unit and its numbers in step with the unit's health. Follow says whom to
 * track, and Initialize subscribes to the health; from then on changes arrive by event, while the
 * position is set anew in each late update.
 */
#include "battle/view/units/BasicHealthBar.h"

#include "battle/view/effects/WorldOverlay.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"

namespace battle {

void BasicHealthBar::Follow(platform::SceneObject& unit, float height, const std::string& damageIcon) {
    _unit = unit;
    _height = height;
    if (_damageIcon) _damageIcon->SetSprite(damageIcon);
    // Places the plate now, so it need not wait for the next late update.
    Place();
}

void BasicHealthBar::Initialize(IHealthServiceReadOnly& health, int damage) {
    _onHealth = health.HealthChangedEvent().Subscribe(
        [this](const HealthPointsPack& pack) { OnHealthServiceChangeEvent(pack); });
    // The event tells of changes to come, so the present state is shown by hand.
    OnHealthServiceChangeEvent({health.CurrentHealth(), health.MaxHealth(), health.CurrentShield()});
    SetDamage(damage);
}

void BasicHealthBar::SetDamage(int damage) {
    if (_damageText) _damageText->SetText(std::to_string(damage));
}

void BasicHealthBar::Deinitialize() { _onHealth.Remove(); }

void BasicHealthBar::OnHealthServiceChangeEvent(const HealthPointsPack& pack) {
    const int current = pack.CurrentPoints, maximum = pack.MaximumPoints;
    if (_hideIfHpFull && _body) _body->SetActive(current < maximum);
    if (_hpText) _hpText->SetText(std::to_string(current));
    // With 3 of 4 points the slider gets 0.75; a maximum of zero gives 0.
    if (_hpSlider) _hpSlider->SetValue(maximum > 0 ? static_cast<float>(current) / static_cast<float>(maximum) : 0);
    // With five marks and 3 points the first three are on; points beyond the last mark have none.
    for (std::size_t i = 0; i < _hitMarks.size(); ++i) _hitMarks[i]->SetActive(static_cast<int>(i) < current);
}

void BasicHealthBar::OnEnable() {
    // After everything has moved in this frame.
    _onLateUpdate = GetScene().Loop().LateUpdate.Subscribe([this] { Place(); });
}

void BasicHealthBar::Place() {
    if (_unit) _overlay.Place(Owner(), _unit->Place().Position() + WorldPoint(0, _height, 0));
}

}   // namespace battle
