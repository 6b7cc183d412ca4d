#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/cards/Screens.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Button.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Text.h"
#include "platform/ui/TextField.h"

namespace meta {
class IDeckMetaService;
}
namespace platform {
class Audio;
class Templates;
}   // namespace platform

namespace screens {
using namespace base;

/// A deck in the list: its name, which can be written anew, a mark on the current one, and the way to throw it away.
class DeckEditor final : public platform::Component {
public:
    platform::TextField& Field() const { return *_field; }
    platform::Button& ChooseButton() const { return *_chooseButton; }
    platform::Button& RemoveButton() const { return *_removeButton; }

    const std::string& DeckName() const noexcept { return _deckName; }   // as it is stored
    void Show(std::string deckName, bool isSelected);
    /// Behind the last letter of what stands there now.
    void UpdateMarker(const std::string& name);

private:
    platform::Handle<platform::TextField> _field;
    platform::Handle<platform::Text> _line;                // of the field
    platform::Handle<platform::SceneObject> _textMarker;   // a pen: the name can be written anew
    platform::Handle<platform::Button> _chooseButton, _removeButton;
    platform::Handle<platform::Panel> _chooseImage;
    platform::Handle<platform::SceneObject> _check;
    std::string _selectedStyle, _deselectedStyle;
    std::string _deckName;
    BOOST_DESCRIBE_CLASS(DeckEditor, (), (), (),
                         (_field, _line, _textMarker, _chooseButton, _removeButton, _chooseImage, _check,
                          _selectedStyle, _deselectedStyle))
};

class DecksEditorScreen final : public engine::ScreenView<DecksEditorScreenPresenter> {
public:
    platform::Handle<platform::SceneObject> ContentRect;   // the rows stand in it
    platform::Handle<platform::ScrollView> List;
    std::string EditorTemplate;
    platform::Handle<platform::SceneObject> WarningPanel;   // a name was refused
    platform::Handle<platform::Button> CloseWarningButton, AddButton, CloseButton;
    platform::SoundName AddDeckEvent = "event:/UI/add_deck", CheckboxTapEvent = "event:/UI/checkbox_tap";
    BOOST_DESCRIBE_CLASS(DecksEditorScreen, (),
                         (ContentRect, List, EditorTemplate, WarningPanel, CloseWarningButton, AddButton, CloseButton,
                          AddDeckEvent, CheckboxTapEvent),
                         (), ())
};

/// All decks of the player: he chooses the current one, names them, adds some and throws some away.
class DecksEditorScreenPresenter final : public engine::Screen<DecksEditorScreen> {
public:
    DecksEditorScreenPresenter(meta::IDeckMetaService& deckService, platform::Templates& templates,
                               platform::Audio& audio, Frames& frames)
        : _deckService(deckService), _templates(templates), _audio(audio), _frames(frames) {}
    void Show();
    void Hide();

private:
    void UpdateView();
    void AddEditor();
    void EndEdit(DeckEditor& editor, const std::string& name);
    void Choose(const DeckEditor& editor);
    void AddDeck();
    Task<> Remove(const DeckEditor& editor);

    meta::IDeckMetaService& _deckService;
    platform::Templates& _templates;
    platform::Audio& _audio;
    Frames& _frames;
    std::vector<platform::Handle<DeckEditor>> _editors;   // those behind the last deck are hidden
    std::vector<Subscription> _edits;
};

}   // namespace screens
