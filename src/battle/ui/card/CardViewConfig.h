#pragma once
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "base/Object.h"
#include "rules/Enums.h"
#include "rules/abilities/CardType.h"

namespace platform {
class ContentCheck;
}

namespace battle {
using namespace base;

struct CardRarityViewConfig {
    RarityValue Rarity{};
    std::string CardBackground;   // the style of the frame
    std::string Accent;           // a colour for what is small: the rule, the rims of the elements
    std::string RarityName;       // a term
    BOOST_DESCRIBE_CLASS(CardRarityViewConfig, (), (Rarity, CardBackground, Accent, RarityName), (), ())
};

struct CardTypeViewConfig {
    CardType Type = CardType::None;
    std::string Preview;   // the picture
    std::string Effect;    // the icon beside the value; may be empty
    BOOST_DESCRIBE_CLASS(CardTypeViewConfig, (), (Type, Preview, Effect), (), ())
};

struct CardAttributeViewConfig {
    EffectAttribute Attribute{};
    std::string Icon;
    std::string Name;   // a term
    BOOST_DESCRIBE_CLASS(CardAttributeViewConfig, (), (Attribute, Icon, Name), (), ())
};

/// What cards look like, for everybody who draws one: content/config/CardViewConfig.json. Every rarity, kind and
/// element that can be shown has an entry; a missing one raises an error that names it. Of two entries the first one
/// counts.
class CardViewConfig : public virtual Object {
public:
    const CardRarityViewConfig& GetRarityConfig(RarityValue rarity) const;
    const CardTypeViewConfig& GetTypeConfig(CardType type) const;
    const CardAttributeViewConfig& GetEffectAttributeConfig(EffectAttribute attribute) const;

    std::vector<CardRarityViewConfig> Rarities;
    std::vector<CardTypeViewConfig> Types;
    std::vector<CardAttributeViewConfig> Attributes;
    BOOST_DESCRIBE_CLASS(CardViewConfig, (), (Rarities, Types, Attributes), (), ())
};

/// Finds cards without an entry, and pictures and terms that do not exist.
void AddCardCheck(platform::ContentCheck& check, const CardViewConfig& config);

}   // namespace battle
