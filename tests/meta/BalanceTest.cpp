// The tables that the game is shipped with, and what their services make of them.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>

#include "ErrorOf.h"
#include "TemporaryFolder.h"
#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/balance/ConstantBalanceService.h"
#include "meta/balance/UnitBalance.h"
#include "meta/cards/CardsService.h"
#include "meta/player/ExperienceLevelBalanceService.h"
#include "meta/worlds/DungeonTemplate.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/abilities/AbilityKinds.h"

using namespace meta;

namespace {

// Tests change Level after the card service has been built on this object, so the service has to
// ask for the level anew at each call and may not keep it.
struct SomePlayer final : public virtual IPlayerStatsModel {
    int CurrentLevel() const override { return Level; }
    int Level = 1;
};

class Shipped : public testing::Test {
protected:
    engine::JsonSettingLoader Loader{"content/balance"};
    SomePlayer Player;
};

/// Calls `check` with every member of an enumeration.
template <class E, class F>
void ForEach(F check) {
    // Only enumerators described to Boost.Describe are visited. The trace puts the member's name
    // into the message of a failure inside check, which otherwise would show just numbers.
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto member) {
        SCOPED_TRACE(member.name);
        check(member.value);
    });
}

}   // namespace

TEST_F(Shipped, every_card_is_complete_at_every_level) {
    const CardsService cards(Loader, Player);
    ForEach<CardType>([&](CardType type) {
        // Returning leaves this one call of the lambda, so the members that follow are still
        // checked.
        if (type == CardType::None) return;
        const CardDef& def = cards.GetDef(type);
        for (const auto* term : {&def.Name, &def.ShortDescription, &def.FullDescription}) EXPECT_NE(*term, "");
        // Currency cards need texts alone. What follows asks for an ability, a cost and levels,
        // which they are not held to.
        if (IsCurrencyCard(type)) return;
        // A failed ASSERT leaves only the lambda: the rest of the checks for this card are
        // skipped, while the other cards still get theirs.
        ASSERT_TRUE(FindAbilityKind(type));
        EXPECT_FALSE(def.EffectAttributes.empty());
        EXPECT_GT(def.MaxCardInDeck, 0);
        EXPECT_NE(def.CastSound, "");
        EXPECT_NE(def.Units, "");
        EXPECT_TRUE(def.Cost >= 1 && def.Cost <= 5) << "a turn has five points";
        const int maxLevel = cards.GetMaxLevel(def.RarityValue);
        ASSERT_GT(maxLevel, 0);
        // Because last starts at 0, level 1 must already have a value above zero, and each later
        // level must beat the one before. Values of 4, 6, 6 would fail at level 3.
        for (int level = 1, last = 0; level <= maxLevel; ++level) {
            const CardStatsModel stats = cards.GetStats(type, level);
            EXPECT_GT(stats.MainValue, last) << "the upgrade to level " << level << " brings nothing";
            EXPECT_NE(stats.FullDescription, "");
            last = stats.MainValue;
            const CardUpgradeInfo upgrade = cards.GetUpgradeInfo(type, 0, level);
            // MaxLevel is a flag here, not a number, and must be set at the last level alone. Only
            // below that level does a price have to exist.
            EXPECT_EQ(upgrade.MaxLevel, level == maxLevel);
            if (!upgrade.MaxLevel) EXPECT_GT(upgrade.Price, 0) << "level " << level;
        }
    });
}

TEST_F(Shipped, a_new_player_has_a_whole_deck_of_cards_that_he_owns) {
    const CardsService cards(Loader, Player);
    const ConstantBalanceService constants(Loader);
    const auto& deck = constants.Values().DefaultDeck;
    const auto& owned = constants.Values().DefaultCards;
    EXPECT_EQ(deck.size(), 10u);
    // A card that is in the deck several times is checked once per copy, each time against the
    // full count. Ten copies of one card need a MaxCardInDeck of at least 10.
    for (const CardType type : deck) {
        EXPECT_NE(std::ranges::find(owned, type), owned.end()) << EnumText(type);
        EXPECT_LE(std::ranges::count(deck, type), cards.GetDef(type).MaxCardInDeck) << EnumText(type);
    }
    // The first rooms teach these.
    for (const CardType type : {CardType::BasicAttack, CardType::StrongAttack, CardType::Grenade})
        EXPECT_NE(std::ranges::find(deck, type), deck.end()) << EnumText(type);
    EXPECT_GE(cards.GetDef(CardType::BasicAttack).MaxCardInDeck, 10) << "a new deck holds nothing else";
    // A chance of zero keeps the special rarity out of the default drop, while the legendary one
    // has to stay possible.
    EXPECT_EQ(constants.Values().DefaultCardDropChance().GetChance(RarityValue::Special), 0);
    EXPECT_GT(constants.Values().DefaultCardDropChance().GetChance(RarityValue::Legendary), 0);
}

