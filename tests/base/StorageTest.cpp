/*
 * Checks a store of ints, floats, strings and bools that is written to bytes and read back.
 * MemoryStorage supplies the hooks of the base class: it keeps the packed bytes in a member and
 * packs by reversing them, so a test can look at them, cut them or make packing fail. The fixture
 * gives each test a fresh store and keeps the last logged message.
 */
#include <gtest/gtest.h>

#include "base/log/EngineLog.h"
#include "base/storage/BinaryStorageBase.h"

namespace base {
namespace {

struct MemoryStorage : BinaryStorageBase {
    bool IsAvailable() override { return Persisted.has_value(); }
    bool SaveBytes(const Bytes& data) override {
        Persisted = data;
        return true;
    }
    std::optional<Bytes> LoadBytes() override { return Persisted; }
    Bytes PackData(Bytes data) override {
        if (PackFails) throw std::runtime_error("no key");
        std::ranges::reverse(data);
        return data;
    }
    Bytes UnpackData(Bytes data) override {
        std::ranges::reverse(data);
        return data;
    }
    std::optional<Bytes> Persisted;
    bool PackFails = false;
};

struct BinaryStorage : testing::Test {
    void SetUp() override {
        EngineLog::SetOutput([this](const EngineLog::Line& line) { Logged = line.Message; });
    }
    // The log output is shared by the program and its callback points into this fixture, so it
    // must be taken out before the fixture goes.
    void TearDown() override { EngineLog::SetOutput({}); }
    MemoryStorage Store;
    std::string Logged;
};

TEST_F(BinaryStorage, has_a_fixed_layout) {
    // An empty store is four counts of zero, one for each kind, at 4 bytes each.
    EXPECT_EQ(Store.GetAsByteArray(), Bytes(16));
    Store.SetInt("hp", 100);
    EXPECT_EQ(Store.GetAsByteArray(),
              (Bytes{1, 0, 0, 0, 4, 0, 0, 0, 'h', 0, 'p', 0, 100, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}));
    Store.DeleteAll();
    Store.SetFloat("", 1.5f);
    // Lengths are in bytes of UTF-16, low byte first: the clef is the pair D834 DD1E and takes 4
    // bytes, ж is 0436 and takes 2.
    Store.SetString("𝄞", "ж");
    Store.SetBool("on", true);
    EXPECT_EQ(Store.GetAsByteArray(), (Bytes{0, 0, 0, 0,                                                            //
                                             1, 0, 0, 0, 0, 0, 0, 0, 0,    0,    0xC0, 0x3F,                        //
                                             1, 0, 0, 0, 4, 0, 0, 0, 0x34, 0xD8, 0x1E, 0xDD, 2, 0, 0, 0, 0x36, 4,   //
                                             1, 0, 0, 0, 4, 0, 0, 0, 'o',  0,    'n',  0,    1}));
}

TEST_F(BinaryStorage, refuses_data_cut_anywhere_and_is_empty_then) {
    Store.SetInt("a", -1);
    Store.SetFloat("a", 2.5f);
    Store.SetString("𝄞a", "text");
    Store.SetBool("a", true);
    Bytes whole = Store.GetAsByteArray();
    // Taken before the loop, because the refused loads empty the store.
    const std::string dump = Store.GetAsString();
    for (std::size_t length = 0; length < whole.size(); ++length) {
        // In the first round the store is still full, so it is the refused load itself that must
        // clear "a".
        EXPECT_FALSE(Store.Load(Bytes(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(length))));
        EXPECT_FALSE(Store.HasKey("a"));
    }
    whole.push_back(9);   // what follows is ignored
    EXPECT_TRUE(Store.Load(whole));
    EXPECT_EQ(Store.GetAsString(), dump);
    EXPECT_EQ(dump,
              "- int fields (1):\na = -1\n- float fields (1):\na = 2.5\n- string fields (1):\n𝄞a = text\n- bool fields "
              "(1):\na = True\n");
}

TEST_F(BinaryStorage, refuses_damaged_entries) {
    // Complete data, but both int entries have the same key of length 0.
    const Bytes repeated{2, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0,
                         1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    // A key of 3 bytes cannot be made of two-byte units.
    const Bytes oddKey{1, 0, 0, 0, 3, 0, 0, 0, 'a', 0, 'b', 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    const Bytes hugeKey{1, 0, 0, 0, 0xFE, 0xFF, 0xFF, 0x7F};
    // As a signed number this length is -2. It is even, so a test for odd lengths alone would let
    // it through.
    const Bytes negativeKey{1, 0, 0, 0, 0xFE, 0xFF, 0xFF, 0xFF};
    for (const Bytes& damaged : {repeated, oddKey, hugeKey, negativeKey}) EXPECT_FALSE(Store.Load(damaged));
    Bytes negativeCount(16);
    // A count of -1 reads as no entries, unlike a negative key length, which is refused.
    std::fill_n(negativeCount.begin(), 4, std::uint8_t{0xFF});
    EXPECT_TRUE(Store.Load(negativeCount));
}

TEST_F(BinaryStorage, kinds_have_separate_keys) {
    Store.SetInt("a", 1);
    Store.SetFloat("a", 2.5f);
    Store.SetInt("ab", 3);
    Store.SetInt("b", 4);
    EXPECT_EQ(Store.GetString("a"), "");
    EXPECT_EQ(Store.GetAllInt("a"), (ZKDictionary<std::string, std::int32_t>{{"a", 1}, {"ab", 3}}));
    // One call removes the key from one kind: the int goes first and the float stays until the
    // second call.
    Store.DeleteKey("a");
    EXPECT_EQ(Store.GetInt("a", 7), 7);
    EXPECT_EQ(Store.GetFloat("a"), 2.5f);
    Store.DeleteKey("a");
    EXPECT_FALSE(Store.HasKey("a"));
}

TEST_F(BinaryStorage, persists_and_restores) {
    Store.SetInt("a", 1);
    EXPECT_TRUE(Store.Load());   // nothing was persisted: the empty store is, first
    EXPECT_FALSE(Store.HasKey("a"));
    EXPECT_EQ(Store.Persisted, Bytes(16));
    Store.SetInt("a", 2);
    EXPECT_TRUE(Store.Save());
    Store.SetInt("a", 3);
    Store.PackFails = true;
    EXPECT_FALSE(Store.Save());
    EXPECT_EQ(Logged, "Error while encrypt data! Exception:\nno key");
    // The failed Save left the earlier bytes alone, so 2 comes back and not 3.
    EXPECT_TRUE(Store.Load());
    EXPECT_EQ(Store.GetInt("a"), 2);
    // The bytes are kept reversed, so this cuts off the first byte of the layout.
    Store.Persisted->pop_back();
    EXPECT_FALSE(Store.Load());
    EXPECT_FALSE(Store.HasKey("a"));
}

}   // namespace
}   // namespace base
