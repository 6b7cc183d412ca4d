#pragma once
#include <functional>

#include "engine/ui/DragController.h"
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
    /// Lights the half below the finger, but no deck that would take nothing.
    void TrySelect(glm::vec2 pixel);
    bool IsDeckFull = false;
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

/// What a finger does with a card, whose picture follows it until it is dropped. A tap is one on its button.
class CardDragController final : public engine::DragController {
public:
    struct Answers {
        std::function<void()> Tap, DoubleTap;
        std::function<bool()> CanPickUp;
        std::function<void(platform::SceneObject& copy)> PickUp;   // the copy follows the finger
        std::function<void(DropPlace)> Drop;
    };

    CardDragController(platform::UserInterface& ui, platform::Templates& templates, Frames& frames)
        : DragController(frames), _ui(ui), _templates(templates) {}

    void Start(Answers answers, DeckAreas& areas);
    void Dispose() override;
    bool IsDragged() const noexcept { return bool(_copy); }

    platform::PointerAsyncHandler GetOnPointerClickAsyncHandler(CancellationToken ct) override {
        return {_button->Clicks(), std::move(ct)};
    }

private:
    float DoubleClickDuration() const override { return _doubleClickDuration; }
    void OnClick(const platform::PointerEvent& event) override;
    void OnDoubleClick(const platform::PointerEvent& event) override;
    bool MayDrag() const override { return !BlockDrag && _answers.CanPickUp(); }
    void OnBeginDrag(const platform::PointerEvent& event) override;
    void OnDrag(const platform::PointerEvent& event) override;
    void OnEndDrag(const platform::PointerEvent& event) override;

    platform::UserInterface& _ui;
    platform::Templates& _templates;
    platform::Handle<platform::Button> _button;
    platform::Handle<platform::SceneObject> _picture;   // what is dragged
    float _doubleClickDuration = 0.3f;

    Answers _answers;
    platform::Handle<DeckAreas> _areas;
    platform::Handle<platform::SceneObject> _copy;
    BOOST_DESCRIBE_CLASS(CardDragController, (), (), (), (_button, _picture, _doubleClickDuration))
};

}   // namespace screens
