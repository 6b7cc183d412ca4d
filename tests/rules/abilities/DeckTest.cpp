/*
 * Checks how cards travel between the draw pile, the hand and the pile of dropped cards. The
 * fixture builds a deck with Of, and HandOf then fills its slots from it, so Of must come first.
 * Cards are followed by their addresses, because two of one type are still different cards. The
 * random numbers start from fixed seeds, so each run plays the same way.
 */
#include <algorithm>

#include "CardSketch.h"
#include "rules/CardType.h"

using namespace battle;

namespace {

class Deck : public testing::Test {
protected:
    // Each card costs 2 and has a main value of 3. A second call replaces the deck, but a hand
    // made earlier still belongs to the old one.
    CardDeckService& Of(const std::vector<CardType>& types) {
        std::vector<CardStatsModel> cards;
        for (const CardType type : types) cards.push_back(Card(type));
        return *(_deck = New<CardDeckService>(_collection, cards, _cost, Damage, _random));
    }
    Ref<CardHandService> HandOf(int slots) {
        return New<CardHandService>(*_deck, std::vector<CardType>(static_cast<std::size_t>(slots), CardType::None),
                                    Points);
    }
    /// Everything that can still be drawn.
    std::vector<IAbilityCard*> DrawAll() {
        // TakeCard gives null once nothing is left. The cards are not dropped again, so a second
        // call finds only what has been dropped since.
        std::vector<IAbilityCard*> cards;
        while (const auto card = _deck->TakeCard(CardType::None)) cards.push_back(card.Get());
        return cards;
    }

    // Declared before _cost, which takes it when it is initialised.
    QuietStatuses Statuses;
    AbilityDamageCalculator Damage;
    ActionPointsService Points{5};

private:
    Collection _collection;
    CardCostCalculator _cost{Statuses};
    Random _random{7};
    Ref<CardDeckService> _deck;
};

}   // namespace

TEST_F(Deck, every_card_lies_in_exactly_one_place_whatever_is_played) {
    CardDeckService& deck = Of({CardType::BasicAttack, CardType::BasicAttack, CardType::BasicAttack, CardType::Grenade,
                                CardType::Exile, CardType::Feint, CardType::StrongAttack, CardType::MagicArrow});
    const auto hand = HandOf(4);
    Random dice(3);
    // A hundred random moves on four slots and eight cards, enough to empty the draw pile many
    // times over.
    for (int turn = 0; turn < 100; ++turn) {
        IHandSlot& slot = *hand->GetCardByIndex(static_cast<std::size_t>(dice.Below(4)));
        switch (dice.Below(5)) {
            case 0:
                hand->DropHand();
                break;
            case 1:
                deck.OnStartOfTurn();
                break;
            case 2:
                hand->DropAndTakeCard(slot, CardType::Grenade);
                break;
            case 3:
                deck.RemoveCardFromDeck(Ref(slot.AbilityCard()));
                break;   // as tutorials do
            default:
                hand->CardPlayed(slot);
        }
    }
    // What can be drawn and what is in the hand must together be the eight cards. Sorting brings
    // equal addresses side by side, and unique returns the surplus, which must be empty; a lost
    // card shows in the count.
    std::vector<IAbilityCard*> cards = DrawAll();
    for (const auto& slot : hand->CardsInHand()) cards.push_back(slot->AbilityCard());
    std::ranges::sort(cards);
    EXPECT_EQ(std::ranges::unique(cards).size(), 0u);
    EXPECT_EQ(cards.size(), 8u);
}

TEST_F(Deck, is_shuffled_at_first_and_whenever_it_has_run_out) {
    const std::vector types{CardType::BasicAttack,  CardType::Exile,      CardType::Feint, CardType::Kick,
                            CardType::StrongAttack, CardType::MagicArrow, CardType::Stun,  CardType::Grenade};
    CardDeckService& deck = Of(types);
    const auto cards = DrawAll();
    EXPECT_FALSE(std::ranges::equal(cards, types, {}, &IAbilityCard::Type));
    // Dropped in the order they were drawn, so that the same order would come back if the refill
    // did not shuffle.
    for (IAbilityCard* card : cards) deck.DropCard(Ref(card));
    EXPECT_NE(DrawAll(), cards);
}

