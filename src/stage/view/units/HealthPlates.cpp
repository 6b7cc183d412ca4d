#include "stage/view/units/HealthPlates.h"

#include <algorithm>

#include "platform/scene/Scene.h"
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

}   // namespace

HealthPlates::HealthPlates(platform::Scene& scene)
    // After everything has moved in this frame.
    : _onLateUpdate(scene.Loop().LateUpdate.Subscribe([this] { Arrange(); })) {}

void HealthPlates::Arrange() {
    // Who stands in one row keeps his turn.
    if (!std::ranges::is_sorted(_plates, {}, &BasicHealthBar::Distance)) {
        std::ranges::stable_sort(_plates, {}, &BasicHealthBar::Distance);
    }
    _taken.clear();
    for (BasicHealthBar* plate : _plates) {
        platform::RectArea area = plate->Place();
        const float up = WayUp(area, _taken);
        plate->GiveWay(up);
        area.Min.y += up, area.Max.y += up;
        const auto isCovered = [&](const BasicHealthBar* other) {
            const platform::RectArea head = other->Head();
            return other != plate && head.Min.x < area.Max.x && head.Max.x > area.Min.x && head.Min.y < area.Max.y &&
                   head.Max.y > area.Min.y;
        };
        plate->SetVeiled(std::ranges::any_of(_plates, isCovered));
        const auto below = [](const auto& one, const auto& other) { return one.Min.y < other.Min.y; };
        _taken.insert(std::ranges::upper_bound(_taken, area, below), area);
    }
}

}   // namespace battle
