/*
 * Draws the action points as a row of stones, or as one stone with a number when the maximum
 * exceeds the stones at hand. Both setters store their values and redraw everything.
 */
#include "battle/ui/ActionPointsView.h"

#include <algorithm>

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

void ActionPointsView::Show() {
    // A plan dearer than the points shows 0.
    const int left = std::max(0, _current - _planned);
    const bool asNumber = _max > static_cast<int>(_stones.size());
    const int count = asNumber ? 1 : _max;
    for (int i = 0; i < static_cast<int>(_stones.size()); ++i) {
        platform::Panel& stone = *_stones[static_cast<std::size_t>(i)];
        stone.Owner().SetActive(i < count);
        // With 5 points and 2 planned, stones 0 to 2 are free, 3 and 4 planned, the rest spent.
        stone.SetStyle(i < left ? "point" : i < _current ? "point-planned" : "point-spent");
    }
    _number->Owner().SetActive(asNumber);
    _number->SetText(std::to_string(left));

    // One stone has no gap, and the division below would be by zero.
    if (count < 2) return _row->SetGap(_gap);
    const float room = Owner().Rect()->Size().x;
    const float stones = _stones.front()->Owner().Rect()->Size().x * float(count);
    // Six stones of 20 in a room of 100 give (100 - 120) / 5 = -4, so they overlap slightly.
    _row->SetGap(std::min(_gap, (room - stones) / float(count - 1)));
}

}   // namespace battle
