#pragma once
#include <vector>

#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/tween/Tweens.h"

namespace platform {
class Panel;
class Row;
class Text;
}   // namespace platform

namespace battle {

/// The hero's action points, a stone for each. Those that a planned action would cost are only outlined. More points
/// than there are stones are shown as a number. What is won or lost stands behind the last one.
class ActionPointsView final : public platform::Component {
public:
    explicit ActionPointsView(platform::Tweens& tweens) : _tweens(tweens) {}
    void SetPoints(int current, int max);
    void SetPlanned(int cost);
    void SetBonus(int points);   // 0: none
    /// There are too few of them.
    void Blink();

private:
    void Show();

    platform::Tweens& _tweens;
    platform::Tween _blinking;
    bool _isLit = false;
    std::vector<platform::Handle<platform::Panel>> _stones;
    platform::Handle<platform::Row> _row;
    platform::Handle<platform::Text> _number, _bonus;
    float _gap = 0;   // between stones that have room enough
    int _current = 0, _max = 0, _planned = 0;

    BOOST_DESCRIBE_CLASS(ActionPointsView, (), (), (), (_stones, _row, _number, _bonus, _gap))
};

}   // namespace battle