TEST_F(Shipped, every_enemy_and_obstacle_can_be_made) {
    const EnemyBalanceService enemies(Loader);
    ForEach<EnemyType>([&](EnemyType type) {
        const EnemyDef& def = enemies.GetDef(type);
        EXPECT_GE(def.Hp, 1);
        EXPECT_NE(def.Title, "");
        EXPECT_NE(def.Description, "");
        // A status row can be read without trouble and still describe something that cannot be
        // built, so each one is really made here.
        for (const StatusDef& status : enemies.GetStatuses(type)) EXPECT_NO_THROW(StatusUtils::GetStatus(status));
        // Special objects need hit points and texts like the others, but are not required to have
        // damage, speed or attack points.
        if (IsSpecialObject(type)) return;
        EXPECT_GE(def.Damage, 1);
        EXPECT_GE(def.Speed, 1);
        EXPECT_GE(def.AttackPoints, 1);
    });
    const ObstacleBalanceService obstacles(Loader);
    ForEach<ObstacleType>([&](ObstacleType type) { EXPECT_NE(obstacles.GetDef(type).Title, ""); });
}

TEST_F(Shipped, a_card_can_be_raised_as_far_as_the_player_has_come) {
    const CardsService cards(Loader, Player);
    const LevelLimitDef first = cards.GetCurrentLimits();
    const LevelLimitDef next = cards.GetNextLimits();
    // The limit counts as reached at the highest allowed level itself. With a limit of 3, a card
    // at level 2 can still be raised and one at level 3 cannot.
    EXPECT_FALSE(cards.GetStats(CardType::Kick, first.MaxCardLevel - 1).LevelLimitReached);
    EXPECT_TRUE(cards.GetStats(CardType::Kick, first.MaxCardLevel).LevelLimitReached);
    // The next limit starts exactly at its HeroLevel. If that were 5, a hero of level 4 would
    // still have the first limit and one of level 5 the second.
    Player.Level = next.HeroLevel - 1;
    EXPECT_EQ(cards.CurrentMaxCardLevel(), first.MaxCardLevel);
    Player.Level = next.HeroLevel;
    EXPECT_EQ(cards.CurrentMaxCardLevel(), next.MaxCardLevel);
    EXPECT_FALSE(cards.GetStats(CardType::Kick, first.MaxCardLevel).LevelLimitReached);
    // The level is meant to lie beyond the last row of limits. There the next limits equal the
    // current ones instead of failing.
    Player.Level = 1000;
    EXPECT_EQ(cards.GetNextLimits().MaxCardLevel, cards.CurrentMaxCardLevel()) << "there is no further step";
}

TEST_F(Shipped, who_cannot_beat_the_first_boss_can_still_raise_his_cards) {
    const CardsService cards(Loader, Player);
    // A card whose OpenAfterDungeon is DefaultLoot is open without any dungeon, so this name
    // counts as passed from the start.
    std::vector<std::string> passed{"DefaultLoot"};
    // This relies on the order of the table: the dungeons before the first boss are those that the
    // player can have passed.
    for (const auto& dungeon : Loader.GetData<DungeonDef>()) {
        if (dungeon.Difficult == DungeonDifficult::Boss) break;
        passed.push_back(dungeon.Id);
    }
    int experience = 0;
    for (const CardDef& def : cards.CardDefs()) {
        if (def.RarityValue == RarityValue::Special || std::ranges::count(passed, def.OpenAfterDungeon) == 0) continue;
        // An upgrade is asked for by the level it starts from, so the cap itself is left out. With
        // a cap of 3 the upgrades from levels 1 and 2 are added up.
        for (int level = 1; level < cards.CurrentMaxCardLevel(); ++level)
            experience += cards.GetUpgradeInfo(def.Type, 0, level).UpgradeExperience;
    }
    // All the experience within reach must be enough for the hero level that lifts the card limit.
    // Otherwise a player stuck at the boss could neither win nor grow stronger.
    EXPECT_GE(ExperienceLevelBalanceService(Loader).CalculateLevel(experience), cards.GetNextLimits().HeroLevel);
}

