#include <gtest/gtest.h>

#include <fstream>

#include "TemporaryFolder.h"
#include "engine/text/StringExt.h"
#include "engine/text/TextManager.h"

using namespace engine;

namespace {

TEST(StringExt, fills_places_and_leaves_what_is_none) {
    const std::vector<std::string> args{"3", "{0}", ""};
    EXPECT_EQ(StringExt::SetMessageArgs("{0} of {1}, {2}{0}", args), "3 of {0}, 3");
    EXPECT_EQ(StringExt::SetMessageArgs("{7} { {x} {0", args), "{7} { {x} {0");
}

TEST(StringExt, takes_texts_apart) {
    EXPECT_EQ(StringExt::DeletePrefix("KEY_NAME", "KEY_"), "NAME");
    EXPECT_EQ(StringExt::DeleteSuffix("KEY_NAME", "KEY_"), "KEY_NAME");
    EXPECT_EQ(StringExt::GetFirstLine("a\nb"), "a");
    EXPECT_EQ(StringExt::RemoveSurrogatePairs("Жар 🔥!"), "Жар !");
}

TEST(StringExt, reads_the_pairs_of_an_address) {
    const ZKDictionary<std::string, std::string> pairs{{"a", "1"}, {"b", "x=y"}, {"", "c"}};
    EXPECT_EQ(StringExt::ParseQueryString("?a=1&b=x=y&c"), pairs);
    EXPECT_EQ(StringExt::ParseQueryString("name=%D0%96%20100%").At("name"), "Ж 100%");
    EXPECT_TRUE(StringExt::ParseQueryString("").IsEmpty());
    EXPECT_THROW(StringExt::ParseQueryString("a=1&a=2"), std::invalid_argument);
}

TEST(TextManager, speaks_a_language_that_has_a_file) {
    const TemporaryFolder folder;
    std::ofstream(folder / "english.xml") << R"(<t><word id="yes" text="Yes"/></t>)";
    std::ofstream(folder / "russian.xml") << R"(<t><word id="yes" text="Да"/></t>)";
    TextManager words(folder.Path(), "german");
    EXPECT_EQ(words.CurrentLanguage(), "english");

    int changes = 0;
    words.EventLanguageChanged.SubscribeForever([&](const std::string&) { ++changes; });
    words.SetCurrentLanguage("russian");
    words.SetCurrentLanguage("russian");
    EXPECT_EQ(changes, 1);
    words.LoadXML(R"(<t><word id="no" text="Нет"/></t>)");
    EXPECT_EQ(words.Translate("yes") + words.Translate("no") + words.Translate("abc"), "ДаНет>abc<");

    std::ofstream(folder / "english.xml") << "<t><word";
    EXPECT_ANY_THROW(words.SetCurrentLanguage("english"));
    EXPECT_EQ(words.Translate("yes"), "Да") << "a broken table leaves the old one";
}

}   // namespace
