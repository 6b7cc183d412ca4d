/*
 * Builds a card's stats from its table row: the initializer list first treats the card as an
 * ordinary one, whose main value grows linearly with its level, and the body then overwrites that
 * value for special cards, with the full description too from level 2.
 */
#include "rules/CardStats.h"

#include <fmt/format.h>

#include <stdexcept>

namespace battle {

CardStatsModel::CardStatsModel(const CardDef& def, int level, bool levelLimitReached)
    : Type(def.Type),
      Level(level),
      LevelLimitReached(levelLimitReached),
      EffectType(def.EffectType),
      EffectAttributes(def.EffectAttributes),
      RarityValue(def.RarityValue),
      MaxCardInDeck(def.MaxCardInDeck),
      Cost(def.Cost),
      MainValue(def.MainValue + def.MainValueForLevel * (level - 1)),
      AdditionValue(def.AdditionValue),
      AdditionValue1(def.AdditionValue1),
      AdditionValue2(def.AdditionValue2),
      SpecialCardRatingValue(def.SpecialCardRatingValue),
      Name(def.Name),
      ShortDescription(def.ShortDescription),
      FullDescription(def.FullDescription),
      OpenAfterDungeon(def.OpenAfterDungeon),
      Units(def.Units),
      CastSound(def.CastSound),
      AdditionalCastSound(def.AdditionalCastSound),
      SpecialCardDescription(def.SpecialCardDescription) {
    // Other rarities keep the linear value: with a main value of 10 and 3 per level, level 4 gives
    // 10 + 3 * 3 = 19.
    if (RarityValue != RarityValue::Special) return;
    switch (level) {
        case 1:
            MainValue = def.MainValue;
            break;
        case 2:
            MainValue = def.MainValue1;
            FullDescription = def.FullDescription1;
            break;
        case 3:
            MainValue = def.MainValue2;
            FullDescription = def.FullDescription2;
            break;
        default:
            // Thrown out of the constructor, so the caller never gets a half-filled model.
            throw std::invalid_argument(fmt::format("Invalid level: {} for special card {}", level, def.Name));
    }
}

}   // namespace battle
