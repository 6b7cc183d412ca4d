#pragma once
#include <string>

#include <boost/describe/class.hpp>

#include "base/ContentName.h"
#include "base/Object.h"
#include "engine/balance/KeyableConfigs.h"
#include "rules/CardKey.h"

namespace base {
class Container;
}
namespace platform {
class ContentCheck;
}

namespace battle {
using namespace base;

struct CardRarityViewConfig {
    RarityValue Rarity{};
    PictureName AttributeIcon;         // stands for the rarity wherever there is no card
    StyleName AttributeBack;           // behind each damage element
    StyleName DescriptionBackground;   // behind the rarity's name, beside a card that is read
    StyleName CardBackground;          // the frame of a card
    StyleName SlotBackground;          // the frame of a card in a slot of the deck
    std::string Accent;                // a colour for what is small: the rule, the rims of the elements
    TextName RarityName;
    BOOST_DESCRIBE_CLASS(CardRarityViewConfig, (),
                         (Rarity, AttributeIcon, AttributeBack, DescriptionBackground, CardBackground, SlotBackground,
                          Accent, RarityName),
                         (), ())
    RarityValue Key() const noexcept { return Rarity; }
};

struct CardTypeViewConfig {
    CardType Type = kAnyCard;
    PictureName Preview;
    PictureName Effect;                // beside what it does in a fight; may be empty
    PictureName MainValue;             // beside what an upgrade raises; empty: the same
    PictureName SlotCardTypePreview;   // in a slot of the deck
    BOOST_DESCRIBE_CLASS(CardTypeViewConfig, (), (Type, Preview, Effect, MainValue, SlotCardTypePreview), (), ())
    CardType Key() const noexcept { return Type; }
    const std::string& MainValueIcon() const noexcept { return MainValue.empty() ? Effect : MainValue; }
};

struct CardAttributeViewConfig {
    EffectAttribute Attribute{};
    PictureName Icon;
    TextName Name;
    BOOST_DESCRIBE_CLASS(CardAttributeViewConfig, (), (Attribute, Icon, Name), (), ())
    EffectAttribute Key() const noexcept { return Attribute; }
};

/// What cards look like, for everybody who draws one: content/config/CardViewConfig.json. Every rarity, kind and
/// element that can be shown has an entry; a missing one raises an error that names it. Of two entries the first one
/// counts.
class CardViewConfig : public virtual Object {
public:
    const CardRarityViewConfig& GetRarityConfig(RarityValue rarity) const;
    const CardTypeViewConfig& GetTypeConfig(CardType type) const;
    const CardAttributeViewConfig& GetEffectAttributeConfig(EffectAttribute attribute) const;
    const std::string& GetRaritiesIcon(RarityValue rarity) const { return GetRarityConfig(rarity).AttributeIcon; }
    const std::string& GetPreview(CardType type) const { return GetTypeConfig(type).Preview; }
    const std::string& GetEffectAttributeIcon(EffectAttribute attribute) const {
        return GetEffectAttributeConfig(attribute).Icon;
    }

    engine::KeyableConfigs<CardRarityViewConfig, RarityValue> Rarities;
    engine::KeyableConfigs<CardTypeViewConfig, CardType> Types;
    engine::KeyableConfigs<CardAttributeViewConfig, EffectAttribute> Attributes;
    BOOST_DESCRIBE_CLASS(CardViewConfig, (), (Rarities, Types, Attributes), (), ())
};

/// Finds cards without an entry, pictures and terms that do not exist, and words that do not fit on a card in one of
/// the languages.
void AddCardCheck(platform::ContentCheck& check, Container& services);

}   // namespace battle
