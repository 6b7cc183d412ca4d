/*
 * Measures cards one at a time: puts copies of a card into a plain deck, plays the dungeon with it
 * many times and prints wins, rooms fought and health left. Every card meets the same seeds, from
 * 1 to the number of tries, so the rows can be compared.
 */
#include "Cards.h"

#include <fmt/format.h>

#include "Runs.h"
#include "rules/EnumText.h"

namespace balance {
namespace {

using namespace meta;
using battle::CardType;

/// A deck of everything that new players have. The first two blows make room for the card.
constexpr CardType kPlainDeck[] = {
    CardType::BasicAttack,  CardType::BasicAttack, CardType::BasicAttack, CardType::BasicAttack, CardType::StrongAttack,
    CardType::StrongAttack, CardType::Grenade,     CardType::MagicArrow,  CardType::Shield,      CardType::Healing};

}   // namespace

void MeasureCards(const std::string& dungeon, int tries, const std::vector<std::string>& cards) {
    const auto all = ReadDecks();
    const auto usual = std::ranges::find(all, dungeon, &DeckDef::Dungeon);
    if (usual == all.end()) throw WrongWords("tools/balance/Decks.json has no deck for " + dungeon);
    SomeRun game;
    for (const auto& card : game.Tables.GetData<battle::CardDef>()) {
        if (card.RarityValue == battle::RarityValue::Currency) continue;
        // An empty list lets every card through.
        if (!cards.empty() && !std::ranges::count(cards, EnumText(card.Type))) continue;
        // Levels, hand and hero level stay those of the dungeon's usual deck; only the cards are
        // replaced. Its levels must reach for all ten cards.
        DeckDef deck = *usual;
        deck.Cards.assign(std::begin(kPlainDeck), std::end(kPlainDeck));
        // Counts the card among the eight that stay, so that the deck keeps to its limit. Two
        // strong attacks stay: with a limit of 3 one copy is added, with 2 none, and the plain
        // deck is played as it is.
        const auto there = static_cast<int>(std::ranges::count(std::span(kPlainDeck).subspan(2), card.Type));
        const int copies = std::clamp(card.MaxCardInDeck - there, 0, 2);
        std::fill_n(deck.Cards.begin(), copies, card.Type);
        if (card.RarityValue == battle::RarityValue::Special) {   // they end at level 3
            // The copies lie at the front, so the first levels are theirs.
            for (int i = 0; i < copies; ++i) deck.Levels[i] = std::min(3, deck.Levels[i]);
        }
        int won = 0, fights = 0, health = 0;
        for (int i = 0; i < tries; ++i) {
            const auto outcome = Play(dungeon, {deck}, PlayerKind::Careful, static_cast<std::uint32_t>(i + 1), false,
                                      [](const auto&) {});
            won += outcome.Won;
            for (const auto& fight : outcome.Fights) {
                ++fights;
                health += fight.Health;
            }
        }
        // Health is the mean over all fights, where a lost one counts as 0. Needs at least one try
        // and one fight.
        fmt::print("{} {:16}won {:3}% | {:3.1f} rooms, health {:2}%\n", dungeon, EnumText(card.Type), 100 * won / tries,
                   1.0 * fights / tries, health / fights);
        std::fflush(stdout);
    }
}

}   // namespace balance
