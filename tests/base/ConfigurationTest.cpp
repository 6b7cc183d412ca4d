/*
 * Checks how settings are read, cached and renewed. ConfigCached asks a getter once for a key and
 * keeps the parsed value; ConfigReloader looks at its loader after a delay and replaces the config
 * when the source has changed and its values pass; CommandLinePrefs takes pairs from program
 * arguments. Source is the changeable store behind the first two: its own getter reads it live,
 * while Loader works on a copy taken at loading. The reloader test runs the delayed looks by hand,
 * so no real time passes.
 */
#include <gtest/gtest.h>

#include <boost/describe/enum.hpp>

#include "ErrorOf.h"
#include "base/configuration/ConfigReloader.h"
#include "base/log/EngineLog.h"
#include "base/storage/CommandLinePrefs.h"
#include "base/threads/Settings.h"

namespace base {
namespace {

// The values are separate bits, so both together make 3, which has no enumerator of its own.
enum class Door : std::int32_t { Open = 1, Locked = 2 };
BOOST_DESCRIBE_ENUM(Door, Open, Locked)
constexpr auto kOpenAndLocked = static_cast<Door>(3);

/// A source that counts what is asked of it.
struct Source {
    std::map<std::string, std::string> Values;
    int Asked = 0;
    // The function keeps a pointer to this Source, which must stay in place as long as a config
    // uses it.
    ConfigCached::ValueGetter Getter() {
        return [this](const std::string& key) -> std::optional<std::string> {
            ++Asked;
            const auto found = Values.find(key);
            return found == Values.end() ? std::nullopt : std::optional(found->second);
        };
    }
};

TEST(ConfigCached, reads_each_key_once_and_as_one_type) {
    Source source{{{"text", "x"}, {"whole", " -7 "}, {"real", "1.5"}, {"door", "locked,OPEN"}, {"list", "1,, 2"}}};
    ConfigCached config(source.Getter());
    // The default is cached like a read value: the second call gives no default and still gets 5,
    // and the source has been asked once.
    EXPECT_EQ(config.GetInt("absent", 5), 5);
    EXPECT_EQ(config.GetInt("absent"), 5);
    EXPECT_EQ(source.Asked, 1);
    EXPECT_TRUE(config.HasKey("absent"));
    EXPECT_EQ(ErrorOf([&] { config.GetInt("missing"); }), "Config no value for key missing");
    // A default helps only when the key is absent; a value that cannot be parsed is an error all
    // the same.
    EXPECT_EQ(ErrorOf([&] { config.GetInt("text", 5); }), "Config. Fail to parse key 'text'-int: \"x\" is none");
    EXPECT_EQ(config.GetInt("whole"), -7);
    // The key was first read as an int and keeps that type, although -7 would also do as a float.
    EXPECT_THROW(config.GetFloat("whole"), std::invalid_argument);
    EXPECT_EQ(config.GetFloat("real"), 1.5f);
    // Names are matched without regard to case and their bits are joined: 2 | 1 = 3.
    EXPECT_EQ(config.GetEnum<Door>("door"), kOpenAndLocked);
    const auto list = config.GetStringAsList<std::int32_t>("list", ',');
    EXPECT_EQ(*list, (ZKList<std::int32_t>{1, 2}));
    // The second call returns the same list object, not a new one with equal items.
    EXPECT_EQ(config.GetStringAsList<std::int32_t>("list", ','), list);

    source.Values["whole"] = "8";
    // Without this the cached -7 would be returned and the source not asked again.
    config.Remove("whole");
    EXPECT_EQ(config.GetInt("whole"), 8);

    // Three prefixes mark a hexadecimal number. Nothing at all, a prefix without digits, a sign
    // after the prefix and a number one above the greatest int give no value.
    for (const auto& [text, value] : std::map<std::string, std::optional<int>>{
             {"#1F", 31}, {"0x1f", 31}, {"&H1F", 31}, {"+3", 3}, {"", {}}, {"0x", {}}, {"#-1", {}}, {"2147483648", {}}})
        EXPECT_EQ(ParseSetting<std::int32_t>(text), value) << text;
    EXPECT_EQ(ParseSetting<std::uint32_t>("-1"), std::nullopt);
    EXPECT_EQ(ParseSetting<std::uint16_t>("70000"), std::nullopt);
}

TEST(ConfigCached, is_read_by_many_threads_while_another_takes_over_its_keys) {
    const auto getter = [](const std::string& key) { return std::optional(key); };
    const auto config = std::make_shared<ConfigCached>(getter);
    {
        // The threads are joined where this block ends, so the last check runs after all reading.
        std::vector<std::jthread> readers;
        for (int first = 0; first < 3; ++first) {
            readers.emplace_back([config, first] {
                for (int i = first; i < 300; ++i) EXPECT_EQ(config->GetInt(std::to_string(i)), i);
            });
        }
        // Each short-lived config goes through the shared one's keys while the readers are still
        // adding to them.
        for (int i = 0; i < 30; ++i) ConfigCached(getter).CacheValuesLike(*config);
    }
    EXPECT_EQ(config->GetInt("299"), 299);
}

struct Loader final : IConfigLoader {
    explicit Loader(Source& source) : From(source) {}
    // Remembers the values as they are now and gives the getter a copy of its own. Later edits of
    // the source are therefore seen only by IsConfigUpdated, until the next load.
    ConfigCached::ValueGetter LoadConfig() override {
        Loaded = From.Values;
        return [values = Loaded](const std::string& key) -> std::optional<std::string> {
            const auto found = values.find(key);
            return found == values.end() ? std::nullopt : std::optional(found->second);
        };
    }
    bool IsConfigUpdated() override { return Loaded != From.Values; }

