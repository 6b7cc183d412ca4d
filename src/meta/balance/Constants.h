#pragma once
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "base/Clock.h"
#include "meta/Fwd.h"
#include "rules/Enums.h"

namespace meta {

/// How likely a dropped card has each rarity, as weights.
struct CardDropChance {
    float CommonDropChange = 0, RareDropChange = 0, EpicDropChange = 0, LegendaryDropChange = 0, SpecialDropChange = 0;
    float GetChance(RarityValue rarity) const;   // raises `std::out_of_range` for what is no card
};

/// What a new player has.
struct PlayerConstants {
    std::vector<CardType> DefaultCards, DefaultDeck;
    std::string DefaultHero, DefaultDeckName;   // the name is a term
    int CardInDeckCount = 0;
    int StartedSoft = 0, StartedHard = 0, StartEnergy = 0;
    BOOST_DESCRIBE_CLASS(PlayerConstants, (),
                         (DefaultCards, DefaultDeck, DefaultHero, DefaultDeckName, CardInDeckCount, StartedSoft,
                          StartedHard, StartEnergy),
                         (), ())
};

/// What battles give and cost. Chances and shares run from 0 to 100.
struct BattleConstants {
    int FirstResurrectionCost = 0;       // hard currency; each further one in a run costs twice as much
    int ResurrectionTimerDuration = 0;   // seconds
    int SoftForEnemy = 0, SoftForLevelEnemy = 0;
    float SoftDispersion = 0, SoftDropChance = 0;
    float CommonDropChange = 0, RareDropChange = 0, EpicDropChange = 0, LegendaryDropChange = 0;
    float ChestSoftChance = 0, ChestHardChance = 0, ChestCardChance = 0;
    int MaxSimilarEnemyCount = 0;
    float ClickHoldingThreshold = 0, ClickHoldingDuration = 0;   // seconds
    CardDropChance DefaultCardDropChance() const {
        return {CommonDropChange, RareDropChange, EpicDropChange, LegendaryDropChange, 0};
    }
    BOOST_DESCRIBE_CLASS(BattleConstants, (),
                         (FirstResurrectionCost, ResurrectionTimerDuration, SoftForEnemy, SoftForLevelEnemy,
                          SoftDispersion, SoftDropChance, CommonDropChange, RareDropChange, EpicDropChange,
                          LegendaryDropChange, ChestSoftChance, ChestHardChance, ChestCardChance, MaxSimilarEnemyCount,
                          ClickHoldingThreshold, ClickHoldingDuration),
                         (), ())
};

struct EnergyConstants {
    int MaxEnergy = 0, EnergyForDungeon = 0;
    int OneEnergyRestoreTime = 0;   // seconds
    int EnergyCurrencyRepairCost = 0, EnergyCurrencyRepairValue = 0;
    int EnergyCurrencySmallPackRepairCost = 0, EnergyCurrencySmallPackRepairValue = 0;
    int EnergyAdRepairValue = 0, EnergyAdRepairCountForDay = 0, EnergyAdRepairSoftCost = 0;
    BOOST_DESCRIBE_CLASS(EnergyConstants, (),
                         (MaxEnergy, EnergyForDungeon, OneEnergyRestoreTime, EnergyCurrencyRepairCost,
                          EnergyCurrencyRepairValue, EnergyCurrencySmallPackRepairCost,
                          EnergyCurrencySmallPackRepairValue, EnergyAdRepairValue, EnergyAdRepairCountForDay,
                          EnergyAdRepairSoftCost),
                         (), ())
};

/// The endless dungeon.
struct EndlessConstants {
    int MaxNumberOfTurns = 0;
    float RatingRewardConstant = 0, RatingCardDropChance = 0, RatingSoftDropChance = 0;
    float RatingSoftForEnemy = 0, RatingSoftForEnemyLevel = 0, RatingSoftDispersion = 0;
    int NumberOfWins = 0;            // for each booster
    int RatingBoosterCooldown = 0;   // hours
    int RatingPriceToResetCooldown = 0;
    BOOST_DESCRIBE_CLASS(EndlessConstants, (),
                         (MaxNumberOfTurns, RatingRewardConstant, RatingCardDropChance, RatingSoftDropChance,
                          RatingSoftForEnemy, RatingSoftForEnemyLevel, RatingSoftDispersion, NumberOfWins,
                          RatingBoosterCooldown, RatingPriceToResetCooldown),
                         (), ())
};

/// Offers and ads. Timers are in minutes, but `PersonalOfferWinTimeOut` counts victories.
struct OfferConstants {
    std::string StartedOfferId, FreeOfferId, UniqueOfferId, MiniSpecialOfferId;
    std::vector<std::string> DailyUniqueOfferIds, ShopBoosterPacksIds, ShopCardPacksIds, DailySpecialOfferOrderList;
    std::string DailySpecialOfferDungeonId;
    int DailySpecialOfferTimer = 0, DailySpecialOfferTimeout = 0, MiniSpecialOfferTimeout = 0;
    int PersonalOfferWinTimeOut = 0, PersonalOfferTimer = 0, PersonalOfferTimeOut = 0;
    int CommonCardUsingValue = 0, RareCardUsingValue = 0, EpicCardUsingValue = 0;
    std::string PersonalOfferCounters;   // "id: points, id: points"
    TimeSpan RewardShowTime;             // of the day; who only plays before it gets none
    std::string RewardAdUnitId;          // not described: its row is called otherwise
    int AdvertisementCount = 0;
    float AdvertisementTimeHours = 0;
    BOOST_DESCRIBE_CLASS(OfferConstants, (),
                         (StartedOfferId, FreeOfferId, UniqueOfferId, MiniSpecialOfferId, DailyUniqueOfferIds,
                          ShopBoosterPacksIds, ShopCardPacksIds, DailySpecialOfferOrderList, DailySpecialOfferDungeonId,
                          DailySpecialOfferTimer, DailySpecialOfferTimeout, MiniSpecialOfferTimeout,
                          PersonalOfferWinTimeOut, PersonalOfferTimer, PersonalOfferTimeOut, CommonCardUsingValue,
                          RareCardUsingValue, EpicCardUsingValue, PersonalOfferCounters, RewardShowTime,
                          AdvertisementCount, AdvertisementTimeHours),
                         (), ())
};

/// The game's single numbers, ids and short lists. Each member is read from the row of its name in the table
/// `BalanceConstant`.
struct Constants : PlayerConstants, BattleConstants, EnergyConstants, EndlessConstants, OfferConstants {
    BOOST_DESCRIBE_CLASS(Constants,
                         (PlayerConstants, BattleConstants, EnergyConstants, EndlessConstants, OfferConstants), (), (),
                         ())
};

/// A row of that table.
struct BalanceConstant {
    std::string Constant, Value;
    const std::string& Key() const noexcept { return Constant; }
    std::string ToString() const { return "Key: " + Constant + ", Value: " + Value; }
    BOOST_DESCRIBE_CLASS(BalanceConstant, (), (Constant, Value), (), ())
};
// What its text says. A text of another form raises a sentence.
void ReadConstant(const BalanceConstant& row, std::string& value);
void ReadConstant(const BalanceConstant& row, int& value);
void ReadConstant(const BalanceConstant& row, float& value);      // with a comma
void ReadConstant(const BalanceConstant& row, TimeSpan& value);   // "12:30:00", also with days and a point before it
void ReadConstant(const BalanceConstant& row, std::vector<std::string>& value);
void ReadConstant(const BalanceConstant& row, std::vector<CardType>& value);

class IConstantBalanceService : public virtual Object {
public:
    virtual const Constants& Values() const = 0;

    /// One row as one of the types above.
    template <class T>
    T GetValue(const std::string& key) const {
        T value{};
        ReadConstant(GetRow(key), value);
        return value;
    }

protected:
    virtual const BalanceConstant& GetRow(const std::string& key) const = 0;   // raises when there is none
};

}   // namespace meta
