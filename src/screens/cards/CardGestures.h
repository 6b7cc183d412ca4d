#pragma once
#include <functional>

#include "platform/input/PointerEvents.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Button.h"
#include "platform/ui/UserInterface.h"

namespace screens {
using namespace base;

/// The two halves of the deck's tab, between which cards are dragged.
class DeckAreas final : public platform::Component {
public:
    explicit DeckAreas(platform::UserInterface& ui) : _ui(ui) {}

    platform::SceneObject& DragParent() const { return *_dragParent; }
    bool IsOnDeck(glm::vec2 pixel) const { return IsOn(*_deck, pixel); }
    /// Lights the half below the finger.
    void TrySelect(glm::vec2 pixel);
    void Deselect();

private:
    bool IsOn(platform::SceneObject& area, glm::vec2 pixel) const;

    platform::UserInterface& _ui;
    platform::Handle<platform::SceneObject> _dragParent, _deck, _library, _deckLight, _libraryLight;
    BOOST_DESCRIBE_CLASS(DeckAreas, (), (), (), (_dragParent, _deck, _library, _deckLight, _libraryLight))
};

enum class DropPlace {
    Deck,
    Elsewhere,
    Nowhere   // the system took the finger away: the player has decided nothing
};

/// Tells a tap on a card from a double tap and from a drag, and carries its picture below the finger.
class CardGestures final : public platform::Component,
                           public platform::IDragBegin,
                           public platform::IDrag,
                           public platform::IDragEnd {
public:
    struct Answers {
        std::function<void()> Tap, DoubleTap;
        std::function<bool()> CanPickUp;
        std::function<void()> PickUp;
        std::function<void(DropPlace)> Drop;
    };

    CardGestures(platform::UserInterface& ui, platform::Templates& templates, Frames& frames)
        : _ui(ui), _templates(templates), _frames(frames) {}

    void Start(Answers answers, DeckAreas& areas);
    void Stop();
    bool IsDragged() const noexcept { return bool(_copy); }

    /// A lesson leaves only some of them open.
    bool BlockDrag = false, BlockClick = false;

    bool OnDragBegin(const platform::PointerEvent& event) override;
    void OnDrag(const platform::PointerEvent& event) override;
    void OnDragEnd(const platform::PointerEvent& event) override;

private:
    Task<> ListenAsync(CancellationToken ct);

    platform::UserInterface& _ui;
    platform::Templates& _templates;
    Frames& _frames;
    platform::Handle<platform::Button> _button;
    platform::Handle<platform::SceneObject> _picture;   // what is dragged
    float _doubleClickDuration = 0.3f;

    Answers _answers;
    platform::Handle<DeckAreas> _areas;
    platform::Handle<platform::SceneObject> _copy;
    CancellationSource _cts;
    BOOST_DESCRIBE_CLASS(CardGestures, (), (), (), (_button, _picture, _doubleClickDuration))
};

}   // namespace screens
