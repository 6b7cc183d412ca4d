#include "battle/ui/card/CardViewConfig.h"

#include <algorithm>
#include <stdexcept>

#include "battle/EnumText.h"

namespace battle {
namespace {

template <class Entry, class Key>
const Entry& Find(const std::vector<Entry>& entries, Key Entry::*key, Key wanted, const char* list) {
    const auto found = std::ranges::find(entries, wanted, key);
    if (found != entries.end()) return *found;
    throw std::out_of_range("CardViewConfig.json: " + std::string(list) + " has no entry for " + EnumText(wanted));
}

}   // namespace

const CardRarityViewConfig& CardViewConfig::GetRarityConfig(RarityValue rarity) const {
    return Find(Rarities, &CardRarityViewConfig::Rarity, rarity, "Rarities");
}

const CardTypeViewConfig& CardViewConfig::GetTypeConfig(CardType type) const {
    return Find(Types, &CardTypeViewConfig::Type, type, "Types");
}

const CardAttributeViewConfig& CardViewConfig::GetEffectAttributeConfig(EffectAttribute attribute) const {
    return Find(Attributes, &CardAttributeViewConfig::Attribute, attribute, "Attributes");
}

}   // namespace battle
