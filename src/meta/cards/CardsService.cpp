/*
 * Loads the card tables once, checks them, and answers questions about definitions, upgrade terms
 * and level limits from memory. Currencies stand in the same table as cards but are kept in a list
 * of their own, so that `CardDefs` and what is built on it never offer them, while `GetDef` finds
 * both. The limits follow the player's level, which is asked for anew at each call.
 */
#include "meta/cards/CardsService.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace meta {

bool IsCurrencyCard(CardType type) noexcept { return type == CardType::Soft || type == CardType::Hard; }
CurrencyType ConvertToCurrency(CardType type) {
    if (!IsCurrencyCard(type)) throw std::invalid_argument("A card is no currency");
    return type == CardType::Soft ? CurrencyType::Soft : CurrencyType::Hard;
}

namespace {

/// One rarity's columns of a row.
struct Terms {
    int Experience = 0, Cards = 0, Price = 0;
    // Soft currency is the default, so the rarities that are paid for with it name only three
    // values below.
    meta::CurrencyType Currency = CurrencyType::Soft;
};
Terms TermsOf(const CardLevelDef& row, RarityValue rarity) {
    switch (rarity) {
        case RarityValue::Common:
            return {row.CommonUpgradeExperience, row.CommonCardToUpgrade, row.CommonSoftToUpgrade};
        case RarityValue::Rare:
            return {row.RareUpgradeExperience, row.RareCardToUpgrade, row.RareSoftToUpgrade};
        case RarityValue::Epic:
            return {row.EpicUpgradeExperience, row.EpicCardToUpgrade, row.EpicSoftToUpgrade};
        case RarityValue::Legendary:
            return {row.LegendaryUpgradeExperience, row.LegendaryCardToUpgrade, row.LegendarySoftToUpgrade};
        case RarityValue::Special:
            // The 0 means that no copies are needed; the price alone is in hard currency.
            return {row.SpecialUpgradeExperience, 0, row.SpecialCostToUpgrade, CurrencyType::Hard};
        case RarityValue::Currency:
            // A currency has no upgrade and falls through to terms of zero. Its price is therefore
            // never below 0, and its highest level stays 0.
            break;
    }
    return {};
}

}   // namespace

std::string CardUpgradeInfo::ToString() const {
    return fmt::format("Price: {}, CardNeed: {}, CardToUpgrade: {}, CurrentCount: {}, MaxLevel: {}", Price, CardNeed(),
                       CardToUpgrade, CurrentCount, MaxLevel ? "True" : "False");
}

std::vector<CardType> ICardsService::CardTypes() const {
    std::vector<CardType> types;
    for (const CardDef& def : CardDefs()) types.push_back(def.Type);
    return types;
}
std::vector<CardStatsModel> ICardsService::GetAllStats(int level) const {
    std::vector<CardStatsModel> stats;
    for (const CardDef& def : CardDefs()) stats.push_back(GetStats(def.Type, level));
    return stats;
}

CardsService::CardsService(engine::IJsonSettingLoader& loader, const IPlayerStatsModel& player)
    : _limits(loader.GetData<LevelLimitDef>()), _player(player) {
    // The rows are moved out of the loaded table. After the constructor the lists no longer
    // change, so pointers and references to their rows stay valid as long as the service.
    for (CardDef& def : loader.GetData<CardDef>()) {
        auto& rows = IsCurrencyCard(def.Type) ? _currencies : _cards;
        if (std::ranges::find(rows, def.Type, &CardDef::Type) != rows.end())
            throw std::invalid_argument("CardDef: " + EnumText(def.Type) + " has two rows");
        rows.push_back(std::move(def));
    }
    for (const CardLevelDef& row : loader.GetData<CardLevelDef>()) {
        if (!_levels.emplace(row.Level, row).second)
            throw std::invalid_argument(fmt::format("CardLevelDef: level {} has two rows", row.Level));
        // The index is cast to the rarity, so the enum's values must run from 0 and fit the array.
        // If row 10 has a price of -1 for one rarity, that rarity's highest level becomes 10. A
        // rarity with no such row keeps 0, and `GetUpgradeInfo` then refuses levels from 1 on.
        for (std::size_t rarity = 0; rarity < _maxLevels.size(); ++rarity) {
            if (TermsOf(row, static_cast<RarityValue>(rarity)).Price < 0) _maxLevels[rarity] = row.Level;
        }
    }
    // The lookups of limits use a binary search, which gives wrong rows without this order.
    if (!std::ranges::is_sorted(_limits, {}, &LevelLimitDef::HeroLevel))
        throw std::invalid_argument("LevelLimitDef: the rows must stand in the order of HeroLevel");
}

