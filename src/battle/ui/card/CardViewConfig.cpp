/*
 * Looks up how a card is drawn by its rarity, type or element, and checks the config against the
 * content. The getters share one search that throws when nothing matches; the check relies on that
 * throw to find card types without an entry.
 */
#include "battle/ui/card/CardViewConfig.h"

#include <algorithm>
#include <stdexcept>

#include "engine/game/EnumUtils.h"
#include "platform/content/ContentCheck.h"
#include "rules/EnumText.h"
#include "rules/abilities/CardType.h"

namespace battle {
namespace {

// Searches from the front, so the first of two equal entries counts. The result refers into the
// vector and is valid only while that vector stays unchanged. The error names the list and the
// key.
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

// The check keeps references to both arguments, so they must outlive it.
void AddCardCheck(platform::ContentCheck& check, const CardViewConfig& config) {
    check.Add("looks of cards", [&check, &config](const platform::ContentCheck::Report& report) {
        using platform::ContentKind;
        // One place shared by all the mentions, as they come from the same file.
        const platform::TextPlace place{std::make_shared<std::string>("config/CardViewConfig.json")};
        std::vector<platform::ContentMention> names;
        const auto mention = [&](ContentKind kind, const std::string& name) {
            // An empty name is not reported, because a type may have no effect icon.
            if (!name.empty()) names.push_back({kind, name, place});
        };
        // Each type is tried by itself, so one missing entry does not hide the next. None is no
        // real card and needs no look.
        for (const CardType type : engine::EnumUtils::GetValuesExcept({CardType::None}))
            report.Try([&] { config.GetTypeConfig(type); });
        for (const auto& type : config.Types) {
            mention(ContentKind::Picture, type.Preview);
            mention(ContentKind::Picture, type.Effect);
        }
        for (const auto& rarity : config.Rarities) mention(ContentKind::Text, rarity.RarityName);
        for (const auto& attribute : config.Attributes) {
            mention(ContentKind::Picture, attribute.Icon);
            mention(ContentKind::Text, attribute.Name);
        }
        // Names are collected first and checked together.
        check.CheckNames(names, report);
    });
}

}   // namespace battle
