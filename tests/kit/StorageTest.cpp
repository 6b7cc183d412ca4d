/*
 * Checks key-value stores, from their byte layout up to the wrappers around them. Setters fill a
 * store, which is laid out as bytes, packed and saved; loading goes the same way back.
 * MemoryStorage packs by reversal and keeps the result in a field, so tests can compare bytes,
 * damage what was saved and make packing fail. The later tests run the same setters and getters
 * over a real file, a chain of stores and a wrapper that tracks changes.
 */
#include <gtest/gtest.h>

#include <boost/describe/enum.hpp>

#include "TemporaryFolder.h"
#include "base/log/EngineLog.h"
#include "kit/storage/BinaryStorageFile.h"
#include "kit/storage/Storages.h"

namespace base {
namespace {

enum class Door { Open, Locked };
BOOST_DESCRIBE_ENUM(Door, Open, Locked)

struct MemoryStorage : BinaryStorageBase {
    bool IsAvailable() override { return Persisted.has_value(); }
    bool SaveBytes(const Bytes& data) override {
        Persisted = data;
        return true;
    }
    std::optional<Bytes> LoadBytes() override { return Persisted; }
    // Reversal is its own inverse and makes packed bytes differ from the plain layout, so a
    // forgotten pack or unpack shows unless the bytes read the same both ways.
    Bytes PackData(Bytes data) override {
        if (PackFails) throw std::runtime_error("no key");
        std::ranges::reverse(data);
        return data;
    }
    Bytes UnpackData(Bytes data) override {
        std::ranges::reverse(data);
        return data;
    }
    // Kept in packed form, with the layout's last byte first. Without a value nothing was ever
    // saved, which differs from a saved empty store.
    std::optional<Bytes> Persisted;
    bool PackFails = false;
};

struct BinaryStorage : testing::Test {
    void SetUp() override {
        EngineLog::SetOutput([this](const EngineLog::Line& line) { Logged = line.Message; });
    }
    // The output holds a pointer to this fixture, so it has to be replaced before the fixture is
    // gone.
    void TearDown() override { EngineLog::SetOutput({}); }
    MemoryStorage Store;
    std::string Logged;
};

TEST_F(BinaryStorage, has_a_fixed_layout) {
    EXPECT_EQ(Store.GetAsByteArray(), Bytes(16));
    Store.SetInt("hp", 100);
    // Four sections, for int, float, string and bool, each start with a 4-byte little-endian
    // count. An entry is the key's length in bytes, the key in UTF-16 and the value; here that is
    // 4, then h and p, then 100.
    EXPECT_EQ(Store.GetAsByteArray(),
              (Bytes{1, 0, 0, 0, 4, 0, 0, 0, 'h', 0, 'p', 0, 100, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}));
    Store.DeleteAll();
    Store.SetFloat("", 1.5f);
    // The clef lies beyond 16 bits and becomes the pair D834 DD1E, so its length is 4; ж is the
    // single unit 0436 with length 2.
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
    const std::string dump = Store.GetAsString();
    for (std::size_t length = 0; length < whole.size(); ++length) {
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
    // Two int entries share the empty key. Counts and lengths are right, so the repetition is the
    // only reason to refuse this.
    const Bytes repeated{2, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0,
                         1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    const Bytes oddKey{1, 0, 0, 0, 3, 0, 0, 0, 'a', 0, 'b', 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    // This length is 0x7FFFFFFE, the next one -2 if read as signed. Both are even, so a check for
    // odd lengths alone would let them pass.
    const Bytes hugeKey{1, 0, 0, 0, 0xFE, 0xFF, 0xFF, 0x7F};
    const Bytes negativeKey{1, 0, 0, 0, 0xFE, 0xFF, 0xFF, 0xFF};
    for (const Bytes& damaged : {repeated, oddKey, hugeKey, negativeKey}) EXPECT_FALSE(Store.Load(damaged));
    // The first count becomes -1, which is taken as no entries, and the 12 zero bytes behind it
    // complete the layout.
    Bytes negativeCount(16);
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
    EXPECT_TRUE(Store.Load());
    EXPECT_EQ(Store.GetInt("a"), 2);
    // Packed bytes are reversed, so this drops the first byte of the layout. The count then reads
    // 0, 0, 0, 2, over 33 million entries, which the 25 bytes left cannot hold.
    Store.Persisted->pop_back();
    EXPECT_FALSE(Store.Load());
    EXPECT_FALSE(Store.HasKey("a"));
}

TEST_F(BinaryStorage, in_a_file_survives_damage_of_that_file) {
    const TemporaryFolder folder;
    const auto file = folder / "s.bin";
    BinaryStorageFile storage(file);
    EXPECT_FALSE(storage.IsAvailable());
    storage.SetInt("hp", 7);
    EXPECT_TRUE(storage.Save());
    // The cut comes first because resize_file needs an existing file, while remove accepts a
    // missing one. In both rounds the 7 has to come from somewhere other than the damaged file.
    for (const bool isCutShort : {true, false}) {
        if (isCutShort) std::filesystem::resize_file(file, 10);
        else std::filesystem::remove(file);
        BinaryStorageFile again(file);
        EXPECT_TRUE(again.Load());
        EXPECT_EQ(again.GetInt("hp"), 7);
    }
    storage.Clear();
    EXPECT_FALSE(storage.IsAvailable());
}

TEST(MultiStorage, reads_from_the_first_store_that_knows_the_key_and_writes_to_the_first) {
    const auto a = New<MemoryStorage>(), b = New<MemoryStorage>();
    MultiStorage both({a, b});
    a->SetFloat("k", 2);
    b->SetInt("k", 5);
    b->SetInt("b", 6);
    // Store a has k as a float only, so the answer is 0, neither the 5 in b nor the 7 passed here.
    EXPECT_EQ(both.GetInt("k", 7), 0);   // the first one answers, though it holds another kind
    EXPECT_EQ(both.GetInt("b"), 6);
    EXPECT_EQ(both.GetInt("none", 7), 7);
    EXPECT_THROW(both.GetInt("none"), std::out_of_range);
    both.SetInt("b", 1);
    EXPECT_EQ(b->GetInt("b"), 6);
    EXPECT_EQ(both.GetAllInt("b").Find("b") ? *both.GetAllInt("b").Find("b") : 0, 1);
}

TEST(ModifiedStorage, is_modified_until_it_was_really_saved) {
    const auto inner = New<MemoryStorage>();
    ModifiedStorageDecorator storage(inner);
    // The number lies below the 32-bit minimum of -2147483648. It is kept as text, which is why
    // GetLong fails once abc stands under the same key.
    IStorageExtensions::SetLong(storage, "t", -5'000'000'000);
    inner->PackFails = true;
    EXPECT_FALSE(storage.Save());
    EXPECT_TRUE(storage.IsModified());
    inner->PackFails = false;
    EXPECT_TRUE(storage.Save());
    EXPECT_FALSE(storage.IsModified());
    EXPECT_EQ(IStorageExtensions::GetLong(storage, "t", 0), -5'000'000'000);
    storage.SetString("t", "abc");
    EXPECT_THROW(IStorageExtensions::GetLong(storage, "t", 0), std::invalid_argument);
    EXPECT_THROW(IStorageExtensions::GetGuid(storage, "t", {}), std::invalid_argument);

    const Guid id = *Guid::Parse("0F8FAD5B-d9cb-469f-a165-70867728950e");
    IStorageExtensions::SetGuid(storage, "id", id);
    EXPECT_EQ(storage.GetString("id"), "0f8fad5b-d9cb-469f-a165-70867728950e");
    EXPECT_EQ(IStorageExtensions::GetGuid(storage, "id", {}), id);
    const MultiStorage many({inner});   // which refuses what is missing, unless it is told what to give then
    EXPECT_EQ(IStorageExtensions::GetLong(many, "absent", 7), 7);
    EXPECT_EQ(IStorageExtensions::GetGuid(many, "absent", id), id);
    EXPECT_EQ(IStorageExtensions::GetEnum(many, "absent", Door::Locked), Door::Locked);
    EXPECT_THROW(IStorageExtensions::GetEnum<Door>(many, "absent"), std::out_of_range);
    EXPECT_THROW(IStorageExtensions::GetUShort(many, "absent"), std::out_of_range);
    storage.SetInt("number", 1);   // and no text, where a name would stand
    EXPECT_EQ(IStorageExtensions::GetEnum(storage, "number", Door::Locked), Door::Locked);
}

}   // namespace
}   // namespace base