const CardDef& CardsService::GetDef(CardType type) const {
    const auto& rows = IsCurrencyCard(type) ? _currencies : _cards;
    const auto found = std::ranges::find(rows, type, &CardDef::Type);
    if (found == rows.end()) throw std::out_of_range("CardDef: there is no row for the card " + EnumText(type));
    return *found;
}

CardStatsModel CardsService::GetStats(CardKey key) const {
    return {GetDef(key.Type), key.Level, LevelLimitReached(key.Level)};
}

// `at` raises for a value outside the array.
int CardsService::GetMaxLevel(RarityValue rarity) const { return _maxLevels.at(static_cast<std::size_t>(rarity)); }

CardUpgradeInfo CardsService::GetUpgradeInfo(CardType type, int count, int level) const {
    const RarityValue rarity = GetDef(type).RarityValue;
    const int maxLevel = GetMaxLevel(rarity);
    const auto row = _levels.find(level);
    // A level above the rarity's highest may still have a row, because other rarities go further;
    // both checks are needed.
    if (level > maxLevel || row == _levels.end())
        throw std::invalid_argument(fmt::format("Invalid level: {}. For rarity: {}", level, EnumText(rarity)));
    const Terms terms = TermsOf(row->second, rarity);
    // At the highest level the price is the negative mark from the table and no real cost, so look
    // at `MaxLevel` first. If the highest is 10, level 9 gives a next level of 10, and level 10
    // gives 10 again with `MaxLevel` set.
    return {.CurrencyType = terms.Currency,
            .Price = terms.Price,
            .CardToUpgrade = terms.Cards,
            .CurrentCount = count,
            .CurrentLevel = level,
            .NextLevel = std::min(level + 1, maxLevel),
            .MaxLevel = level >= maxLevel,
            .UpgradeExperience = terms.Experience};
}

const LevelLimitDef& CardsService::FindLimits(int heroLevel) const {
    // Finds the first row above the level and steps back one. With rows for 1, 5 and 10, level 7
    // gets row 5, and level 5 gets row 5 too. Level 0 has no row before it and raises.
    const auto next = std::ranges::upper_bound(_limits, heroLevel, {}, &LevelLimitDef::HeroLevel);
    if (next == _limits.begin())
        throw std::out_of_range(fmt::format("LevelLimitDef: no row holds for the player level {}", heroLevel));
    return *std::prev(next);
}

LevelLimitDef CardsService::GetNextLimits() const {
    // With the same rows, level 7 gets row 10. From level 10 on the last row is repeated, so the
    // current and the next limits are then equal; this needs at least one row.
    const auto next = std::ranges::upper_bound(_limits, _player.CurrentLevel(), {}, &LevelLimitDef::HeroLevel);
    return next == _limits.end() ? _limits.back() : *next;
}

std::vector<CardReward> CardRewardUtils::Grouping(std::span<const CardReward> rewards) {
    std::vector<CardReward> groups;
    for (const CardReward& reward : rewards) {
        // Groups keep the order in which their kinds first came. The input stays as it is: the
        // first entry of a kind is copied and later ones add their counts to the copy.
        const auto known = std::ranges::find(groups, reward.CardType, &CardReward::CardType);
        if (known == groups.end()) groups.push_back(reward);
        else known->Count += reward.Count;
    }
    return groups;
}

}   // namespace meta
