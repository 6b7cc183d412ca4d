#pragma once
#include <vector>

#include <boost/describe/enum.hpp>

#include "meta/cards/Collection.h"

namespace platform {
class Localization;
}

namespace screens {
using namespace base;
using namespace battle;

class CardInLibrary;

enum class CardsSortMode {
    OldCardFirst = 0,
    NewCardFirst,
    Alphabet,
    LevelIncrease,
    LevelDecrease,
    ApCostIncrease,
    ApCostDecrease,
    MainValueIncrease,
    MainValueDecrease
};
BOOST_DESCRIBE_ENUM(CardsSortMode, OldCardFirst, NewCardFirst, Alphabet, LevelIncrease, LevelDecrease, ApCostIncrease,
                    ApCostDecrease, MainValueIncrease, MainValueDecrease)

enum class CardsFilterMode {
    RarityCommon = 1,
    RarityRare,
    RarityEpic,
    RarityLegendary,
    RaritySpecial,
    AttributePhysic = 100,
    AttributeMagic,
    AttributeFire,
    AttributeLightning,
    AttributeEarth,
    AttributeLight,
    AttributeMental
};
BOOST_DESCRIBE_ENUM(CardsFilterMode, RarityCommon, RarityRare, RarityEpic, RarityLegendary, RaritySpecial,
                    AttributePhysic, AttributeMagic, AttributeFire, AttributeLightning, AttributeEarth, AttributeLight,
                    AttributeMental)

/// Every card of the game in an order: those that the player has always come first.
class SortedCardModelsFactory {
public:
    SortedCardModelsFactory(const meta::IPlayerCardsService& cards, const platform::Localization& texts)
        : _cards(cards), _texts(texts) {}
    std::vector<Ref<meta::ICardModel>> GetCardsSortedBy(CardsSortMode mode) const;

private:
    void SortByObtaining(std::vector<Ref<meta::ICardModel>>& missing, bool newFirst) const;

    const meta::IPlayerCardsService& _cards;
    const platform::Localization& _texts;
};

/// Keeps the cards of any chosen rarity that have any chosen element. Without a choice there is no such condition.
class CardsFilter {
public:
    const std::vector<CardsFilterMode>& ActiveFilters() const noexcept { return _filters; }
    /// Chooses it, or takes the choice back. `cards` are all of the library, in their order.
    void HandleFilterAndApply(std::vector<Ref<CardInLibrary>>& cards, CardsFilterMode filter);
    void ApplyCurrentFilters(std::vector<Ref<CardInLibrary>>& cards) const;
    void ResetFilters() noexcept { _filters.clear(); }

private:
    bool Fits(const CardStatsModel& card) const;

    std::vector<CardsFilterMode> _filters;
};

}   // namespace screens
