#pragma once
#include <vector>

#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/ui/Colour.h"

namespace platform {
class Panel;
class Row;
class Text;
}   // namespace platform

namespace battle {

/// The hero's action points: their number, and a stone for each as long as there are enough. Those that a planned
/// action would cost are only outlined, and the number is what would be left. What is won or lost stands behind the
/// last one.
class ActionPointsView final : public platform::Component {
public:
    void SetPoints(int current, int max);
    void SetPlanned(int cost);
    void SetBonus(int points);   // 0: none

private:
    void Show();

    std::vector<platform::Handle<platform::Panel>> _stones;
    platform::Handle<platform::Row> _row;
    platform::Handle<platform::Text> _number, _bonus;
    platform::Colour _defaultActionPointsColor, _possibleActionPointsColor;
    float _gap = 0;   // between stones that have room enough
    int _current = 0, _max = 0, _planned = 0;

    BOOST_DESCRIBE_CLASS(ActionPointsView, (), (), (),
                         (_stones, _row, _number, _bonus, _defaultActionPointsColor, _possibleActionPointsColor, _gap))
};

}   // namespace battle
