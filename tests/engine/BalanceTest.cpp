/*
 * Writes small JSON tables into a temporary folder and loads them through the two kinds of
 * settings service, one keyed by id and one by id and level. Loading happens while the service is
 * constructed, so a bad table fails there and the message can be checked. PriceDef supplies the
 * key, the level and the described fields that join a table to both services.
 */
#include <fstream>

#include "ErrorOf.h"
#include "TemporaryFolder.h"
#include "base/Json.h"
#include "engine/balance/SettingsService.h"

using namespace engine;

namespace {

struct PriceDef {
    std::string Id;
    int Step = 1;
    int Price = 0;
    const std::string& Key() const { return Id; }
    int Level() const { return Step; }
    // The JSON fields are matched by these described names, so a new field must be listed here to
    // be read.
    BOOST_DESCRIBE_CLASS(PriceDef, (), (Id, Step, Price), (), ())
};
struct Prices : DictionarySettingsService<PriceDef, std::string> {
    explicit Prices(IJsonSettingLoader& loader) : DictionarySettingsService(loader) {}
};
struct LevelPrices : DictionaryLevelBasedSettingsService<PriceDef, std::string> {
    explicit LevelPrices(IJsonSettingLoader& loader) : DictionaryLevelBasedSettingsService(loader) {}
};

class Balance : public testing::Test {
protected:
    template <class Service>
    Ref<Service> Load(const std::string& table) {
        // The stream is a temporary and closes at the end of the statement, so the table is
        // complete on disk before it is read. Its name has to be that of the record type.
        std::ofstream(Folder / "PriceDef.json") << table;
        // The loader dies when Load returns, so the service must have read its table by then.
        JsonSettingLoader loader(Folder.Path());
        return New<Service>(loader);
    }
    template <class Service>
    std::string ErrorOf(const std::string& table) {
        // The global function needs its colons, because this member hides it.
        return ::ErrorOf([&] { Load<Service>(table); });
    }
    TemporaryFolder Folder;
};

}   // namespace

TEST_F(Balance, records_are_found_by_key_and_by_level) {
    const std::string table = R"([{"Id": "a", "Price": 3}, {"Id": "b", "Step": 2, "Price": 4}])";
    const auto prices = Load<Prices>(table);
    EXPECT_EQ(prices->Get("b").Price, 4);
    EXPECT_EQ(prices->GetOrDefault("c"), nullptr);
    const auto levels = Load<LevelPrices>(table);
    EXPECT_EQ(levels->MaxLevel(), 2);
    EXPECT_EQ(levels->Get("b", 2).Price, 4);
    // The id exists, but only with level 2; a level that is missing is an error, not replaced by a
    // neighbour.
    EXPECT_EQ(::ErrorOf([&] { levels->Get("b", 1); }), "Not found b with 1. Set to first.");
}

TEST_F(Balance, a_table_that_cannot_be_used_names_itself_when_it_loads) {
    JsonSettingLoader nowhere(Folder / "missing");
    EXPECT_THAT(::ErrorOf([&] { Prices prices(nowhere); }), testing::HasSubstr("missing/PriceDef.json"));
    EXPECT_THAT(ErrorOf<Prices>(R"([{"Id": "a"}, {"Id": "a"}])"),
                testing::HasSubstr("PriceDef has two records with the key a"));
    // Neither record gives a Step, so both have the default level 1 and collide.
    EXPECT_THAT(ErrorOf<LevelPrices>(R"([{"Id": "a"}, {"Id": "a"}])"), testing::HasSubstr("key a and the level 1"));
    EXPECT_THAT(ErrorOf<Prices>("[{\"Id\": \"a\"},\n{\"Id\": \"b\", \"Price\": \"x\"}]"),
                testing::HasSubstr("PriceDef.json:2: Id b: Price: must be a whole number, not \"x\""));
}