    Source& From;
    std::map<std::string, std::string> Loaded;
};

TEST(ConfigReloader, takes_over_what_is_whole_and_never_stops_looking) {
    std::vector<std::pair<int, std::function<void()>>> delayed;
    Settings::SetMultithreadMode(true, [&](int delay, auto action) { delayed.emplace_back(delay, std::move(action)); });
    int errors = 0, reloads = 0;
    EngineLog::SetOutput([&](const auto&) { ++errors; });
    // Runs the one pending look. The action is taken out and the list cleared first, because the
    // action puts the next look into the same list.
    const auto look = [&] {
        ASSERT_EQ(delayed.size(), 1u);
        const auto action = std::move(delayed[0].second);
        delayed.clear();
        action();
    };

    Source source{{{"speed", "1"}}};
    ConfigReloader reloader;
    const auto speed = [&] { return reloader.Config()->GetInt("speed"); };
    // The check given to Init asks for a key that is absent, so Init fails; the same reloader can
    // be started again afterwards.
    EXPECT_THROW(reloader.Init(std::make_unique<Loader>(source), [&] { reloader.Config()->GetInt("absent"); }),
                 std::runtime_error);
    reloader.Init(std::make_unique<Loader>(source), [&] { speed(); });
    reloader.EventConfigReloaded().SubscribeForever([&] {
        if (++reloads == 1) throw std::runtime_error("a listener fails");
    });
    EXPECT_EQ(delayed[0].first, 10000);
    reloader.Config()->Set("byHand", std::string("stays"));

    source.Values["speed"] = "fast";
    look();
    // "fast" is no whole number, so the new values are refused: speed stays 1, no listener is
    // called and one error is logged.
    EXPECT_EQ(std::tuple(speed(), reloads, errors), std::tuple(1, 0, 1));
    look();
    EXPECT_EQ(errors, 1) << "it is not read again before it changes";
    source.Values = {{"speed", "2"}, {"ConfigReloadTime", "-5"}};
    look();
    // The new speed holds although the listener throws. The negative interval is refused as well,
    // which makes errors 1 + 2 = 3 and leaves the delay at 10000.
    EXPECT_EQ(std::tuple(speed(), reloads, errors), std::tuple(2, 1, 3)) << "the listener, and the interval";
    EXPECT_EQ(delayed[0].first, 10000);
    source.Values["ConfigReloadTime"] = "500";
    look();
    EXPECT_EQ(std::tuple(reloads, errors, delayed[0].first), std::tuple(2, 3, 500));
    // A value set by hand survives the reloads.
    EXPECT_EQ(reloader.Config()->GetString("byHand"), "stays");

    reloader.EventConfigReloaded().SubscribeForever([&] { reloader.DeInit(); });
    source.Values["speed"] = "3";
    look();
    EXPECT_TRUE(delayed.empty()) << "a listener has ended it";
    reloader.Init(std::make_unique<Loader>(source));
    reloader.DeInit();
    // The look planned by Init is still in the list after DeInit; when run, it plans no further
    // one.
    look();
    EXPECT_TRUE(delayed.empty());
    // Output and thread mode are static and outlive the test, while their functions refer to its
    // locals.
    EngineLog::SetOutput({});
    Settings::SetMultithreadMode();
}

TEST(CommandLinePrefs, are_pairs_of_names_and_values) {
    // A name followed by another name, like -fast, or by nothing, like -last, has no value and is
    // not kept. Names are compared without regard to case.
    CommandLinePrefs prefs({"game", "-level", "3", "-fast", "-Scale", "1.5", "-sound", "false", "-name", "x", "-last"});
    EXPECT_TRUE(prefs.Load());
    EXPECT_EQ(prefs.GetInt("LEVEL"), 3);
    EXPECT_EQ(prefs.GetFloat("scale"), 1.5f);
    EXPECT_FALSE(prefs.GetBool("sound", true));
    EXPECT_FALSE(prefs.HasKey("fast") || prefs.HasKey("last"));
    EXPECT_EQ(prefs.GetInt("absent", 9), 9);
    EXPECT_THROW(prefs.GetInt("absent"), std::out_of_range);
    EXPECT_EQ(ErrorOf([&] { prefs.GetInt("name", 9); }), "The option -name cannot be \"x\"; use a whole number");
    prefs.SetFloat("scale", 2.5f);
    EXPECT_EQ(prefs.GetString("scale"), "2.5");
    CommandLinePrefs doubled({"-level", "3", "-LEVEL", "4"});
    EXPECT_THROW(doubled.Load(), std::invalid_argument);
    // The repeated name makes Load throw, but the first value has been stored by then and stays.
    EXPECT_EQ(doubled.GetInt("level"), 3);
}

}   // namespace
}   // namespace base
