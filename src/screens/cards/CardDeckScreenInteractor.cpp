/*
 * Holds an editable copy of the stored deck in ten slots, next to a library list that is rebuilt
 * for each sort or filter. Slots are filled from the stored deck, changed through SetCardToSlot,
 * and written back by TrySaveDeck once none is empty. Cards count their copies from these slots,
 * so their limits follow unsaved edits too.
 */
#include "screens/cards/CardDeckScreenInteractor.h"

#include <algorithm>

#include "meta/worlds/Worlds.h"
#include "platform/services/Analytics.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace screens {

int CardInLibrary::CardsInDeck() const { return _slots.CountInSlots(Type()); }

bool CardInLibrary::CanGetFromDungeon() const {
    const std::string dungeon = Stats().OpenAfterDungeon;
    return !dungeon.empty() && dungeon != "DefaultLoot" && !_slots.Universe().IsDungeonPassed(dungeon);
}

void CardDeckScreenInteractor::Read(CardsSortMode sortMode) {
    Sort(sortMode);
    ReadDeck();
}

void CardDeckScreenInteractor::Initialize(CardsSortMode defaultSortMode) {
    Read(defaultSortMode);
    _decks.CheckCard();
    _onDeckChanged = _decks.DeckChangeEvent().Subscribe([this] { OnDeckEventChanged(); });
}

void CardDeckScreenInteractor::Dispose() {
    // Unsubscribing comes first, so no deck event can refill what is emptied below.
    _onDeckChanged.Remove();
    _filter.ResetFilters();
    _slots = {};
    _library.clear();
}

void CardDeckScreenInteractor::ReadDeck() {
    _read = _decks.CurrentDeck();
    _slots = {};
    const auto cards = _decks.DeckCards();
    // A shorter deck leaves the last slots empty, a longer one is cut at ten.
    for (std::size_t i = 0; i < std::min(cards.size(), _slots.size()); ++i)
        if (cards[i]) _slots[i] = New<CardInLibrary>(cards[i], *this);
    UpdateSlots();
}

/// A deck that only has a new name keeps what the player has changed in it.
void CardDeckScreenInteractor::OnDeckEventChanged() {
    const meta::DeckModel& deck = _decks.CurrentDeck();
    if (deck.Id != _read.Id || deck.Cards != _read.Cards) ReadDeck();
    DeckChanged.Raise();
}

int CardDeckScreenInteractor::FillSlotsCount() const {
    return static_cast<int>(std::ranges::count_if(_slots, [](const auto& card) { return bool(card); }));
}
int CardDeckScreenInteractor::CountInSlots(CardType type) const {
    return static_cast<int>(
        std::ranges::count_if(_slots, [type](const auto& card) { return card && card->Type() == type; }));
}

void CardDeckScreenInteractor::ClearSlot(int slot) {
    if (_slots.at(slot)) SetCardToSlot(slot, {});
}

bool CardDeckScreenInteractor::TryAddCardToEmptySlot(const Ref<CardInLibrary>& card) {
    // With seven filled, indexes 0 to 6 are taken, so the count 7 is also the first free index.
    const int empty = FillSlotsCount();   // the filled ones stand first
    if (empty == kCardInDeck || card->CardLimitReach()) return false;
    SetCardToSlot(empty, card);
    return true;
}

void CardDeckScreenInteractor::SetCardToSlot(int slot, Ref<CardInLibrary> card) {
    // A removal passes no card, so the slot must hold one, which ClearSlot checks. Logging
    // precedes the change: a card with limit 3 and one copy in the slots is reported with 2,
    // whether added or removed.
    const CardInLibrary& told = card ? *card : *_slots[slot];
    const std::string name = EnumText(told.Type());
    _analytics.LogEvent((card ? "spell_added_" : "spell_discarded_") + name,
                        {{"CopiesInDeck", told.CardInLibraryCount()},   // those that could still be added
                         {"Level", told.Stats().Level},
                         {"Type", name},
                         {"DeckId", _decks.CurrentDeck().Id}});
    _slots[slot] = std::move(card);
    UpdateSlots();
}

void CardDeckScreenInteractor::UpdateSlots() {
    // Clearing a slot moves later cards up, so an index holds only until the next change. Cards of
    // one type keep their order.
    std::ranges::stable_sort(_slots, {}, [](const auto& card) {
        return std::pair(!card, card ? int(card->Type()) : 0);   // empty ones last
    });
    SlotsChanged.Raise();
}

bool CardDeckScreenInteractor::TrySaveDeck() {
    if (HasEmptySlot()) return false;
    std::vector<Ref<meta::ICardModel>> cards;
    for (const auto& card : _slots) cards.emplace_back(&card->Model());
    _decks.Equip(cards);
    // Otherwise a later event for a mere new name would look like a changed deck and refill the
    // slots.
    _read = _decks.CurrentDeck();
    return true;
}

void CardDeckScreenInteractor::Sort(CardsSortMode mode) {
    _sortMode = mode;
    FillLibrary();
    _filter.ApplyCurrentFilters(_library);
}

void CardDeckScreenInteractor::FillLibrary() {
    _library.clear();
    for (const auto& card : _sortedCards.GetCardsSortedBy(_sortMode))
        _library.push_back(New<CardInLibrary>(card, *this));
}

void CardDeckScreenInteractor::HandleFilterAndApply(CardsFilterMode filter) {
    // Filtering starts from a fresh sorted list, not from what the last filter left.
    FillLibrary();
    _filter.HandleFilterAndApply(_library, filter);
}

void CardDeckScreenInteractor::UpgradeCard(CardInLibrary& card) {
    _playerCards.UpgradeCard(card.Model());
    UpdateSlots();
}

}   // namespace screens
