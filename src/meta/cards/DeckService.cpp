/*
 * Edits the player's decks directly in the saved state and keeps a ready copy of the current one.
 * The constructor first repairs the state, since the other methods rely on there being a deck and
 * on the current id naming one. A change to the current deck goes into the state first, and then
 * `ReadCurrentDeck` refreshes the copy. Listeners are told last, so they already see the new deck.
 */
#include "meta/cards/DeckService.h"

#include <algorithm>

#include "base/log/EngineLog.h"
#include "meta/balance/Constants.h"
#include "meta/cards/PlayerCardsService.h"
#include "meta/cards/State.h"
#include "platform/localization/Localization.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace meta {

DeckService::DeckService(engine::SaveProvider<DecksState>& save, const PlayerCardsService& cards,
                         const IConstantBalanceService& constants, const platform::Localization& texts)
    : _save(save), _cards(cards), _constants(constants), _texts(texts) {
    Repair();
    ReadCurrentDeck();
}

/// A damaged save may have lost its decks, and an update may have taken cards away.
void DeckService::Repair() {
    DecksState& state = _save.State;
    // This comes first, because the next step takes the front deck. The new deck's cards go
    // through the check below like those of a loaded one.
    if (state.Decks.empty()) {
        EngineLog::Warning("The saved game has no deck and gets a new one");
        state.Decks.push_back({.Cards = _constants.Values().DefaultDeck, .Id = 0, .Name = FreeName()});
    }
    if (std::ranges::find(state.Decks, state.CurrentDeckId, &DeckState::Id) == state.Decks.end())
        state.CurrentDeckId = state.Decks.front().Id;
    for (DeckState& deck : state.Decks) {
        // A card that stayed here without a model would make `ReadCurrentDeck` raise, and the
        // service could not be built.
        std::erase_if(deck.Cards, [&](CardType type) {
            if (_cards.GetCardOrDefault(type)) return false;
            EngineLog::Warning("The deck " + deck.Name + " goes on without the card " + EnumText(type) +
                               ", which does not exist");
            return true;
        });
    }
}

DeckState& DeckService::CurrentState() const {
    // The result is not checked: the current id must name an existing deck, which `Repair` sees to
    // at the start.
    return *std::ranges::find(_save.State.Decks, _save.State.CurrentDeckId, &DeckState::Id);
}
DeckState* DeckService::Find(std::string_view name) const {
    const auto found = std::ranges::find(_save.State.Decks, name, &DeckState::Name);
    return found == _save.State.Decks.end() ? nullptr : &*found;
}

void DeckService::ReadCurrentDeck() {
    const DeckState& deck = CurrentState();
    _current = {deck.Id, deck.Name, deck.Cards};
    _deckCards.clear();
    // One model for each card in the deck's order, so both lists share their positions.
    for (const CardType type : deck.Cards) _deckCards.push_back(_cards.GetCard(type));
}

std::vector<DeckModel> DeckService::DeckModels() const {
    std::vector<DeckModel> models;
    for (const DeckState& deck : _save.State.Decks) models.push_back({deck.Id, deck.Name, deck.Cards});
    return models;
}

bool DeckService::HasChanged() const {
    // A new card counts until it is no longer new. A possible upgrade counts only while
    // `CardsUpdated` is set, so `CheckCard` silences the second kind of news but not the first.
    return _cards.HasNewCard() || (_save.State.CardsUpdated && _cards.HasCardToUpgrade());
}

void DeckService::CheckCard() {
    _save.State.CardsUpdated = false;
    _save.Save();
}

void DeckService::SetCurrentDeckCards(std::vector<CardType> cards) {
    // Called only for its exception: an unknown card or a currency leaves the deck and the save as
    // they were.
    for (const CardType type : cards) _cards.GetCard(type);   // raises before anything has changed
    CurrentState().Cards = std::move(cards);
    ReadCurrentDeck();
    _save.Save();
}

void IDeckMetaService::Equip(std::span<const Ref<ICardModel>> cards) {
    std::vector<CardType> types;
    for (const auto& card : cards) types.push_back(card->Type());
    SetCurrentDeckCards(std::move(types));
}

void DeckService::TryChangeDeck(std::string_view name) {
    const DeckState* deck = Find(name);
    // An unknown name is passed over without an event. Choosing the deck that is already current
    // does raise one.
    if (!deck) return;
    _save.State.CurrentDeckId = deck->Id;
    ReadCurrentDeck();
    _save.Save();
    _deckChanged.Raise();
}

bool DeckService::TryChangeDeckName(std::string_view oldName, std::string newName) {
    DeckState* deck = Find(oldName);
    // Names must stay unique, as decks are found by them. Renaming a deck to the name it already
    // has is refused too.
    if (!deck || Find(newName)) return false;
    // `oldName` may be a view of this very string, so it must not be read from here on.
    deck->Name = std::move(newName);
    ReadCurrentDeck();
    _save.Save();
    _deckChanged.Raise();
    return true;
}

std::string DeckService::FreeName() const {
    const std::string plain = _texts.Text(_constants.Values().DefaultDeckName);
    std::string name = plain;
    // The plain name is tried first, then numbers from 1: if "Deck" and "Deck 1" are taken, the
    // result is "Deck 2". With no decks at all the plain name is free at once.
    for (int number = 1; Find(name); ++number) name = plain + " " + std::to_string(number);
    return name;
}

std::string DeckService::AddDeck() {
    auto& decks = _save.State.Decks;
    // One above the highest id cannot clash: ids 0 and 3 give 4, and the gap is not filled. The
    // list must not be empty here.
    const int highest = std::ranges::max_element(decks, {}, &DeckState::Id)->Id;
    std::string name = FreeName();
    // The deck starts without cards and does not become the current one, so the copy stays valid
    // and no event is raised.
    decks.push_back({.Id = highest + 1, .Name = name});
    _save.Save();
    return name;
}

bool DeckService::TryRemoveDeck(std::string_view name) {
    auto& decks = _save.State.Decks;
    const DeckState* deck = Find(name);
    if (!deck || decks.size() == 1) return false;
    // The id is copied now, because `deck` points to nothing once the element is removed.
    const int id = deck->Id;
    decks.remove_if([&](const DeckState& other) { return &other == deck; });
    _save.Save();
    if (id == _save.State.CurrentDeckId) {
        // The first remaining deck takes over; there is one, since the last deck cannot be
        // removed. Removing a deck that is not current raises no event.
        _save.State.CurrentDeckId = decks.front().Id;
        ReadCurrentDeck();
        _deckChanged.Raise();
    }
    return true;
}

}   // namespace meta
