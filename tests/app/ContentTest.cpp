/*
 * Damages the game's content in small ways and checks that the faults found name the damage. A
 * test takes a TestContent, writes a changed file under the same relative path, runs
 * app::FindContentFaults (once app::FindTableFaults) on its paths and compares the messages.
 * Several edits search for literal text in the shipped files, so those files and these tests have
 * to change together.
 */
#include <cstring>
#include <fstream>
#include <regex>
#include <sstream>

#include "TestContent.h"
#include "app/Modules.h"
#include "platform/assets/TextLines.h"

/// What is shipped is checked by the tool `content`, which the tests run as well.
TEST(ContentCheck, names_a_cell_of_a_table_that_no_service_could_read) {
    const TestContent content;
    const std::pair<const char*, const char*> tables[] = {
        {"CardDef", "Type"}, {"EnemyDef", "Type"}, {"LevelTemplate", "Id"}};
    for (const auto& [table, member] : tables) {
        const std::string file = "balance/" + std::string(table) + ".json", name = "\"" + std::string(member) + "\": ";
        std::stringstream text;
        text << std::ifstream(content.Paths().Content / file).rdbuf();
        std::string wrong = text.str();
        // Puts an empty object in the place of the first value and moves the old value to a new
        // key, so the JSON still parses: "Type": "Kick" would become "Type": {}, "Right": "Kick".
        // The search wants exactly one space after the colon; if it finds nothing, replace throws
        // std::out_of_range.
        wrong.replace(wrong.find(name), name.size(), name + "{}, \"Right\": ");
        content.Write(file, wrong);
    }
    // The three tables are broken together and checked in one run, so a fault in one must not keep
    // the others from being named.
    const auto faults = app::FindContentFaults(content.Paths());
    for (const auto& [table, member] : tables) {
        const std::string place = std::string(table) + ".json:";
        EXPECT_TRUE(std::ranges::any_of(faults, [&](const auto& fault) { return fault.find(place) != fault.npos; }))
            << table;
    }
}

TEST(ContentCheck, names_a_card_without_a_look) {
    const TestContent content;
    const std::string file = "config/CardViewConfig.json";
    std::stringstream text;
    text << std::ifstream(content.Paths().Content / file).rdbuf();
    content.Write(file, std::regex_replace(text.str(), std::regex(R"("Type": "Kick")"), R"("Type": "Mine")"));
    // Contains allows further faults beside this one, since the edit also adds an entry for Mine.
    EXPECT_THAT(app::FindContentFaults(content.Paths()),
                testing::Contains("CardViewConfig.json: Types has no entry for Kick"));
}

