/*
 * Checks two readers of XML: the settings loader, which turns a file into a lookup by key, and the
 * reader of RSA keys, which fills a structure from text. Both must tell a missing value from a
 * broken document.
 */
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "base/storage/SafeFile.h"
#include "platform/settings/AppSettingsLoader.h"
#include "platform/settings/RSAParameters.h"

namespace platform {
namespace {

TEST(AppSettings, are_the_values_of_add_elements) {
    const TemporaryFolder folder;
    const auto file = folder / "game.config";
    AppSettingsLoader loader(file);
    EXPECT_THROW(loader.LoadConfig(), std::runtime_error);
    // An add element counts even outside appSettings, as long as that section exists. Of two equal
    // keys the first wins, and one without a value reads as missing. Upper and lower case differ.
    base::WriteFileSafely(file, R"(<configuration><more><add key="it's" value="&lt;outside&gt;"/></more>
        <appSettings><add key="empty" value=""/><add key="none"/><add key="empty" value="later"/></appSettings>
        </configuration>)");
    // Stays true until the new content has been loaded.
    EXPECT_TRUE(loader.IsConfigUpdated());
    const auto get = loader.LoadConfig();
    EXPECT_FALSE(loader.IsConfigUpdated());
    EXPECT_EQ(get("it's"), "<outside>");
    EXPECT_EQ(get("empty"), "");
    EXPECT_EQ(get("none"), std::nullopt);
    EXPECT_EQ(get("Empty"), std::nullopt);

    base::WriteFileSafely(file, R"(<configuration><add key="a" value="1"/></configuration>)");
    EXPECT_EQ(loader.LoadConfig()("a"), std::nullopt) << "there is no section for settings";
    base::WriteFileSafely(file, "<settings/>");
    EXPECT_THROW(loader.LoadConfig(), std::runtime_error);
}

TEST(RSAParameters, are_read_from_xml) {
    // D is set beforehand to show that reading clears what the text does not mention.
    RSAParameters key{.D = base::Bytes{9}};
    RSAExtensions::FromXmlStringExtension(
        key, "<RSAKeyValue><Modulus>AAEC</Modulus><!-- public --><Exponent></Exponent><Other>?</Other></RSAKeyValue>");
    // The base64 text AAEC stands for the bytes 0, 1 and 2. An empty element counts as missing,
    // and an unknown one is skipped with its content unread.
    EXPECT_EQ(key.Modulus, (base::Bytes{0, 1, 2}));
    EXPECT_EQ(key.Exponent, std::nullopt);
    EXPECT_EQ(key.D, std::nullopt);
    // A root in the wrong case, an unclosed root and a value that is not base64.
    for (const char* broken : {"<rsakeyvalue/>", "<RSAKeyValue>", "<RSAKeyValue><P>?</P></RSAKeyValue>"})
        EXPECT_THROW(RSAExtensions::FromXmlStringExtension(key, broken), std::invalid_argument) << broken;
}

}   // namespace
}   // namespace platform
