#pragma once
#include <span>
#include <string>
#include <vector>

#include "meta/CardReward.h"
#include "meta/Enums.h"
#include "meta/Fwd.h"
#include "rules/CardStats.h"

namespace meta {

/// What stands for an amount of currency in lists of cards.
bool IsCurrencyCard(CardType type) noexcept;
CurrencyType ConvertToCurrency(CardType type);   // raises for a card

/// What a card's next upgrade takes.
struct CardUpgradeInfo {
    meta::CurrencyType CurrencyType{};
    int Price = 0;
    int CardToUpgrade = 0;   // copies it uses up
    int CurrentCount = 0;    // copies the player has to spare
    int CurrentLevel = 0, NextLevel = 0;
    bool MaxLevel = false;   // there is no next level
    int UpgradeExperience = 0;

    int CardNeed() const noexcept { return CardToUpgrade - CurrentCount; }   // 0 or less: enough
    bool CanUpgrade() const noexcept { return !MaxLevel && CardNeed() < 1; }
    std::string ToString() const;
};

/// A single number about cards, as `BalanceConstant` has them for the whole game. No table holds such rows.
struct CardConstantDef {
    std::string Constant, Value;
    std::string ToString() const { return "Key: " + Constant + ", Value: " + Value; }
    BOOST_DESCRIBE_CLASS(CardConstantDef, (), (Constant, Value), (), ())
};

/// From that player level on, cards may be raised to that level.
struct LevelLimitDef {
    int HeroLevel = 0, MaxCardLevel = 0;
    BOOST_DESCRIBE_CLASS(LevelLimitDef, (), (HeroLevel, MaxCardLevel), (), ())
};

/// Every kind of card: its row, its numbers at a level, and the terms of its upgrades.
class ICardsService : public virtual battle::ICardsService {
public:
    /// Without the currencies, in the order of the table.
    virtual std::span<const CardDef> CardDefs() const = 0;
    std::vector<CardType> CardTypes() const;   // their kinds
    /// Also of a currency. Raises `std::out_of_range` for a kind without a row.
    virtual const CardDef& GetDef(CardType type) const = 0;

    using battle::ICardsService::GetStats;
    CardStatsModel GetStats(CardType type, int level) const { return GetStats(CardKey{type, level}); }
    std::vector<CardStatsModel> GetAllStats(int level) const;

    /// `count` copies beyond those already used up. Raises for a level that the card's rarity does not have.
    virtual CardUpgradeInfo GetUpgradeInfo(CardType type, int count, int level) const = 0;
};

/// How far the player's own level lets him raise his cards.
class ILevelLimitService : public virtual Object {
public:
    virtual int GetCardLevelLimit(int heroLevel) const = 0;
    virtual LevelLimitDef GetCurrentLimits() const = 0;
    virtual LevelLimitDef GetNextLimits() const = 0;   // the last ones when there is no further step
    int CurrentMaxCardLevel() const { return GetCurrentLimits().MaxCardLevel; }
    bool LevelLimitReached(int cardLevel) const { return cardLevel >= CurrentMaxCardLevel(); }
};

namespace CardRewardUtils {
/// One entry for each kind, in the order in which the kinds first come.
std::vector<CardReward> Grouping(std::span<const CardReward> rewards);
}   // namespace CardRewardUtils

}   // namespace meta
