#pragma once
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include "platform/input/IPointerSurface.h"
#include "platform/scene/Component.h"
#include "platform/ui/Graphic.h"

namespace platform {

/// A branch that can be drawn over or under others: those with a higher order come later, whatever their parents are.
/// Without an order of its own a canvas changes nothing.
class Canvas final : public Component {
public:
    explicit Canvas(UserInterface& ui) : _ui(ui) {}

    bool HasOwnOrder() const noexcept { return _ownOrder; }
    int Order() const noexcept { return _order; }
    void SetOrder(int order);
    void DropOrder();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    UserInterface& _ui;
    bool _ownOrder = false;
    int _order = 0;

    BOOST_DESCRIBE_CLASS(Canvas, (), (), (), (_ownOrder, _order))
};

/// Fades or greys a branch, or closes it to fingers.
class CanvasGroup final : public Component, public IPointerGate {
public:
    explicit CanvasGroup(UserInterface& ui) : _ui(ui) {}

    float Alpha() const noexcept { return _alpha; }
    void SetAlpha(float alpha) noexcept { _alpha = alpha; }
    /// Everything in it is multiplied with `tint`; at `grey` 1 it has no colours of its own left. For what is missing,
    /// sold or locked.
    void SetTone(const Colour& tint, float grey) noexcept { _tint = tint, _grey = grey; }
    const Colour& Tint() const noexcept { return _tint; }
    float Grey() const noexcept { return _grey; }
    /// False: its buttons give no clicks, but keep their looks and still cover what lies behind.
    bool IsInteractable() const noexcept { return _interactable; }
    void SetInteractable(bool interactable) noexcept { _interactable = interactable; }
    /// False: fingers reach what lies behind.
    bool TakesPointer() const noexcept { return _takesPointer; }
    void SetTakesPointer(bool takes) noexcept { _takesPointer = takes; }

    bool LetsPointerIn() const override { return _interactable || !IsEnabled(); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    UserInterface& _ui;
    float _alpha = 1;
    Colour _tint;
    float _grey = 0;
    bool _interactable = true, _takesPointer = true;

    BOOST_DESCRIBE_CLASS(CanvasGroup, (), (), (), (_alpha, _tint, _grey, _interactable, _takesPointer))
};

/// What stands below is seen and touched only inside the rectangle. Masks nest.
class Mask final : public Component {
public:
    explicit Mask(UserInterface& ui) : _ui(ui) {}
    float Radius() const noexcept { return _radius; }
    /// How far from its upper and lower edge things begin to fade, in units.
    glm::vec2 SoftEnds() const noexcept { return _soft * _softShares; }
    /// From 0 to 1: a page that stands at its top has nothing to hide there.
    void SetSoftShares(glm::vec2 shares) noexcept { _softShares = shares; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    UserInterface& _ui;
    float _radius = 0, _soft = 0;
    glm::vec2 _softShares{1};

    BOOST_DESCRIBE_CLASS(Mask, (), (), (), (_radius, _soft))
};

BOOST_DEFINE_ENUM_CLASS(ScreenFit, Screen, Column, Page)

/// Fits its rectangle to the screen, whatever size its parent has. The parent has to lie in the screen's middle.
///   Screen   all of it: grounds, veils, what backs the bars
///   Column   the column of 9:16 in which everything is arranged, in full height
///   Page     the column without what camera, clock and the lower edge cover: the first row begins at its top
class FitScreen final : public Component, public ILayout {
public:
    explicit FitScreen(UserInterface& ui) : _ui(ui) {}
    bool Arrange() override;

protected:
    void OnCreate() override { Arrange(); }
    void OnRestored() override { Arrange(); }

private:
    UserInterface& _ui;
    ScreenFit _fit = ScreenFit::Column;
    bool _tall = true;   // false: only the width is fitted

    BOOST_DESCRIBE_CLASS(FitScreen, (), (), (), (_fit, _tall))
};

}   // namespace platform
