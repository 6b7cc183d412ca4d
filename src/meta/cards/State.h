#pragma once
#include "meta/State.h"
#include "rules/CardKey.h"

namespace meta {

struct CardState {
    CardType Type = battle::kAnyCard;
    int CardAll = 0;     // copies ever received
    int CardSpend = 1;   // the first one and what upgrades took
    int Level = 1;
    bool IsNew = false;   // not yet looked at
    CardObtaining Obtaining{};
    BOOST_DESCRIBE_CLASS(CardState, (), (Type, CardAll, CardSpend, Level, IsNew, Obtaining), (), ())
};
struct DeckCardSlot {
    std::string CardId;
    BOOST_DESCRIBE_CLASS(DeckCardSlot, (), (CardId), (), ())
};
struct DeckState {
    std::vector<CardType> Cards;   // one for each slot
    int Id = 0;
    std::string Name;
    BOOST_DESCRIBE_CLASS(DeckState, (), (Cards, Id, Name), (), ())
};
struct DecksState : ISingletonState {
    std::list<DeckState> Decks;
    int CurrentDeckId = 0;
    std::list<CardState> CardStates;
    bool CardsUpdated = false;
    bool HasNotDefaultChange = false;   // the lesson about the deck makes no sense any more
    BOOST_DESCRIBE_CLASS(DecksState, (), (Decks, CurrentDeckId, CardStates, CardsUpdated, HasNotDefaultChange), (), ())
};
struct RewardState : ISingletonState {
    std::vector<CardType> Loot;   // kinds that bought packs added to what dungeons give
    BOOST_DESCRIBE_CLASS(RewardState, (), (Loot), (), ())
};
struct AnalyticsTempState : ISingletonState {
    struct ChoiceAnalytics {
        std::optional<std::vector<ChoiceType>> UsedChoices;
        BOOST_DESCRIBE_CLASS(ChoiceAnalytics, (), (UsedChoices), (), ())
    } ChoiceAnalyticsState;
    struct CardAnalytics {
        std::vector<std::string> AcquiredCards;
        BOOST_DESCRIBE_CLASS(CardAnalytics, (), (AcquiredCards), (), ())
    } CardAnalyticsState;
    BOOST_DESCRIBE_CLASS(AnalyticsTempState, (), (ChoiceAnalyticsState, CardAnalyticsState), (), ())
};

}   // namespace meta
