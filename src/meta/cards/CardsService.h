#pragma once
#include <array>
#include <map>

#include "meta/balance/IPlayerStatsModel.h"
#include "meta/cards/ICardsService.h"

namespace meta {

/// A row of the table `CardLevelDef`: the terms of the upgrade from this level to the next. A price below 0 marks the
/// highest level of a rarity.
struct CardLevelDef {
    int Level = 0;
    int CommonUpgradeExperience = 0, CommonCardToUpgrade = 0, CommonSoftToUpgrade = 0;
    int RareUpgradeExperience = 0, RareCardToUpgrade = 0, RareSoftToUpgrade = 0;
    int EpicUpgradeExperience = 0, EpicCardToUpgrade = 0, EpicSoftToUpgrade = 0;
    int LegendaryUpgradeExperience = 0, LegendaryCardToUpgrade = 0, LegendarySoftToUpgrade = 0;
    int SpecialUpgradeExperience = 0, SpecialCostToUpgrade = 0;   // hard currency, and no copies
    BOOST_DESCRIBE_CLASS(CardLevelDef, (),
                         (Level, CommonUpgradeExperience, CommonCardToUpgrade, CommonSoftToUpgrade,
                          RareUpgradeExperience, RareCardToUpgrade, RareSoftToUpgrade, EpicUpgradeExperience,
                          EpicCardToUpgrade, EpicSoftToUpgrade, LegendaryUpgradeExperience, LegendaryCardToUpgrade,
                          LegendarySoftToUpgrade, SpecialUpgradeExperience, SpecialCostToUpgrade),
                         (), ())
};

/// Reads the tables `CardDef`, `CardLevelDef` and `LevelLimitDef` once.
class CardsService final : public virtual ICardsService, public virtual ILevelLimitService {
public:
    CardsService(engine::IJsonSettingLoader& loader, const IPlayerStatsModel& player);

    std::span<const CardDef> CardDefs() const override { return _cards; }
    const CardDef& GetDef(CardType type) const override;
    using ICardsService::GetStats;
    CardStatsModel GetStats(CardKey key) const override;
    int GetMaxLevel(RarityValue rarity) const override;
    CardUpgradeInfo GetUpgradeInfo(CardType type, int count, int level) const override;

    int GetCardLevelLimit(int heroLevel) const override { return FindLimits(heroLevel).MaxCardLevel; }
    LevelLimitDef GetCurrentLimits() const override { return FindLimits(_player.CurrentLevel()); }
    LevelLimitDef GetNextLimits() const override;

private:
    const LevelLimitDef& FindLimits(int heroLevel) const;

    std::vector<CardDef> _cards, _currencies;
    std::map<int, CardLevelDef> _levels;
    std::array<int, 6> _maxLevels{};   // by rarity
    std::vector<LevelLimitDef> _limits;
    const IPlayerStatsModel& _player;
};

}   // namespace meta
