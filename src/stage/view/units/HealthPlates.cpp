#include "stage/view/units/HealthPlates.h"

#include <algorithm>

#include "platform/scene/Scene.h"
#include "stage/view/effects/WorldOverlay.h"
#include "stage/view/units/BasicHealthBar.h"

namespace battle {

namespace {

/// How far up it is free. The taken areas come from below upwards, so one look at each is enough.
float WayUp(const platform::RectArea& area, const std::vector<platform::RectArea>& taken) {
    float up = 0;
    for (const auto& other : taken) {
        const bool isBeside = area.Max.x <= other.Min.x || area.Min.x >= other.Max.x;
        const bool isApart = area.Max.y + up <= other.Min.y || area.Min.y + up >= other.Max.y;
        if (!isBeside && !isApart) up = other.Max.y - area.Min.y;
    }
    return up;
}

bool Overlap(const platform::RectArea& one, const platform::RectArea& other) {
    return one.Min.x < other.Max.x && one.Max.x > other.Min.x && one.Min.y < other.Max.y && one.Max.y > other.Min.y;
}

}   // namespace

HealthPlates::HealthPlates(platform::Scene& scene, WorldOverlay& overlay)
    : _overlay(overlay),
      // After everything has moved in this frame.
      _onLateUpdate(scene.Loop().LateUpdate.Subscribe([this] { Arrange(); })) {}

/// From his feet to his helmet; empty when there is none.
platform::RectArea HealthPlates::HeroArea() const {
    if (!_hero || !_hero->IsActive()) return {};
    constexpr float kHalfWidth = 0.3f, kHeight = 1.5f;   // tiles
    const WorldPoint feet = _hero->Place().Position();
    const glm::vec2 one = _overlay.PointOf(feet - WorldPoint(kHalfWidth, 0, 0)),
                    other = _overlay.PointOf(feet + WorldPoint(kHalfWidth, kHeight, 0));
    return {glm::min(one, other), glm::max(one, other)};
}

void HealthPlates::Arrange() {
    // Who stands in one row keeps his turn.
    if (!std::ranges::is_sorted(_plates, {}, &BasicHealthBar::Distance)) {
        std::ranges::stable_sort(_plates, {}, &BasicHealthBar::Distance);
    }
    _taken.clear();
    const platform::RectArea hero = HeroArea();
    for (BasicHealthBar* plate : _plates) {
        platform::RectArea area = plate->Place();
        const float up = WayUp(area, _taken);
        plate->GiveWay(up);
        area.Min.y += up, area.Max.y += up;
        plate->SetVeiled(Overlap(hero, area));
        const auto below = [](const auto& one, const auto& other) { return one.Min.y < other.Min.y; };
        _taken.insert(std::ranges::upper_bound(_taken, area, below), area);
    }
}

}   // namespace battle