TEST_F(Deck, a_draw_pile_that_has_run_empty_is_refilled_with_the_card_just_played) {
    CardDeckService& deck = Of({CardType::BasicAttack, CardType::Exile});
    const auto hand = HandOf(1);
    // One slot and two cards: the first is in the hand, the second in the draw pile. Playing the
    // first brings the second and leaves the pile empty. Dropping the second then puts both among
    // the cards to draw from, so asking for its type returns it, and the first is left for
    // TakeCard.
    IHandSlot& slot = *hand->GetCardByIndex(0);
    const IAbilityCard* first = slot.AbilityCard();
    hand->CardPlayed(slot);
    const IAbilityCard* second = slot.AbilityCard();
    EXPECT_NE(second, first) << "the draw pile still held the other card";
    hand->DropAndTakeCard(slot, second->Type());
    EXPECT_EQ(slot.AbilityCard(), second) << "it lies among those that are drawn from again";
    EXPECT_EQ(deck.TakeCard(CardType::None).Get(), first);
}

TEST_F(Deck, a_hand_larger_than_the_deck_has_an_empty_slot_that_nobody_can_pay) {
    Of({CardType::BasicAttack});
    const auto hand = HandOf(2);
    EXPECT_TRUE(hand->GetCardByIndex(0)->EnoughAp());
    EXPECT_EQ(hand->GetCardByIndex(1)->AbilityCard(), nullptr);
    EXPECT_FALSE(hand->GetCardByIndex(1)->EnoughAp());
    // The only card is dropped before the slots are filled, so it comes straight back to the first
    // slot.
    hand->DropHand();
    EXPECT_NE(hand->GetCardByIndex(0)->AbilityCard(), nullptr);
}

TEST_F(Deck, views_hear_of_the_new_card_before_the_hand_does) {
    Of({CardType::BasicAttack, CardType::Exile});
    const auto hand = HandOf(1);
    std::string heard;
    const auto card = hand->GetCardByIndex(0)->EventCardChange().Subscribe(
        [&](IHandSlot::CardChange change) { heard += change.OldCard == change.NewCard ? "same " : "card "; });
    const auto slot = hand->EventSlotChange().Subscribe([&](IHandSlot&) { heard += "slot "; });
    // The card changes, so the slot's event says "card " and the hand's event follows with "slot
    // ". UpdateSlots then repeats the same card to the views, and the hand's event stays silent.
    hand->DropHand();
    hand->UpdateSlots();
    EXPECT_EQ(heard, "card slot same ");
}

TEST_F(Deck, the_debug_switches_reach_every_card_of_the_deck) {
    CardDeckService& deck = Of({CardType::BasicAttack, CardType::Exile});
    const auto hand = HandOf(1);
    // Switched on after the hand has drawn, so the card already held must change as well as the
    // one still in the deck.
    deck.SetFreeCard(true);
    deck.SetSuperDamageCard(true);
    Damage.Add(New<EffectTypeAbilityModificator>(5, EffectType::Attack));
    for (const IAbilityCard* card : {hand->GetCardByIndex(0)->AbilityCard(), deck.TakeCard(CardType::None).Get()}) {
        EXPECT_EQ(card->Cost(), 0);
        EXPECT_EQ(card->RawCost(), 2);
        // Adding the 5 to the largest int would overflow, so the damage must stay at that limit.
        EXPECT_EQ(card->Damage(), std::numeric_limits<int>::max()) << "a buff must not turn it into healing";
    }
}

// The throw comes while Of builds the deck, before a hand could draw from it.
TEST_F(Deck, what_is_no_card_cannot_be_put_into_a_deck) { EXPECT_THROW(Of({CardType::Soft}), std::out_of_range); }
