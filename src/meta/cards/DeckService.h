/*
 * Declares the deck service, which works on the saved decks in place and keeps a copy of the
 * current one for reading. Whatever changes the current deck must call `ReadCurrentDeck`, or the
 * two drift apart.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/cards/Collection.h"

namespace platform {
class Localization;
}

namespace meta {

class IConstantBalanceService;
class PlayerCardsService;
struct DecksState;
struct DeckState;

/// The player's decks. There is always one, and one of them is the current one.
class DeckService final : public virtual IDeckMetaService {
public:
    static constexpr bool kIsRegistered = true;

    DeckService(engine::SaveProvider<DecksState>& save, const PlayerCardsService& cards,
                const IConstantBalanceService& constants, const platform::Localization& texts);

    std::vector<Ref<ICardModel>> DeckCards() const override { return _deckCards; }
    // The reference stays the same object, but its content changes when the deck is edited or
    // another is chosen.
    const DeckModel& CurrentDeck() const override { return _current; }
    std::vector<DeckModel> DeckModels() const override;
    bool HasChanged() const override;
    void CheckCard() override;
    void SetCurrentDeckCards(std::vector<CardType> cards) override;
    Event<>& DeckChangeEvent() override { return _deckChanged; }

    void TryChangeDeck(std::string_view name) override;
    bool TryChangeDeckName(std::string_view oldName, std::string newName) override;
    std::string AddDeck() override;
    bool TryRemoveDeck(std::string_view name) override;

private:
    void Repair();
    void ReadCurrentDeck();
    // Points into the saved state, so writing through it changes the save's data even from a const
    // method.
    DeckState* Find(std::string_view name) const;   // or none
    DeckState& CurrentState() const;
    std::string FreeName() const;

    engine::SaveProvider<DecksState>& _save;
    // The concrete class is needed here: `HasNewCard` and `HasCardToUpgrade` are not part of
    // `IPlayerCardsService`.
    const PlayerCardsService& _cards;
    const IConstantBalanceService& _constants;
    const platform::Localization& _texts;
    DeckModel _current;
    std::vector<Ref<ICardModel>> _deckCards;
    Event<> _deckChanged;
};

}   // namespace meta
