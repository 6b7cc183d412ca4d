/*
 * Looks up how a rarity, type or element is drawn, and checks the content behind it. The getters
 * share Find, which throws for a missing entry, so callers need no test of their own. AddCardCheck
 * registers two checks that go through the card types except None: one measures names and short
 * descriptions on a card face in each language, the other asks for each preview and points to the
 * line in the config that lacks it.
 */
#include "looks/CardViewConfig.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "base/Container.h"
#include "engine/assets/SettingsAssets.h"
#include "engine/game/EnumUtils.h"
#include "platform/assets/TextLines.h"
#include "platform/content/ContentCheck.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"
#include "rules/CardStats.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace battle {
namespace {

// Turns the null of a failed lookup into an error; `list` serves only its text, so it should match
// the name of the list in the config.
template <class Entry, class Key>
const Entry& Find(const engine::KeyableConfigs<Entry, Key>& entries, Key wanted, const char* list) {
    if (const Entry* found = entries.TryGetConfig(wanted)) return *found;
    throw std::out_of_range("CardViewConfig.json: " + std::string(list) + " has no entry for " + EnumText(wanted));
}

}   // namespace

const CardRarityViewConfig& CardViewConfig::GetRarityConfig(RarityValue rarity) const {
    return Find(Rarities, rarity, "Rarities");
}

const CardTypeViewConfig& CardViewConfig::GetTypeConfig(CardType type) const { return Find(Types, type, "Types"); }

const CardAttributeViewConfig& CardViewConfig::GetEffectAttributeConfig(EffectAttribute attribute) const {
    return Find(Attributes, attribute, "Attributes");
}

/// Letters shrink where words need more than their lines, so the smaller ones give those away.
static void CheckWords(Container& services, const platform::ContentCheck::Report& report) {
    auto& texts = services.Get<platform::Localization>();
    // Measures on the template itself, so a change to its boxes counts here without a change to
    // the code.
    platform::SceneObject& card =
        services.Get<platform::Templates>().Instantiate("ui/CardFace", &services.Get<platform::UserInterface>().Root());
    auto& name = *card.Find("Name")->Get<platform::Text>();
    auto& note = *card.Find("Note")->Get<platform::Text>();
    const float nameSize = 25, noteSize = 26;   // nobody reads smaller ones on a phone
    const auto check = [&](platform::Text& text, float least, const std::string& term) {
        if (!texts.Has(term)) return;   // told with the names in tables
        for (const platform::Language& language : texts.Languages()) {
            text.SetText(texts.TextIn(language, term));
            const glm::vec2 room = text.Owner().Rect()->Size();
            // Fails in two ways: the letters had to shrink below `least`, or the lines at the
            // width of the box are higher than the box. One unit is tolerated: in a box 60 high,
            // 61 passes and 61.5 is told.
            if (text.TypeSize() < least || text.SizeWithin(room.x).y > room.y + 1)
                report.Tell(fmt::format("texts/Cards.txt: {} ({}) does not fit on a card in letters of {}", term,
                                        language.Code, least));
        }
    };
    for (const CardType type : engine::EnumUtils::GetValuesExcept({CardType::None})) {
        // One Try for each type, so that an error is told for that card and the next ones still
        // get their turn.
        report.Try([&] {
            const CardStatsModel stats = services.Get<ICardsService>().GetStats({type, 1});
            check(name, nameSize, stats.Name);
            check(note, noteSize, stats.ShortDescription);
        });
    }
    // The card hangs in the real interface and would stay there after the check.
    card.Destroy();
}

static platform::TextPlace PlaceOf(CardType type, Container& services) {
    const std::string shown = "config/CardViewConfig.json";
    const std::string text =
        platform::ReadWholeFile(services.Get<engine::SettingsAssets>().PathOf("CardViewConfig"), shown);
    // Matches the raw text, so the entry must be spelt with exactly one space after the colon.
    // When nothing is found, min turns npos into the size of the text, which keeps the count below
    // within its bounds.
    const auto entry = std::min(text.find("\"Type\": \"" + EnumText(type) + '"'), text.size());
    const auto line = 1 + std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(entry), '\n');
    return {std::make_shared<std::string>(shown), entry < text.size() ? static_cast<int>(line) : 0};
}

// Both checks keep a reference to `services`, which must therefore live as long as they can run.
void AddCardCheck(platform::ContentCheck& check, Container& services) {
    check.Add("words on cards",
              [&services](const platform::ContentCheck::Report& report) { CheckWords(services, report); });
    check.Add("looks of cards", [&services](const platform::ContentCheck::Report& report) {
        const auto& config = services.Get<CardViewConfig>();
        for (const CardType type : engine::EnumUtils::GetValuesExcept({CardType::None}))
            report.Try([&] {
                // A type without any entry has already thrown in GetPreview; what is left to test
                // here is an entry with an empty picture.
                if (!config.GetPreview(type).empty()) return;
                const std::string name = EnumText(type);
                PlaceOf(type, services)
                    .Fail("the card " + name + " has no \"Preview\"; name its picture, such as \"card:" + name + "\"");
            });
    });
}

}   // namespace battle
