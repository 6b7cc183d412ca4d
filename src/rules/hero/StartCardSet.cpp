/*
 * Works out the deck and hand for a battle. A tutorial can supply either one independently, and
 * the hero's statuses then have no say in that part. Otherwise the deck is his own cards, with a
 * level change applied, plus the add-on card.
 */
#include "rules/hero/StartCardSet.h"

#include <algorithm>

#include "base/Numbers.h"
#include "rules/CardType.h"
#include "rules/records/Choices.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/ITutorialController.h"

namespace battle {

namespace {

CardStatsModel AtBattleLevel(const IReadonlyCardModel& card, const IChangeCardLevelStatus* change,
                             const ICardsService& cards) {
    const CardStatsModel stats = card.GetStats();
    if (!change) return stats;
    const auto type = change->GetCardType();
    // A change that names no card type concerns cards whose first effect attribute is `Physic`;
    // later attributes do not count.
    const bool concerned =
        type ? *type == stats.Type
             : !stats.EffectAttributes.empty() && stats.EffectAttributes.front() == EffectAttribute::Physic;
    if (!concerned) return stats;
    // With a highest level of 5, level 4 and +1 give 5, so the card keeps its stats of level 4;
    // level 2 and -3 give 1.
    const int level = std::max(1, Saturate(std::int64_t{stats.Level} + change->GetDeltaLevel()));
    // The highest level itself has to be earned.
    return level < cards.GetMaxLevel(stats.RarityValue) ? card.GetStats(level) : stats;
}

}   // namespace

BattleStartCardSet::BattleStartCardSet(const ICardsService& cards, const HeroModel& hero,
                                       ITutorialController& tutorial) {
    const auto* addon = FirstStatus<ICardAddonStatus>(hero.Statuses);
    const auto added = addon ? addon->GetCardKey() : std::nullopt;

    if (const auto deck = tutorial.StartDeck()) {
        for (const CardKey key : *deck) Deck.push_back(cards.GetStats(key));
    } else {
        const auto* change = FirstStatus<IChangeCardLevelStatus>(hero.Statuses);
        for (const auto& card : hero.DeckModel) Deck.push_back(AtBattleLevel(*card, change, cards));
        if (added) Deck.push_back(cards.GetStats(*added));
    }

    if (auto hand = tutorial.StartHand()) {
        Hand = std::move(*hand);
    } else {
        Hand.assign(static_cast<std::size_t>(std::max(hero.CardHandCapacity, 0)), CardType::None);
        // The add-on card claims the last slot by its type; a hand without slots is left empty.
        if (added && !Hand.empty()) Hand.back() = added->Type;
    }
}

}   // namespace battle
