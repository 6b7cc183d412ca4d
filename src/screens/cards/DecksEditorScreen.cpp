/*
 * Runs the list of decks, with one row for each. What the player does goes to the deck service,
 * and UpdateView then reads the decks again and rewrites the rows, so the service stays the source
 * of what is shown. Rows are created when the decks outnumber them, are reused for whichever deck
 * falls on their place, and are destroyed in Hide.
 */
#include "screens/cards/DecksEditorScreen.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/ui/Controls.h"
#include "looks/Questions.h"
#include "meta/cards/Collection.h"
#include "platform/audio/Audio.h"
#include "platform/templates/Templates.h"

namespace screens {

namespace {
// The next deck moves up below the finger: a second tap must not throw it away, too.
constexpr float kRemoveSeconds = 0.4f;
}   // namespace

void DeckEditor::Show(std::string deckName, bool isSelected) {
    _deckName = std::move(deckName);
    _field->SetText(_deckName);
    UpdateMarker(_deckName);
    _chooseImage->SetStyle(isSelected ? _selectedStyle : _deselectedStyle);
    _check->SetActive(isSelected);
}

void DeckEditor::UpdateMarker(const std::string& name) {
    const int letters = static_cast<int>(CharacterCount(name));
    const float size = _line->Look().Size;
    glm::vec3 place = _textMarker->Place().LocalPosition();
    // From two letters on, the marker stands one `size` past the right edge of the last letter,
    // whose index is letters - 1. Below that it is measured from the left edge: one `size` for a
    // single letter, the edge itself for an empty name.
    place.x = letters > 1 ? _line->RightOf(letters - 1) + size : _line->LeftEdge() + size * float(letters);
    _textMarker->Place().SetLocalPosition(place);
}

void DecksEditorScreenPresenter::Show() {
    View().WarningPanel->SetActive(false);
    engine::OnClickForeach(
        *View().AddButton, [this] { AddDeck(); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CloseWarningButton, [this] { View().WarningPanel->SetActive(false); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
    UpdateView();
}

/// The view goes back to its pool, and its rows with it would be somebody else's.
void DecksEditorScreenPresenter::Hide() {
    // The subscriptions go first, since their lambdas hold references to the rows destroyed next.
    _edits.clear();
    for (const auto& editor : _editors) editor->Owner().Destroy();
    _editors.clear();
}

void DecksEditorScreenPresenter::UpdateView() {
    const auto decks = _deckService.DeckModels();
    const int current = _deckService.CurrentDeck().Id;
    while (_editors.size() < decks.size()) AddEditor();
    engine::ShowItems(_editors, decks, [&](DeckEditor& editor, const auto& deck) {
        editor.Show(deck.Name, deck.Id == current);
        editor.RemoveButton().SetInteractable(decks.size() > 1);   // the last deck stays
    });
}

void DecksEditorScreenPresenter::AddEditor() {
    auto& editor = *_templates.Instantiate(View().EditorTemplate, View().ContentRect.Get()).Get<DeckEditor>();
    _editors.emplace_back(&editor);
    // The lambda holds the row itself and not its index, so `_editors` may grow. The deck name is
    // read when the edit ends, because UpdateView can put another deck into the row.
    _edits.push_back(
        editor.Field().Ended.Subscribe([this, &editor](const std::string& name) { EndEdit(editor, name); }));
    _edits.push_back(
        editor.Field().Changed.Subscribe([&editor](const std::string& name) { editor.UpdateMarker(name); }));
    engine::OnClickForeach(
        editor.ChooseButton(), [this, &editor] { Choose(editor); }, VisibilityCt());
    engine::OnClickForeach(
        editor.RemoveButton(), [this, &editor] { return Remove(editor); }, VisibilityCt());
}

void DecksEditorScreenPresenter::EndEdit(DeckEditor& editor, const std::string& name) {
    if (name == editor.DeckName()) return;
    // An empty name is refused without asking the service. UpdateView runs after a refusal, too,
    // and puts the stored name back into the field.
    const bool isAccepted = !name.empty() && _deckService.TryChangeDeckName(editor.DeckName(), name);
    View().WarningPanel->SetActive(!isAccepted);
    UpdateView();
}

void DecksEditorScreenPresenter::Choose(const DeckEditor& editor) {
    _audio.Play(View().CheckboxTapEvent, VisibilityCt());
    _deckService.TryChangeDeck(editor.DeckName());
    UpdateView();
}

void DecksEditorScreenPresenter::AddDeck() {
    _audio.Play(View().AddDeckEvent, VisibilityCt());
    _deckService.AddDeck();
    UpdateView();
    // Not the back of `_editors`, because rows left over from removed decks stay there hidden:
    // with 5 rows and 3 decks the list glides to row 2.
    View().List->GlideTo(_editors[_deckService.DeckModels().size() - 1]->Owner());
}

Task<> DecksEditorScreenPresenter::Remove(const DeckEditor& editor) {
    // Copied before the question is asked, because the row may show another deck by the time the
    // answer comes.
    const std::string name = editor.DeckName();
    const auto decks = _deckService.DeckModels();
    const auto deck = std::ranges::find(decks, name, &meta::DeckModel::Name);
    // What the player has put together is gone for good, and the bin stands right beside the name.
    if (deck != decks.end() && deck->HasCards() &&
        !co_await battle::ConfirmationScreen.AskAsync(Navigation(), Ct(), "KEY_DECK_REMOVE_QUESTION")) {
        co_return;
    }
    if (!_deckService.TryRemoveDeck(name)) co_return;
    UpdateView();
    co_await _frames.DelayAsync(kRemoveSeconds, VisibilityCt());
}

}   // namespace screens
