#pragma once
#include <boost/describe/class.hpp>
#include <glm/vec2.hpp>

#include "engine/ui/CollectionController.h"
#include "looks/CardView.h"
#include "platform/input/PointerEvents.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Tweens.h"
#include "rules/abilities/IAbilityCard.h"

namespace platform {
class Canvas;
class CanvasGroup;
class Slider;
}   // namespace platform

namespace battle {

class BuffIndicator;
class HandSlotView;

/// Hears what a finger does on the cards.
class IHandSlotGestures : public virtual Object {
public:
    virtual void SlotDown(HandSlotView& slot) = 0;
    virtual void SlotUp(HandSlotView& slot) = 0;
    virtual void SlotClick(HandSlotView& slot) = 0;
    /// False refuses the drag.
    virtual bool SlotBeginDrag(HandSlotView& slot, const platform::PointerEvent& event) = 0;
    virtual void SlotDrag(HandSlotView& slot, const platform::PointerEvent& event) = 0;
    virtual void SlotEndDrag(HandSlotView& slot, const platform::PointerEvent& event) = 0;
};

/// One card of the hand: its face, its marks and where it stands. It has a place in the row to which it always returns,
/// and a pose (raised, lowered, turned with the fan) that its inner part takes there.
class HandSlotView final : public engine::CollectionItemController<Ref<IHandSlot>>,
                           public platform::IPointerDown,
                           public platform::IPointerUp,
                           public platform::IPointerClick,
                           public platform::IDragBegin,
                           public platform::IDrag,
                           public platform::IDragEnd {
public:
    explicit HandSlotView(platform::Tweens& tweens) : _tweens(tweens) {}

    /// Begins to show the model's card and to follow its changes, until `Dispose`.
    void Initialize(IHandSlotGestures& gestures);
    void Dispose();

    // What the player may do with it
    /// It is his turn. A card that he cannot pay is no more usable for that.
    void SetUsable(bool usable);
    bool Usable() const { return _usable && Model() && Model()->EnoughAp(); }
    bool CanDrag = true, CanClick = true, CanHolding = true;
    void SetInputEnable(bool enabled) { CanDrag = CanClick = CanHolding = enabled; }

    bool Selected() const noexcept { return _selected; }
    void Select(bool selected);
    void UpdateColor();   // cost and points may have changed

    /// A finger is on it: it rises a little.
    void SetPressed(bool pressed);

    // Hold
    void ShowHold(float progress);
    void EndHold();

    // Tutorials
    /// Over the veil that darkens the rest of the screen.
    void ShowHighlight();
    void HideHighlight();
    /// The same, with an arrow: hold this one.
    void ShowHoldHint();
    void HideHoldHint();

    // Motion, in the row's own space
    struct RowPlace {
        glm::vec2 Middle{0};
        float Degrees = 0, Scale = 1;
        int Order = 0;   // among the cards; what moves by itself is over all of them
    };
    /// Gives it another place. It slides there, or stands there at once if the time is 0.
    void SetPlace(const RowPlace& place, float seconds);
    const RowPlace& GetPlace() const noexcept { return _place; }
    /// From the deck to its place.
    Task<> ShowFromDeckAsync(glm::vec2 deck, float seconds, CancellationToken ct);
    Task<> HideToDeckAsync(glm::vec2 deck, float seconds, CancellationToken ct);
    /// It has been played: gone at once.
    void Vanish();
    float Alpha() const;

    // Drag
    bool IsDragged() const noexcept { return _dragged; }
    /// From here on the slot stands at the finger. `grip` is the way from there to the card's middle.
    void BeginDrag(glm::vec2 finger, glm::vec2 grip);
    /// Away from the hand nothing is seen of it: it would hide what it is for.
    void DragTo(glm::vec2 finger, bool overHand);
    /// Back to its place, unless it has been played meanwhile.
    void EndDrag();

    void OnPointerDown(const platform::PointerEvent&) override;
    void OnPointerUp(const platform::PointerEvent&) override;
    void OnPointerClick(const platform::PointerEvent&) override;
    bool OnDragBegin(const platform::PointerEvent& event) override;
    void OnDrag(const platform::PointerEvent& event) override;
    void OnDragEnd(const platform::PointerEvent& event) override;

    platform::SoundName CardUpSoundEvent, CardDownSoundEvent, CardPlaySoundEvent;

private:
    struct Pose {
        glm::vec2 Offset{0};
        float Degrees = 0, Scale = 1, Glow = 0, Shade = 0;
        bool operator==(const Pose&) const = default;
    };
    void UpdateCardInfo();
    void TakePose();   // the one that its state asks for
    void Apply(const Pose& pose);
    Task<> Fly(glm::vec2 from, glm::vec2 to, bool appears, float seconds, CancellationToken ct);
    void SetInHand(float share);   // 0: in the deck, 1: in the hand
    void StandAt(glm::vec2 middle);
    void Raise();
    void Settle();
    glm::vec2 Standing() const;

    platform::Tweens& _tweens;
    platform::Handle<CardView> _cardView;
    platform::Handle<BuffIndicator> _discount, _damageBuffIndicator;
    platform::Handle<platform::CanvasGroup> _canvasGroup, _glow;
    platform::Handle<platform::SceneObject> _body;   // takes the pose
    platform::Handle<platform::SceneObject> _holdHint;
    platform::Handle<platform::Canvas> _canvas;
    platform::Handle<platform::Slider> _holdingSlider;
    float _selectedLift = 0, _pressedLift = 0, _waitingLift = 0, _deckScale = 1;
    float _poseDuration = 0;   // seconds

    bool _usable = false, _selected = false, _pressed = false, _dragged = false;
    glm::vec2 _grip{0};
    RowPlace _place;
    Pose _pose;
    platform::Tween _posing, _moving, _showing;
    IHandSlotGestures* _gestures = nullptr;   // while it shows a card
    Subscription _onCardChange;

    BOOST_DESCRIBE_CLASS(HandSlotView, (), (CardUpSoundEvent, CardDownSoundEvent, CardPlaySoundEvent), (),
                         (_cardView, _discount, _damageBuffIndicator, _canvasGroup, _glow, _body, _holdHint, _canvas,
                          _holdingSlider, _selectedLift, _pressedLift, _waitingLift, _deckScale, _poseDuration))
};

}   // namespace battle
