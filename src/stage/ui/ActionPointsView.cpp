/*
 * Redraws the hero's action points whenever the points, the planned cost or the bonus change. The
 * setters keep or show their part and leave the rest to one routine, so they may come in any
 * order. That routine settles the stones first, because the spacing counts what is active.
 */
#include "stage/ui/ActionPointsView.h"

#include <algorithm>
#include <cstdlib>

#include <fmt/format.h>

#include "platform/ui/Layouts.h"
#include "platform/ui/Panel.h"
#include "platform/ui/Text.h"

namespace battle {

void ActionPointsView::SetPoints(int current, int max) {
    _current = current;
    _max = max;
    Show();
}

void ActionPointsView::SetPlanned(int cost) {
    _planned = cost;
    Show();
}

void ActionPointsView::SetBonus(int points) {
    _bonus->Owner().SetActive(points != 0);
    if (points != 0) _bonus->SetText(fmt::format("{} {}", points < 0 ? "-" : "+", std::abs(points)));
    Show();
}

void ActionPointsView::Show() {
    const int left = std::max(0, _current - _planned);
    // With more points than stones a single stone stands for them all: 5 stones and a maximum of 7
    // show one.
    const int count = _max > static_cast<int>(_stones.size()) ? 1 : _max;
    for (int i = 0; i < static_cast<int>(_stones.size()); ++i) {
        platform::Panel& stone = *_stones[static_cast<std::size_t>(i)];
        stone.Owner().SetActive(i < count);
        // With 5 points and 2 planned, 3 are left: stones 0 to 2 are full, 3 and 4 planned, later
        // ones spent.
        stone.SetStyle(i < left ? "point" : i < _current ? "point-planned" : "point-spent");
    }
    _number->SetText(std::to_string(left));
    _number->SetColour(_planned > 0 ? _possibleActionPointsColor : _defaultActionPointsColor);

    // They move together when there is little room.
    float rest = Owner().Rect()->Size().x;
    int gaps = -1;
    for (const auto& child : Owner().Children()) {
        if (!child->IsActive()) continue;
        rest -= child->Rect()->Size().x;
        ++gaps;
    }
    // Too little room makes the rest negative, and the gap with it. One child or none has no gap
    // to divide by.
    _row->SetGap(gaps < 1 ? _gap : std::min(_gap, rest / float(gaps)));
}

}   // namespace battle
