#include <fstream>
#include <regex>
#include <sstream>

#include "TestContent.h"
#include "app/Modules.h"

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
        wrong.replace(wrong.find(name), name.size(), name + "{}, \"Right\": ");
        content.Write(file, wrong);
    }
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
    EXPECT_THAT(app::FindContentFaults(content.Paths()),
                testing::Contains("CardViewConfig.json: Types has no entry for Kick"));
}