TEST(ContentCheck, names_what_a_record_gets_wrong) {
    // File is relative to the content folder. The first occurrence of Right is replaced by Wrong,
    // where an empty Wrong deletes it, and Fault is a part of the message that must come of it.
    struct Case {
        const char *File, *Right, *Wrong, *Fault;
    };
    std::vector<Case> left = {
        {"balance/CardDef.json", "\"Cost\"", "\"Csot\"", "do you mean \"Cost\""},
        {"balance/CardDef.json", "KEY_CARD_KICK_NAME", "KEY_CARD_KIKC_NAME", "\"KEY_CARD_KIKC_NAME\" does not exist"},
        {"balance/LevelTemplate.json", "\"SkeletonArcher\"", "\"SkeletonArxher\"", "unknown enemy type"},
        {"balance/EnemyDef.json", "\"GhoulMiner\"", "\"GhoulWarden\"", "GhoulWarden has two rows"},
        {"balance/CurrencyPackDef.json", "\"Coins2\"", "\"Coins1\"", "Coins1 has two rows"},
        {"config/EnemyViews.json", "\"Figure\": \"SkeletonArcher\"", "\"Figure\": \"SkeletonArxher\"",
         "\"SkeletonArxher\" does not"},
        {"config/EndlessLevels.json", "\"DemonFatty\"", "\"DemonFattyBoss\"", "a taken tile or outside"},
        {"config/EndlessLevels.json", "\"Crypt\"", "\"Crpyt\"", "no dungeon visual \"Crpyt\""},
        {"config/BattleSoundConfig.json", "combat_music", "combat_musci", "combat_musci\" does not exist"},
        {"effects/battle.fx", "stretch", "strecth", "strecth"},
        {"config/CardViewConfig.json", "\"Preview\": \"card:Charge\", ", "", ": the card Charge has no \"Preview\""},
        {"config/CardViewConfig.json", "card-common", "card-comon", "\"card-comon\" does not exist"},
        {"config/StatusLooks.json", "\"RageStatus\"", "\"RagStatus\"", "there is no status RagStatus"},
        {"texts/Shop.txt", "<color=saffron>", "<color=safron>", "players would read \"<color=safron>\""},
        {"config/languages/english.xml", "<words>", "<words", "config/languages/english.xml: line 3"},
        {"templates/screens/EnergyScreen.xml", "timerText=\"Popup/Page/Sheet/Content/Next\"", "",
         "does not say where its \"timerText\" is"},
    };
    // A round has to name at least one case or the assertion ends the test, so the sixteen cases
    // take sixteen rounds at most.
    while (!left.empty()) {   // like an author, who mends what is named: the worst ones hide the others
        const TestContent content;
        for (const auto& [file, right, wrong, fault] : left) {
            // The file is read again for each case, so two cases for one file, such as the two for
            // CardDef.json, add up instead of the later one undoing the earlier.
            std::string text = platform::ReadWholeFile(content.Paths().Content / file, file);
            text.replace(text.find(right), std::strlen(right), wrong);
            content.Write(file, text);
        }
        const auto faults = app::FindContentFaults(content.Paths());
        // Named cases leave the list and are not written into the next round's content. If none
        // was named, nothing was erased, so left.front() in the message below exists.
        const auto named = std::erase_if(left, [&](const Case& one) {
            return std::ranges::any_of(faults, [&](const auto& fault) { return fault.find(one.Fault) != fault.npos; });
        });
        ASSERT_GT(named, 0) << left.front().Wrong << " is not named, only:\n" << testing::PrintToString(faults);
    }
}

TEST(ContentCheck, refuses_changed_settings_while_a_game_runs_that_could_not_begin_with_them) {
    const TestContent content;
    content.Write("config/ProjectContext.json", R"({"Entities": [{"Name": "Mine", "References": ["Nowhere"]}]})");
    // ElementsAre wants this one fault and no other.
    EXPECT_THAT(app::FindTableFaults(content.Paths()),
                testing::ElementsAre("ProjectContext.json: Mine: there is no configuration Nowhere"));
}

TEST(ContentCheck, counts_how_often_a_look_is_used_for_each_room) {
    const TestContent content;
    const std::string file = "config/ObstacleViews.json", wall = "{\"Type\": \"Wall\", ";
    std::string text = platform::ReadWholeFile(content.Paths().Content / file, file);
    text.replace(text.find(wall), wall.size(), wall + "\"UsingLimit\": 30, ");   // no room has so many, all have more
    content.Write(file, text);
    // A count carried on from room to room would pass 30 and bring a fault, so an empty list shows
    // that it starts anew with each room.
    EXPECT_THAT(app::FindContentFaults(content.Paths()), testing::IsEmpty());
}

TEST(ContentCheck, names_a_sound_or_text_that_the_program_asks_for_by_itself) {
    const TestContent content;
    content.Write("../src/screens/Bell.cpp",
                  "\n_audio.Play(\"event:/UI/button\"), _audio.Play(\"event:/UI/buton\");"
                  "\nText(\"KEY_NO_VIDEO\"), Text(\"KEY_NO_VIDOE\"), Text(\"KEY_OFFER_\" + id);   // not \"KEY_GONE\"");
    EXPECT_THAT(app::FindContentFaults(content.Paths()),
                testing::ElementsAre("src/screens/Bell.cpp:2: \"event:/UI/buton\" does not exist",
                                     "src/screens/Bell.cpp:3: \"KEY_NO_VIDOE\" does not exist"));
}
