#pragma once
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include "platform/scene/Handle.h"
#include "platform/ui/Graphic.h"

namespace platform {

BOOST_DEFINE_ENUM_CLASS(Along, Start, Middle, End, Spread)
BOOST_DEFINE_ENUM_CLASS(Across, Start, Middle, End, Fill, Keep)

/// Brings the layouts of a branch up to date at once, from the leaves upwards. Without it that happens before the next
/// picture.
void RebuildLayout(SceneObject& branch);

/// What Row and Column share. Only active children take part, in their order.
class LineLayout : public Component, public ILayout {
public:
    bool Arrange() override;
    void SetGap(float gap) noexcept { _gap = gap; }

protected:
    explicit LineLayout(int axis) : _axis(axis) {}
    void OnCreate() override { Arrange(); }

private:
    int _axis;

protected:
    float _gap = 12;
    glm::vec4 _padding{0};         // left, top, right, bottom
    Along _along = Along::Start;   // where they stand if there is room left
    Across _across = Across::Middle;
    bool _share = false;         // children divide the whole length evenly
    Handle<SceneObject> _rest;   // this child takes what the others leave
    float _restMost = 0;         // but no more than this, if it is given
    bool _fit = false;           // its own length follows the children

    BOOST_DESCRIBE_CLASS(LineLayout, (), (), (_gap, _padding, _along, _across, _share, _rest, _restMost, _fit), ())
};

/// Children from left to right.
class Row final : public LineLayout {
public:
    Row() : LineLayout(0) {}
    BOOST_DESCRIBE_CLASS(Row, (LineLayout), (), (), ())
};

/// Children from top to bottom.
class Column final : public LineLayout {
public:
    Column() : LineLayout(1) {}
    BOOST_DESCRIBE_CLASS(Column, (LineLayout), (), (), ())
};

/// Children in cells of equal size, row by row from the upper left corner.
class Grid final : public Component, public ILayout {
public:
    bool Arrange() override;

protected:
    void OnCreate() override { Arrange(); }

private:
    int _columns = 1;
    glm::vec2 _gap{12};
    glm::vec2 _cell{0};            // 0: the width is divided; the height is the first child's
    Along _along = Along::Start;   // of a row that is not full
    bool _fit = false;             // its own height follows

    BOOST_DESCRIBE_CLASS(Grid, (), (), (), (_columns, _gap, _cell, _along, _fit))
};

/// A panel around what stands in it: its own height (or width) follows that child, which hangs from its upper edge.
class FitAround final : public Component, public ILayout {
public:
    bool Arrange() override;

protected:
    void OnCreate() override { Arrange(); }

private:
    Handle<SceneObject> _child;
    bool _wide = false;   // the width follows, too
    float _more = 0;      // beyond the child
    float _leastHeight = 0;
    float _mostHeight = 0;   // if it is given; a list scrolls from then on

    BOOST_DESCRIBE_CLASS(FitAround, (), (), (), (_child, _wide, _more, _leastHeight, _mostHeight))
};

}   // namespace platform
