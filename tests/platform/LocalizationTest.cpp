/*
 * Runs the localization on a small list of languages and a file of terms written into a temporary
 * folder, and at the end on the game's real texts. Loading parses and checks the files, so a fault
 * in them shows as an exception from Load. The chosen language goes through the fixture's
 * preferences, which is how a second Load in the same test sees what the first one stored.
 */
#include "platform/localization/Localization.h"

#include <fstream>

#include "ErrorOf.h"
#include "TemporaryFolder.h"
#include "base/log/EngineLog.h"
#include "platform/assets/TextLines.h"
#include "platform/preferences/Preferences.h"

using namespace platform;

namespace {

class LocalizationTest : public testing::Test {
protected:
    LocalizationTest() {
        std::filesystem::create_directories(_folder / "texts");
        Write("Languages", "English en\nRussian ru\n");
        // A term stands at the start of its line and its texts are indented below it, each after a
        // language code. The backslash and n reach the file as two characters and become a line
        // break on reading.
        Write("Game",
              "# Greeting\nHELLO\n  en Hello, {[Name]}!\\nDay {[Day]}\n  ru {[Day]}-й день.   Привет, {[Name]}!\n");
    }
    // This runs before the members are destroyed, so released localizations go while the
    // preferences they were given still exist.
    ~LocalizationTest() override { Object::DeleteReleased(); }

    void Write(const char* name, const char* text) {
        std::ofstream(_folder / "texts" / (name + std::string(".txt"))) << text;
    }
    Ref<Localization> Load(std::string_view system = "en") {
        return New<Localization>(ContentPaths{_folder.Path(), {}}, _preferences, system);
    }

    TemporaryFolder _folder;

private:
    Preferences _preferences{_folder / "preferences.db"};
};

TEST_F(LocalizationTest, a_switch_of_the_language_is_told_and_remembered) {
    const auto texts = Load();
    int changes = 0;
    const Subscription subscription = texts->Changed.Subscribe([&] { ++changes; });
    // The value of Name looks like a place itself but stays as it is: inserted values are not
    // filled again.
    EXPECT_EQ(FillNamed(texts->Text("HELLO"), {{"Name", "{[Day]}"}, {"Day", "3"}}), "Hello, {[Day]}!\nDay 3");
    texts->SetLanguage("Russian");
    texts->SetLanguage("Russian");
    EXPECT_EQ(changes, 1);
    // Name has no value here, so its place stays visible. The Russian text also puts the day
    // first, which named places allow.
    EXPECT_EQ(FillNamed(texts->Text("HELLO"), {{"Day", "3"}}), "3-й день.   Привет, {[Name]}!");
    EXPECT_THROW(texts->SetLanguage("Elvish"), std::invalid_argument);

    // The remembered choice wins over the system's language.
    EXPECT_EQ(Load("en")->Current().Id, "Russian");
}

TEST_F(LocalizationTest, a_disk_that_refuses_hinders_nobody_from_reading) {
    const auto texts = Load();
    // This takes away the texts and the preferences file together. The switch below must still
    // work from what was loaded, and must not throw because it cannot be remembered.
    std::filesystem::remove_all(_folder.Path());
    texts->SetLanguage("Russian");
    EXPECT_EQ(texts->Current().Id, "Russian");
}

TEST_F(LocalizationTest, the_first_start_speaks_the_systems_language_if_it_can) {
    EXPECT_EQ(Load("ru")->Current().Id, "Russian");
    EXPECT_EQ(Load("de")->Current().Id, "English");
}

TEST_F(LocalizationTest, a_missing_term_shows_itself_and_warns_once) {
    std::vector<std::string> log;
    EngineLog::SetOutput([&](const EngineLog::Line& line) { log.push_back(line.Message); });
    const auto texts = Load();
    EXPECT_EQ(texts->Text("GOODBYE"), "GOODBYE");
    EXPECT_EQ(texts->Text("GOODBYE"), "GOODBYE");
    // The output holds a reference to the local log, so it is taken back before the log goes.
    EngineLog::SetOutput({});
    EXPECT_EQ(log, std::vector<std::string>{"There is no text for the term \"GOODBYE\""});
}

TEST_F(LocalizationTest, faults_in_the_texts_are_found_by_file_and_line) {
    const struct {
        const char *Text, *Fault;
    } cases[] = {
        {"\nA\n  en a\n", "texts/More.txt:2: A has no text in Russian"},
        {"A\n  en a {0}\n  ru a {1}\n", "texts/More.txt:1: A names other values in Russian"},
        {"HELLO\n  en a\n  ru a\n", "texts/More.txt:1: the term HELLO exists already"},
        {"A\n  de a\n", "texts/More.txt:2: \"de\" stands where the code of a language should"},
        {"  en a\n", "texts/More.txt:1: a text stands above the first term"},
        {"A\n  en a\n  en b\n", "texts/More.txt:3: A has two texts in English"},
    };
    for (const auto& c : cases) {
        // Each case overwrites the same file, while Game.txt stays beside it. That is why HELLO
        // counts as a duplicate in the third case.
        Write("More", c.Text);
        EXPECT_THAT(ErrorOf([&] { Load(); }), testing::HasSubstr(c.Fault));
    }
}

TEST(Texts, numbered_places_take_their_values) {
    // The inserted "{0}" is not filled again, {2} has no value and stays, and so does the lone
    // brace.
    EXPECT_EQ(FillNumbered("{1} of {0}, {2} {", {"a", "{0}"}), "{0} of a, {2} {");
}

TEST(Texts, the_games_texts_are_whole_in_every_language) {
    const TemporaryFolder folder;
    Preferences preferences(folder / "preferences.db");
    // Constructing it is most of the check, since a missing or mismatched text would throw here.
    const Localization texts(ContentPaths::Find(), preferences, "en");
    EXPECT_TRUE(texts.Has("KEY_VALUE_FORMAT"));
}

}   // namespace
