#pragma once
#include <array>
#include <vector>

#include "screens/cards/CardsFilter.h"

namespace meta {
class IUniverseService;
}
namespace platform {
class IAnalytics;
}

namespace screens {

class CardDeckScreenInteractor;

/// A card as the deck's tab sees it: with its copies in the slots, which may not be stored yet.
class CardInLibrary final : public virtual Object {
public:
    CardInLibrary(Ref<meta::ICardModel> model, const CardDeckScreenInteractor& slots)
        : _model(std::move(model)), _slots(slots) {}

    meta::ICardModel& Model() const { return *_model; }
    CardType Type() const { return _model->Type(); }
    CardStatsModel Stats() const { return _model->GetStats(); }

    int CardLimit() const { return Stats().MaxCardInDeck; }
    int CardsInDeck() const;
    int CardInLibraryCount() const { return CardLimit() - CardsInDeck(); }   // that may still go into the deck
    bool CardLimitReach() const { return CardInLibraryCount() <= 0; }
    bool CanGetFromDungeon() const;   // one that the player has yet to pass

private:
    Ref<meta::ICardModel> _model;
    const CardDeckScreenInteractor& _slots;
};

/// The rules of the deck's tab: ten slots, which are edited apart from the stored deck, and the library below them.
class CardDeckScreenInteractor final : public virtual Object {
public:
    static constexpr int kCardInDeck = 10;
    /// The filled ones first, by the kinds of their cards.
    using Slots = std::array<Ref<CardInLibrary>, kCardInDeck>;

    CardDeckScreenInteractor(meta::IPlayerCardsService& playerCards, meta::IDeckMetaService& decks,
                             const meta::IUniverseService& universe, const platform::Localization& texts,
                             platform::IAnalytics& analytics)
        : _playerCards(playerCards),
          _decks(decks),
          _universe(universe),
          _analytics(analytics),
          _sortedCards(playerCards, texts) {}

    /// What the tab shows before it is opened: nothing counts as seen.
    void Read(CardsSortMode sortMode);
    /// Between the two the tab is open.
    void Initialize(CardsSortMode defaultSortMode);
    void Dispose();

    // The slots
    const Slots& DeckSlots() const noexcept { return _slots; }
    int FillSlotsCount() const;
    bool HasEmptySlot() const { return FillSlotsCount() < kCardInDeck; }
    int CountInSlots(CardType type) const;
    void ClearSlot(int slot);
    bool TryAddCardToEmptySlot(const Ref<CardInLibrary>& card);   // false: the deck is full, or has enough of it
    Event<> SlotsChanged;

    // The stored deck
    bool TrySaveDeck();   // false: a slot is empty, and nothing is stored
    bool DeckFull() const { return _decks.CurrentDeck().Cards.size() == kCardInDeck; }
    const std::string& DeckName() const { return _decks.CurrentDeck().Name; }
    Event<> DeckChanged;   // another deck, or another name

    // The library
    const std::vector<Ref<CardInLibrary>>& CardsInLibrary() const noexcept { return _library; }
    void Sort(CardsSortMode mode);
    void SortByCurrentMode() { Sort(_sortMode); }
    void HandleFilterAndApply(CardsFilterMode filter);
    CardsSortMode CurrentSortMode() const noexcept { return _sortMode; }
    const std::vector<CardsFilterMode>& ActiveFilters() const noexcept { return _filter.ActiveFilters(); }
    void UpgradeCard(CardInLibrary& card);

    const meta::IUniverseService& Universe() const { return _universe; }

private:
    void ReadDeck();
    void OnDeckEventChanged();
    void FillLibrary();
    void SetCardToSlot(int slot, Ref<CardInLibrary> card);
    void UpdateSlots();

    meta::IPlayerCardsService& _playerCards;
    meta::IDeckMetaService& _decks;
    const meta::IUniverseService& _universe;
    platform::IAnalytics& _analytics;
    SortedCardModelsFactory _sortedCards;
    CardsFilter _filter;
    CardsSortMode _sortMode = CardsSortMode::NewCardFirst;
    Slots _slots;
    std::vector<Ref<CardInLibrary>> _library;
    meta::DeckModel _read;   // the stored deck that the slots were filled from
    Subscription _onDeckChanged;
};

}   // namespace screens
