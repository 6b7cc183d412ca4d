/*
 * Checks the text helpers and the translation manager that they lean on. The helper tests pass
 * plain strings in and compare what comes out. The last test writes language files to a temporary
 * content tree, starts a Host over it and follows one manager from its first request through a
 * change of language to a failed load. Its steps share that manager and its current table, so
 * their order matters.
 */
#include <gtest/gtest.h>

#include "ScriptedServices.h"
#include "TestContent.h"
#include "engine/Host.h"
#include "engine/text/StringExt.h"
#include "engine/text/TextManager.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Bind.h"

using namespace engine;

namespace {

TEST(StringExt, fills_places_and_leaves_what_is_none) {
    const std::vector<std::string> args{"3", "{0}", ""};
    // An inserted text is not searched again: {1} becomes the literal {0} and stays so, while {2}
    // vanishes because its argument is empty.
    EXPECT_EQ(StringExt::SetMessageArgs("{0} of {1}, {2}{0}", args), "3 of {0}, 3");
    // There are three arguments, so place 7 has none and stays as written, as do braces without a
    // number or without an end.
    EXPECT_EQ(StringExt::SetMessageArgs("{7} { {x} {0", args), "{7} { {x} {0");
}

TEST(StringExt, takes_texts_apart) {
    EXPECT_EQ(StringExt::DeletePrefix("KEY_NAME", "KEY_"), "NAME");
    EXPECT_EQ(StringExt::DeleteSuffix("KEY_NAME", "KEY_"), "KEY_NAME");
    EXPECT_EQ(StringExt::GetFirstLine("a\nb"), "a");
    // The flame lies beyond U+FFFF and needs a surrogate pair in UTF-16, so it goes; the Cyrillic
    // letters and the space before it stay.
    EXPECT_EQ(StringExt::RemoveSurrogatePairs("Жар 🔥!"), "Жар !");
}

TEST(StringExt, reads_the_pairs_of_an_address) {
    const ZKDictionary<std::string, std::string> pairs{{"a", "1"}, {"b", "x=y"}, {"", "c"}};
    // A leading question mark is skipped, a pair is cut at its first equals sign, and a part
    // without one becomes a value under the empty key.
    EXPECT_EQ(StringExt::ParseQueryString("?a=1&b=x=y&c"), pairs);
    // A percent sign without two hex digits after it is kept as it is.
    EXPECT_EQ(StringExt::ParseQueryString("name=%D0%96%20100%").At("name"), "Ж 100%");
    EXPECT_TRUE(StringExt::ParseQueryString("").IsEmpty());
    EXPECT_THROW(StringExt::ParseQueryString("a=1&a=2"), std::invalid_argument);
}

/// On a phone that speaks German.
struct GermanTextManager final : TextManager {
    using TextManager::TextManager;
    std::string GetCurrentLanguage() const override { return "german"; }
    BOOST_DESCRIBE_CLASS(GermanTextManager, (TextManager), (), (), ())
};

TEST(Words, are_in_a_language_that_has_a_file) {
    const TestContent content;
    // There are files for English and Russian but none for German, which is what forces the
    // fallback below.
    content.Write("config/languages/english.xml", R"(<t><word id="yes" text="Yes"/></t>)");
    content.Write("config/languages/russian.xml", R"(<t><word id="yes" text="Да"/></t>)");
    content.Write("templates/scripts/GermanTextManager.xml",
                  R"(<Rect> <GermanTextManager loadType="RawFiles"/> </Rect>)");
    Host program(content.Paths(), content.Preferences(), "en");
    program.Components.Add<GermanTextManager>();
    scripted::Device phone;
    phone.Language = "de";
    program.Services->Borrow<scripted::Device, platform::IDevice>(phone);
    // Nobody has asked for the manager yet, so the static helper has no table to look in.
    EXPECT_ANY_THROW(StringExt::Translate("yes"));
    TextManager& words = program.Services->Get<SceneSingletons>().Get<GermanTextManager>();
    // The qualified call goes past the override and shows that the base itself turns the phone's
    // "de" into "german".
    EXPECT_EQ(words.TextManager::GetCurrentLanguage(), "german");
    EXPECT_EQ(words.CurrentLanguage(), "english");
    EXPECT_EQ(words.GetLanguagePathFromResources("a\\b", true), "config/languages/a/b.xml");

    int changes = 0;
    words.EventLanguageChanged.SubscribeForever([&](const std::string&) { ++changes; });
    words.SetCurrentLanguage("russian");
    // Choosing the language that is already current raises no event, so the count stays at 1.
    words.SetCurrentLanguage("russian");
    EXPECT_EQ(changes, 1);
    // The loaded words join the Russian ones instead of replacing them; an unknown key comes back
    // between > and <.
    words.LoadXML(R"(<t><word id="no" text="Нет"/></t>)");
    EXPECT_EQ(StringExt::Translate("yes") + StringExt::Translate("no") + StringExt::Translate("abc"), "ДаНет>abc<");
    EXPECT_FALSE(StringExt::HasTranslate("abc"));

    // The XML breaks off in the middle, so the load must fail before the Russian table is given
    // up.
    content.Write("config/languages/english.xml", "<t><word");
    EXPECT_ANY_THROW(words.SetCurrentLanguage("english"));
    EXPECT_EQ(words.Translate("yes"), "Да") << "a broken table leaves the old one";
}

}   // namespace
