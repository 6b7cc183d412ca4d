#pragma once
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "base/ContentName.h"
#include "base/Object.h"
#include "rules/CardKey.h"
#include "rules/Enums.h"
#include "rules/Fwd.h"

namespace battle {

/// A row of the table `CardDef`. What the values mean depends on the kind of card.
struct CardDef {
    CardType Type = kAnyCard;
    battle::EffectType EffectType{};
    std::vector<EffectAttribute> EffectAttributes;
    battle::RarityValue RarityValue{};
    int MaxCardInDeck = 0;
    int UpgradeExperience = 0;
    int Cost = 0;
    int MainValue = 0, MainValueForLevel = 0;   // the second is added for each level above 1
    int MainValue1 = 0, MainValue2 = 0;         // a special card's main value at levels 2 and 3
    int AdditionValue = 0, AdditionValue1 = 0, AdditionValue2 = 0;
    int SpecialCardRatingValue = 0;
    TextName Name, ShortDescription, FullDescription, FullDescription1, FullDescription2;
    DungeonName OpenAfterDungeon;
    TextName Units, SpecialCardDescription;
    SoundName CastSound, AdditionalCastSound;
    BOOST_DESCRIBE_CLASS(CardDef, (),
                         (Type, EffectType, EffectAttributes, RarityValue, MaxCardInDeck, UpgradeExperience, Cost,
                          MainValue, MainValueForLevel, MainValue1, MainValue2, AdditionValue, AdditionValue1,
                          AdditionValue2, SpecialCardRatingValue, Name, ShortDescription, FullDescription,
                          FullDescription1, FullDescription2, OpenAfterDungeon, Units, CastSound, AdditionalCastSound,
                          SpecialCardDescription),
                         (), ())
};

/// A card's numbers and texts at its level. Never changes after it was made.
struct CardStatsModel {
    CardType Type = kAnyCard;
    int Level = 1;
    bool LevelLimitReached = false;   // there is no higher level
    battle::EffectType EffectType{};
    std::vector<EffectAttribute> EffectAttributes;
    battle::RarityValue RarityValue{};
    int MaxCardInDeck = 0;
    int Cost = 0;   // action points
    int MainValue = 0, AdditionValue = 0, AdditionValue1 = 0, AdditionValue2 = 0;
    int SpecialCardRatingValue = 0;
    std::string Name, ShortDescription, FullDescription, OpenAfterDungeon, Units;
    std::string CastSound, AdditionalCastSound, SpecialCardDescription;

    CardStatsModel() = default;
    /// Raises when a special card is asked for a level other than 1 to 3.
    CardStatsModel(const CardDef& def, int level, bool levelLimitReached);
    CardKey Key() const noexcept { return {Type, Level}; }
};

/// One card of the player's collection.
class IReadonlyCardModel : public virtual Object {
public:
    virtual CardStatsModel GetStats() const = 0;   // at its own level
    virtual CardStatsModel GetStats(int level) const = 0;
};

/// The collection's rules, as far as a battle asks for them.
class ICardsService : public virtual Object {
public:
    virtual CardStatsModel GetStats(CardKey key) const = 0;
    virtual int GetMaxLevel(RarityValue rarity) const = 0;
};

}   // namespace battle