TEST_F(Shipped, no_upgrade_skips_a_level_whose_gems_would_not_be_paid) {
    const CardsService cards(Loader, Player);
    const ExperienceLevelBalanceService levels(Loader);
    // The body reads the threshold of hero + 2, so the loop ends early enough for that to exist.
    // With a MaxLevel of 10 the last hero is 8, and the thresholds of 9 and 10 are read.
    for (int hero = 1; hero + 1 < levels.MaxLevel(); ++hero) {
        // This distance is the most that one upgrade may give. With thresholds of 100 and 250 it
        // is 150, and a larger gain could pass both at once.
        const int next = levels.GetExperienceThreshold(hero + 2).Up - levels.GetExperienceThreshold(hero + 1).Up;
        for (const CardType type : cards.CardTypes()) {
            // A card stops at the lower of two caps, the one for the hero's level and the one for
            // its rarity.
            const int last = std::min(cards.GetCardLevelLimit(hero), cards.GetMaxLevel(cards.GetDef(type).RarityValue));
            for (int level = 1; level < last; ++level)
                EXPECT_LE(cards.GetUpgradeInfo(type, 0, level).UpgradeExperience, next)
                    << EnumText(type) << " at level " << level << ", the hero at " << hero;
        }
    }
}

TEST(Shipping, every_text_and_sound_that_a_row_names_exists) {
    const auto read = [](const std::filesystem::path& file) {
        std::ifstream stream(file);
        return std::string{std::istreambuf_iterator<char>(stream), {}};
    };
    // The paths are relative, so the tests have to be started in the folder that holds content.
    std::string known = read("content/sounds/events.txt");
    for (const auto& file : std::filesystem::directory_iterator("content/texts")) known += "\n" + read(file.path());
    for (const auto& file : std::filesystem::directory_iterator("content/balance")) {
        const std::string table = read(file.path());
        const std::regex name("\"(KEY_[^\"]*|event:[^\"]*)\"");
        // The iterator points into table and name without copying them, so both must be named
        // objects that outlive the loop.
        for (std::sregex_iterator found(table.begin(), table.end(), name), end; found != end; ++found) {
            // The line break in front and the line break or space behind make the whole name match
            // at the start of a line. Without them KEY_FIRE would be found inside KEY_FIREBALL.
            const std::string line = "\n" + found->str(1);
            EXPECT_TRUE(known.find(line + "\n") != std::string::npos || known.find(line + " ") != std::string::npos)
                << file.path() << " names " << found->str(1);
        }
    }
}

TEST(Constants, a_value_of_the_wrong_form_is_named) {
    std::ifstream shipped("content/balance/BalanceConstant.json");
    const std::string table{std::istreambuf_iterator<char>(shipped), {}};
    const TemporaryFolder folder;
    const auto read = [&](const std::string& row, const std::string& replacement) {
        std::string changed = table;
        // The search goes by plain text, so the table has to keep this order of fields and this
        // spacing.
        const std::string before = "\"" + row + "\", \"Value\": \"";
        const std::size_t place = changed.find(before) + before.size();
        // The old value ends at the first quote that is followed by a brace. Escaped quotes inside
        // a list are therefore replaced along with the rest.
        changed.replace(place, changed.find("\"}", place) - place, replacement);
        // The unnamed stream is closed at the end of this statement, so the file is complete
        // before the loader opens it.
        std::ofstream(folder / "BalanceConstant.json") << changed;
        engine::JsonSettingLoader loader(folder.Path());
        // The loader ends with this call while the service lives on, so the service must have
        // taken its values when it was built.
        return New<ConstantBalanceService>(loader);
    };
    // Fractions are written with a comma. The same number with a point is among the wrong forms
    // below.
    EXPECT_EQ(read("SoftDispersion", "2,5")->Values().SoftDispersion, 2.5f);
    // The form is days, a point, then hours and minutes: one day and 12:30 make 36 hours and 30
    // minutes, or 2190 minutes.
    EXPECT_EQ(read("RewardShowTime", "1.12:30")->Values().RewardShowTime, TimeSpan::FromMinutes(36 * 60 + 30));
    // TimeSpan counts ticks of 100 nanoseconds, so 1.5 seconds are 15,000,000 of them.
    EXPECT_EQ(read("RewardShowTime", "00:00:01.5")->Values().RewardShowTime, TimeSpan{15'000'000});
    // The raw string keeps the backslashes, because the list stands inside a JSON string and its
    // quotes must stay escaped there.
    EXPECT_EQ(read("DefaultCards", R"([\"Kick\", \"Blink\"])")->Values().DefaultCards[1], CardType::Blink);
    // In turn: a point instead of a comma, a fraction where none is accepted, an hour beyond 24,
    // and a list that is never closed. Each error has to contain the name of its row.
    const std::pair<const char*, const char*> wrong[] = {
        {"SoftDispersion", "2.5"}, {"SoftForEnemy", "10,5"}, {"RewardShowTime", "25:00"}, {"DefaultDeck", "[0,"}};
    for (const auto& [row, value] : wrong)
        EXPECT_THAT(ErrorOf([&, row = row, value = value] { read(row, value); }), testing::HasSubstr(row));
}
