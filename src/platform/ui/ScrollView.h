#pragma once
#include "platform/input/IPointerSurface.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Handle.h"
#include "platform/ui/Graphic.h"

namespace platform {

class Mask;

/// Tells how far a page is scrolled: 1 is the top, 0 the foot. Off while everything fits.
class Scrollbar final : public Component {
public:
    void Show(float value, float seenShare);

private:
    Handle<SceneObject> _knob;   // moves inside this object's rectangle

    BOOST_DESCRIBE_CLASS(Scrollbar, (), (), (), (_knob))
};

/// Lets a finger move a content that is longer than its window. The object needs a graphic that takes the pointer, and
/// a Mask if what stands outside should not be seen; `soft` ends of the mask fade where the page goes on.
class ScrollView final : public Component,
                         public ILayout,
                         public IPointerCatch,
                         public IDragBegin,
                         public IDrag,
                         public IDragEnd {
public:
    explicit ScrollView(UserInterface& ui) : _ui(ui) {}

    void SetContent(SceneObject& content);

    /// 1 is the top (or the left), 0 the other end.
    float Value() const;
    void SetValue(float value);
    /// Brings an object of the content into the window, as far as possible into its middle.
    void ShowObject(const SceneObject& object);
    /// The same, but it glides there.
    void GlideTo(const SceneObject& object);

    bool Arrange() override;

    bool Catch() override;
    bool OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnDisable() override { _isDragged = _springs = false, _speed = 0, _goal = {}; }
    void OnRestored() override { _shownShare = -1; }   // the thumb stands as its template says
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    int Axis() const noexcept { return _vertical ? 1 : 0; }
    float Overhang() const;   // how much of the content does not fit
    float Offset() const;     // how far it is moved; 0: its beginning is seen
    void SetOffset(float offset);
    float OffsetOf(const SceneObject& object) const;   // at which the object stands in the middle

    UserInterface& _ui;
    Handle<SceneObject> _content;
    Handle<Scrollbar> _scrollbar;
    bool _vertical = true;
    bool _stops = false;   // at its ends, instead of giving way: a picture would show its edge there
    Handle<Mask> _mask;
    Handle<SceneObject> _goal;   // where it glides to
    bool _isDragged = false;
    bool _springs = false;   // back from beyond an end
    float _moved = 0;        // by the finger since the last frame
    float _speed = 0;        // units per second
    float _shownValue = -1, _shownShare = -1;

    BOOST_DESCRIBE_CLASS(ScrollView, (), (), (), (_content, _scrollbar, _vertical, _stops))
};

}   // namespace platform
