/*
 * Checks how objects become bytes, JSON, files and database columns, and how they come back.
 * Classes describe their members and name in a list those that are stored; the serializers walk
 * that list, so a member outside it keeps its value. Most tests write an object, read it into one
 * that already holds other values, and compare. Others feed cut, changed or foreign data and
 * expect an error, a warning or an empty result. The log output is shared by the program, so a
 * test that redirects it resets it at its end.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "ErrorOf.h"
#include "TemporaryFolder.h"
#include "TimeZone.h"
#include "base/log/EngineLog.h"
#include "kit/maths/Vectors.h"
#include "kit/serialization/BinaryReaderExt.h"
#include "kit/serialization/DatabaseProvider.h"
#include "kit/serialization/DateTimePeriod.h"
#include "kit/serialization/EditorMarks.h"
#include "kit/serialization/FileSerializator.h"

namespace base {
namespace {

// Deduces T from the static type of the argument, so an object passed as its base is written
// through the serializer of the base.
template <class T>
Bytes Stored(const T& object) {
    std::stringstream stream;
    BinarySerializator<T>().Serialize(object, stream);
    return ToBytesFromUTF8(stream.str());
}
template <class T>
void Fill(T& object, const Bytes& data) {
    std::stringstream stream(ToUTF8String(data));
    BinarySerializator<T>().Deserialize(object, stream);
}

// Stores a private field and a property that goes through a getter and a setter. StoredKinds names
// the derived class that may stand behind a Shape; it is only declared there because its
// definition follows.
class Shape : public virtual Object {
public:
    // Counts the calls of the setter. It is described but not listed as stored, so reading does
    // not overwrite it.
    std::int32_t SidesSet = 0;

private:
    std::int32_t Sides() const { return _sides; }
    void SetSides(std::int32_t sides) { _sides = sides, ++SidesSet; }
    std::int32_t _sides = 3;
    bool _isOpen = false;
    BOOST_DESCRIBE_CLASS(Shape, (), (SidesSet), (), (_sides, _isOpen))

public:
    using StoredKinds = boost::mp11::mp_list<class Tile>;
    using StoredMembers = StoredMember<&Shape::_isOpen, Property<"Sides", &Shape::Sides, &Shape::SetSides>{}>;
};
class Tile : public Shape {
public:
    // Drawn is described like Size but left out of the stored list, so neither bytes nor JSON
    // contain it.
    float Size = 2, Drawn = 0;
    BOOST_DESCRIBE_CLASS(Tile, (Shape), (Size, Drawn), (), ())
    using StoredMembers = StoredMember<&Tile::Size>;
};

TEST(StoredMembers, are_those_of_the_class_and_then_those_of_its_base) {
    Tile tile;
    std::string stored;
    ForEachStored<Tile>([&](const auto& member) {
        // The 5 is converted to the type of each member: it becomes true for _isOpen, which is
        // then printed as 1.
        member.SetValue(tile, 5);
        stored += member.ToString() + "=" + std::to_string(static_cast<int>(member.GetValue(tile))) + "\n";
    });
    EXPECT_EQ(stored,
              "FieldAccessor for base::(anonymous namespace)::Tile Size (float)=5\n"
              "FieldAccessor for base::(anonymous namespace)::Shape _isOpen (bool)=1\n"
              "PropertyAccessor for base::(anonymous namespace)::Shape Sides (int)=5\n");
}

TEST(BinarySerializator, fills_the_class_that_is_there) {
    Tile tile;
    tile.Size = 1;
    const Ref<Shape> held = New<Tile>();
    // Both sides are seen as Shape, yet Size arrives: the real class is looked up among the stored
    // kinds when writing and when reading.
    Fill(*held, Stored(static_cast<const Shape&>(tile)));
    EXPECT_EQ(dynamic_cast<const Tile&>(*held).Size, 1);
    EXPECT_EQ(held->SidesSet, 0) << "the number of sides is the same, so nobody sets it";
    // Size comes first as 1.0f in little-endian order, then one byte for _isOpen, then four for
    // the 3 sides. No class name is written, so the reader must already hold an object of the
    // right class.
    EXPECT_EQ(Stored(tile), (Bytes{0, 0, 0x80, 0x3f, 0, 3, 0, 0, 0}));
}

enum class Colour : std::int32_t { Red = 7 };
BOOST_DESCRIBE_ENUM(Colour, Red)
struct Leaf {
    std::int32_t Unstored = 1;
    BOOST_DESCRIBE_CLASS(Leaf, (), (Unstored), (), ())
};
// Brings together the kinds of member that the binary form handles, including a list of its own
// type.
struct Tree {
    std::string Name;
    // Listed as stored, but a 64-bit integer is not written: the binary form leaves it out with a
    // warning, and reading leaves the present value alone.
    std::int64_t TooLong = 4;
    Colour Paint = Colour::Red;
    std::optional<std::int32_t> Age = 5;
    DateTime Planted;
    StampedTime Felled;
    Leaf Last;
    ZKList<Tree> Branches;
    ZKDictionary<std::string, Vector2i> Nests;
    std::map<std::string, std::int32_t> Fruits;
    // Made in advance because reading fills the object behind the pointer and does not create one.
    std::unique_ptr<Vector3f> Place = std::make_unique<Vector3f>();
    int Filled = 0;
    // Called after the members have been read; the counter shows that it happens once for a nested
    // tree.
    void OnDeserialization() { ++Filled; }

    BOOST_DESCRIBE_CLASS(Tree, (),
                         (Name, TooLong, Paint, Age, Planted, Felled, Last, Branches, Nests, Fruits, Place, Filled), (),
                         ())
    using StoredMembers =
        StoredMember<&Tree::Name, &Tree::TooLong, &Tree::Paint, &Tree::Age, &Tree::Planted, &Tree::Felled, &Tree::Last,
                     &Tree::Branches, &Tree::Nests, &Tree::Fruits, &Tree::Place>;
};

TEST(BinarySerializator, brings_a_tree_back) {
    EngineLog::SetOutput([](const auto&) {});   // it warns of the long number
    Tree tree;
    tree.Name = std::string(200, 'x');
    tree.Planted = DateTime::From(2024, 7, 1, 12);
    // A local moment, to show that the binary form keeps the instant but not the kind: it comes
    // back as UTC and still gives the same bytes.
    tree.Felled = {DateTime::From(2025, 7, 1, 12), DateTimeKind::Local};
    tree.Branches.emplace_back().Name = "twig";
    tree.Nests = {{"b", {1, 2}}, {"a", {3, 4}}};
    tree.Fruits = {{"apple", 2}};
    tree.Place->Z = 7;
    const Bytes data = Stored(tree);
    // The length is written seven bits at a time, lowest first: 200 = 72 + 128 gives 0xC8 (72 with
    // the continuation bit) and then 0x01.
    EXPECT_EQ((Bytes(data.begin(), data.begin() + 3)), (Bytes{0xC8, 0x01, 'x'}));

    Tree read;
    // Old contents that reading must deal with: 9 stays because the long number is not stored, the
    // five branches shrink to one, and the pear disappears.
    read.TooLong = 9;
    read.Branches.resize(5);
    read.Fruits = {{"pear", 1}};
    Fill(read, data);
    EXPECT_EQ(Stored(read), data);
    EXPECT_EQ(read.TooLong, 9);
    EXPECT_EQ(read.Planted, tree.Planted);
    EXPECT_EQ(read.Felled, (StampedTime{ToUtc(tree.Felled.Time), DateTimeKind::Utc}));
    EXPECT_EQ(read.Branches.size(), 1u);
    EXPECT_EQ(read.Branches[0].Filled, 1);
    // The dictionary keeps the order of insertion, so "b" is still first; a sorted one would begin
    // with "a".
    EXPECT_EQ(read.Nests.begin()->first, "b");
    EXPECT_EQ(read.Fruits, tree.Fruits);

    // Cuts the data at every length short of the whole. Each cut must be noticed as missing bytes,
    // never taken for a smaller tree.
    for (std::size_t length = 0; length < data.size(); ++length)
        EXPECT_THROW(Fill(read, Bytes(data.begin(), data.begin() + static_cast<std::ptrdiff_t>(length))), BinaryError);
    // The format has no mark for an absent value, so an empty optional is refused when writing.
    tree.Age.reset();
    EXPECT_THROW(Stored(tree), std::invalid_argument);
    tree.Age = 5;
    // With no object behind the pointer there is nothing to fill, and reading refuses it.
    tree.Place = nullptr;
    EXPECT_THROW(Fill(tree, data), std::invalid_argument);
    EngineLog::SetOutput({});
}

// A row of a table: the DBField marks, not a StoredMembers list, choose what goes into JSON.
// Secret has no mark and must never appear there.
struct Account {
    std::int32_t Id = 1, Secret = 2;
    std::optional<Colour> Paint;
    IPAddress Address = *IPAddress::Parse("::1");
    ZKList<std::string> Names{"old"};
    BOOST_DESCRIBE_CLASS(Account, (), (Id, Secret, Paint, Address, Names), (), ())
    static constexpr DBTableAttribute DBTable{"accounts", DBQueryType::Any};
    using DBFields = boost::mp11::mp_list<
        DBField<&Account::Id, "number", DBType::Integer, true>, DBField<&Account::Paint, "paint", DBType::Text>,
        DBField<&Account::Address, "address", DBType::Inet>, DBField<&Account::Names, "names", DBType::Text>>;
};

TEST(JsonSerializer, writes_marked_members_only) {
    EXPECT_EQ(JsonSerializer::ToJson(Leaf()), "{}");
    // The members of the class come before those of its base, as in the binary form, and a float
    // keeps its decimal point.
    EXPECT_EQ(JsonSerializer::ToJson(Tile()), "{\n  \"Size\": 2.0,\n  \"_isOpen\": false,\n  \"Sides\": 3\n}");

    Account account;
    account.Paint = Colour::Red;
    const Json row = Json::parse(JsonSerializer::ToJson(account));
    // Keys are the names of the members and not of the columns; the enum is written by name and
    // the address as text.
    EXPECT_EQ(row.dump(), R"({"Id":1,"Paint":"Red","Address":"::1","Names":["old"]})");
    account.Secret = 3;
    // The row goes back to its defaults before the values are filled in, so Secret returns from 3
    // to 2. The list replaces "old" instead of growing, and an unknown key is passed over.
    JsonSerializer::Populate(account, R"({"Names": ["Ёж"], "Unknown": 1})");
    EXPECT_EQ(account.Names, ZKList<std::string>{"Ёж"});
    EXPECT_EQ(account.Secret, 2) << "a row is read anew";
    // The message names the member, so a bad value can be found in a large row.
    EXPECT_THAT(ErrorOf([&] { JsonSerializer::Populate(account, R"({"Address": "1.2.3"})"); }),
                testing::HasSubstr("Address: must be a network address"));
    // The column name is kept beside the member: Id is stored as "number". A class without marks
    // gives an empty list.
    EXPECT_EQ(JsonSerializer::GetTableDescProperties<Account>()[0].Attribute.FieldName, "number");
    EXPECT_TRUE(JsonSerializer::GetTableDescProperties<Tile>().empty());
}

TEST(Decimals, keep_all_their_digits_as_text) {
    const struct {
        // Three words of digits, lowest first, and one of flags: the scale starts at bit 16 and
        // the sign is bit 31. So 1250 with scale 2 is 12.50, and its last zero must survive.
        Decimal Value;
        const char* Text;
    } cases[] = {{{}, "\"0\""},
                 {{1250, 0, 0, 2u << 16}, "\"12.50\""},
                 {{5, 0, 0, 3u << 16 | 1u << 31}, "\"-0.005\""},
                 {{~0u, ~0u, ~0u, 0}, "\"79228162514264337593543950335\""}};
    for (const auto& [value, text] : cases) {
        EXPECT_EQ(JsonSerializer::ToJson(value), text);
        EXPECT_EQ(JsonSerializer::FromJson<Decimal>(text), value);
    }
    // A bare JSON number is accepted as well as a text: 25 with scale 1 and the sign bit.
    EXPECT_EQ(JsonSerializer::FromJson<Decimal>("-2.5"), (Decimal{25, 0, 0, 1u << 16 | 1u << 31}));
    // Incomplete or foreign notation is refused, and so is anything above the largest 96-bit
    // number, even by one.
    for (const char* wrong :
         {"\"\"", "\"1.\"", "\".5\"", "\"1,5\"", "1e40", "\"79228162514264337593543950336\"", "null"})
        EXPECT_THROW(JsonSerializer::FromJson<Decimal>(wrong), JsonError) << wrong;
}

TEST(Moments, keep_their_instant_in_another_time_zone) {
    // The start is local time, so its meaning depends on the zone in force when it is written.
    const DateTimePeriod period({DateTime::From(2024, 7, 1, 12), DateTimeKind::Local},
                                {DateTime::From(2023, 1, 1), DateTimeKind::Utc});
    BinaryWriter writer;
    std::string ticks, text;
    {
        // Written at 12:00 Berlin summer time, two hours ahead of UTC, the start is the instant
        // 10:00 UTC. The zone ends with the block, and the data is read in New York, where that
        // instant is 06:00.
        const TimeZone berlin("CET-1CEST,M3.5.0,M10.5.0/3");
        writer.WriteAll(period, DateTimePeriod(), StampedTime{{}, DateTimeKind::Local});
        ticks = JsonSerializer::ToJson(period);
        text = JsonSerializer::ToJson(period, JsonSettingsType::PreserveDate);
    }
    const TimeZone newYork("EST5EDT,M3.2.0,M11.1.0");
    const StampedTime start{DateTime::From(2024, 7, 1, 6), DateTimeKind::Local};
    const StampedTime utc{DateTime::From(2024, 7, 1, 10), DateTimeKind::Utc};
    BinaryReader reader(writer.Data());
    EXPECT_EQ(reader.Read<DateTimePeriod>(), DateTimePeriod(start, period.Finish()));
    // Empty moments are not shifted by the zone; otherwise the default would no longer equal
    // itself after a journey.
    EXPECT_EQ(reader.Read<DateTimePeriod>(), DateTimePeriod());
    EXPECT_EQ(reader.Read<StampedTime>(), (StampedTime{{}, DateTimeKind::Local}));
    // The form with ticks brings the start back as UTC, while PreserveDate brings it back as local
    // time. The instant is the same in both.
    EXPECT_EQ(JsonSerializer::FromJson<DateTimePeriod>(ticks), DateTimePeriod(utc, period.Finish()));
    EXPECT_EQ(JsonSerializer::FromJson<DateTimePeriod>(text, JsonSettingsType::PreserveDate),
              DateTimePeriod(start, period.Finish()));
    // Ticks, a text with an offset and texts without one all give the same instant. A text without
    // an offset is taken as UTC, not as the local time of New York.
    for (const char* same : {R"("638554248000000000")", R"("2024-07-01T06:00:00-04:00")", R"("2024-07-01T10:00:00")",
                             R"("07/01/2024 10:00:00")", R"("2024-07-01 10:00:00")"})
        EXPECT_EQ(JsonSerializer::FromJson<StampedTime>(same), utc) << same;
    EXPECT_THROW(JsonSerializer::FromJson<StampedTime>("\"soon\""), JsonError);
    EXPECT_EQ(JsonSerializer::ToJson(DateTime()), "0") << "never";
    // Inside an optional the moment is written as text with its offset even under the default
    // settings, and it comes back as local time.
    const std::optional mayBeAbsent = start;
    const std::string written = JsonSerializer::ToJson(mayBeAbsent);
    EXPECT_EQ(written, "\"2024-07-01T06:00:00.0000000-04:00\"");
    EXPECT_EQ(JsonSerializer::FromJson<std::optional<StampedTime>>(written), mayBeAbsent);
}

TEST(FileSerializator, writes_and_makes_the_classes_of_its_list_only) {
    std::vector<std::string> warnings;
    // Keeps a reference to the local vector, so the output has to be reset before the test ends.
    EngineLog::SetOutput([&](const auto& line) { warnings.push_back(std::string(line.Message)); });
    using Files = FileSerializator<Vector2i, Account, ZKList<std::int32_t>>;
    using Kind = Files::SerializatorType;
    const TemporaryFolder folder;
    const auto path = folder / "object";
    // Serialize closes the file that it is given. That is checked first, because the data is then
    // read back from disk through a second stream.
    const auto write = [&](const auto& object, Kind kind) {
        std::ofstream file(path, std::ios::binary);
        Files::Serialize(object, file, kind);
        EXPECT_FALSE(file.is_open());
        return ToUTF8String(ReadToEnd(*std::make_unique<std::ifstream>(path, std::ios::binary)));
    };
    const auto read = [](const std::string& data) {
        std::istringstream stream(data);
        return Files::Deserialize(stream);
    };

    for (const Kind kind : {Kind::Binary, Kind::Json})
        EXPECT_EQ(std::get<Vector2i>(read(write(Vector2i{3, 4}, kind))), Vector2i(3, 4));
    // Place 0 of the result means that nothing was read and the listed classes follow from 1, so
    // the list of numbers is place 3.
    EXPECT_EQ(std::get<3>(read(write(ZKList<std::int32_t>{5, 6}, Kind::Binary))), (ZKList<std::int32_t>{5, 6}));

    std::string data = write(Vector2i{3, 4}, Kind::Binary);
    // The header is a mark of seven bytes, then a length of 4 with the name of the program part,
    // then a length of 14 for the class name that follows.
    EXPECT_EQ(data.substr(0, 13), std::string("\xFFZK_FS\xFF\4base\x0E"));
    std::istringstream stream(data);
    Account account;
    // The data holds a vector and the target is an account, so nothing is filled and null is
    // returned instead of an exception.
    EXPECT_EQ(Files::Deserialize(stream, account), nullptr);
    // Breaks off inside the mark and gives the empty result. After both failures the log holds one
    // warning.
    EXPECT_EQ(read(data.substr(0, 6)).index(), 0u);
    EXPECT_EQ(warnings.size(), 1u);
    EXPECT_THAT(warnings.back(), testing::HasSubstr("are different!"));
    // Offset 8 is the first letter of the part's name. The class is then looked for by its own
    // name among those listed, with a warning.
    data[8] = 'c';
    EXPECT_EQ(std::get<Vector2i>(read(data)), Vector2i(3, 4)) << "the class has moved to another part of the program";
    EXPECT_THAT(warnings.back(), testing::HasSubstr("not found! Start searching"));
    // Offset 14 lies inside the class name. No listed class matches it, so nothing is made.
    data[14] = 'c';
    EXPECT_EQ(read(data).index(), 0u);
    EXPECT_THAT(warnings.back(), testing::HasSubstr("Unknown serialized type "));

    EXPECT_THROW(write(Vector2i{}, Kind{2}), std::invalid_argument);
    // The file was emptied when it was opened, and the unknown kind was refused before a single
    // byte went out.
    EXPECT_EQ(std::filesystem::file_size(path), 0u);
    EngineLog::SetOutput({});
}

TEST(BinaryStreams, bring_compound_values_back) {
    // The flags word 0x80020000 is the sign bit together with a scale of 2.
    const Decimal price{1, 2, 3, 0x80020000};
    const ZKList<std::string> names{"", "Ёж"};
    const ZKDictionary<std::int32_t, Vector2i> places{{7, {1, 2}}};
    // The second variable stays at the empty alternative, so writing an absent object is covered
    // too.
    const AnyOf<Vector2i, Leaf> object = Vector2i{8, 9}, nothing;
    BinaryWriter writer;
    writer.WriteAll(price, names, *IPAddress::Parse("10.0.0.1"), std::uint16_t{513});
    writer.WriteDictionary(places);
    writer.WriteNullable(std::optional(5));
    writer.WriteNullable(std::optional<std::string>());
    // An absent value leaves a trace in the stream, which lets the reader tell it from the value
    // that follows. The reads below must keep exactly this order.
    writer.WriteIfAny<Vector2i>(nullptr);
    WriteObject(writer, object, true);
    WriteObject(writer, nothing, true);

    BinaryReader reader(writer.Data());
    EXPECT_EQ(reader.Read<Decimal>(), price);
    // Starts with old contents to show that the list is replaced and not extended; the dictionary
    // below does the same.
    ZKList<std::string> namesRead{"old"};
    EXPECT_EQ(BinaryReaderExt::ReadStringList(reader, namesRead), names);
    EXPECT_EQ(BinaryReaderExt::ReadIPAddress(reader).ToText(), "10.0.0.1");
    EXPECT_EQ(reader.Read<std::uint16_t>(), 513);
    ZKDictionary<std::int32_t, Vector2i> placesRead{{1, {}}};
    EXPECT_EQ(BinaryReaderExt::ReadIBinaryDataDictionary(reader, placesRead), places);
    EXPECT_EQ(BinaryReaderExt::ReadNullableInt32(reader), 5);
    EXPECT_EQ(reader.ReadNullable<std::string>(), std::nullopt);
    EXPECT_EQ(BinaryReaderExt::ReadIBinaryData<Vector2i>(reader, true), std::nullopt);
    auto made = nothing;
    EXPECT_TRUE(ReadObject(reader, made, true));
    EXPECT_EQ(std::get<Vector2i>(made), Vector2i(8, 9));
    // The second object was written as empty, so reading it must clear the vector that the
    // variable still holds from the first.
    EXPECT_TRUE(ReadObject(reader, made, true));
    EXPECT_EQ(made.index(), 0u);
    EXPECT_TRUE(reader.IsAtEnd());
    EngineLog::SetOutput([](const auto&) {});
    // With no bytes left the call returns false instead of throwing; the log is silenced around
    // it.
    EXPECT_FALSE(ReadObject(reader, made, true));
    EngineLog::SetOutput({});
}

TEST(BinaryStreams, notice_a_changed_block) {
    // A toy checksum that can be followed by hand: the lowest byte of the sum, then a fixed 1, so
    // 3 and 4 give {7, 1}.
    const auto sum = [](std::span<const std::uint8_t> data) {
        return Bytes{static_cast<std::uint8_t>(std::accumulate(data.begin(), data.end(), 0)), 1};
    };
    BinaryWriter writer;
    writer.Write(true);
    writer.WriteDataHashed([](BinaryWriter& to) { to.WriteAll(3, 4); }, sum);
    const Bytes whole = writer.Take();
    // The flag, the two numbers, the length of the checksum as four bytes, and the checksum. The
    // flag was written before the block and is not summed, or the result would be 8.
    EXPECT_EQ(whole, (Bytes{1, 3, 0, 0, 0, 4, 0, 0, 0, 2, 0, 0, 0, 7, 1}));
    const auto isWhole = [&](const Bytes& data) {
        BinaryReader reader(data);
        // Steps over the flag, so that the block is summed from the same place where the writer
        // began it.
        reader.Read<bool>();
        return reader.ReadDataHashed([](BinaryReader& from) { from.Read<std::int64_t>(); }, sum);
    };
    EXPECT_TRUE(isWhole(whole));
    Bytes changed = whole;
    // Turns the 3 into a 2, so the sum is 6 while 7 is stored.
    changed[1] ^= 1;
    EXPECT_FALSE(isWhole(changed));
    Bytes shorter = whole;
    shorter.pop_back();
    // Offset 9 holds the length of the checksum. The stored one is now just {7}, which agrees with
    // the start of {7, 1}; that must not count as a match.
    shorter[9] = 1;
    EXPECT_FALSE(isWhole(shorter));
}

TEST(BinaryStreams, refuse_what_damaged_bytes_promise) {
    // Lengths that the data cannot keep. As four little-endian bytes the first is 2147483647 and
    // the second is -1; the last is a seven-bit number too long for 32 bits. The reads must fail
    // with BinaryError and not try to reserve the promised room.
    for (const char* damaged : {"ffffff7f", "ffffffff", "ff00000100", "80808080808001"}) {
        const Bytes data = *ToBytesFromHex(damaged);
        EXPECT_THROW(BinaryReader(data).Read<ZKList<std::int64_t>>(), BinaryError) << damaged;
        EXPECT_THROW(BinaryReader(data).Read<std::string>(), BinaryError) << damaged;
        EXPECT_THROW(BinaryReader(data).ReadByteArray(), BinaryError) << damaged;
    }
}

TEST(EditorMarks, tell_in_how_many_ways_a_member_is_shown) {
    using enum ShownInEditor::ShowType;
    // The values are single bits that can be joined. HasFlag wants all the bits asked for, HasAny
    // at least one, and None has no bit to share.
    const auto both = AddFlag(ShowInspector, ZKCoreDBSerialization);
    EXPECT_TRUE(HasShowInspector(both) && HasZKCoreDBSerialization(both) && HasAny(both, All));
    EXPECT_FALSE(HasEngineSerialization(both) || HasFlag(both, All) || HasAny(both, None));
}

TEST(DatabaseMarks, tell_columns) {
    // An array type is the Array flag joined with the type of its elements, and
    // GetGenericArrayType takes the flag off again. Bytea counts as an array without carrying such
    // an element type.
    const auto arrayOfText = static_cast<DBType>(static_cast<int>(DBType::Array) | static_cast<int>(DBType::Text));
    EXPECT_EQ(GetGenericArrayType(arrayOfText), DBType::Text);
    EXPECT_TRUE(IsArray(arrayOfText) && IsArray(DBType::Bytea) && !IsGenericArray(DBType::Bytea));
    // Where the list of types has gaps.
    EXPECT_EQ(std::tuple(static_cast<int>(DBType::TsQuery), static_cast<int>(DBType::Geography)), std::tuple(46, 55));
    DBType type{};
    // An unsigned 32-bit number can exceed a signed column of the same width, so it is given the
    // 64-bit type.
    EXPECT_TRUE(GetDBType(typeid(std::uint32_t), type));
    EXPECT_EQ(type, DBType::Bigint);
    EXPECT_FALSE(GetDBType(typeid(std::int16_t), type));
    // A type without a match also resets the output, so the Bigint from the call before does not
    // remain.
    EXPECT_EQ(type, DBType{});

    IDBProviderSlimStub stub;
    // Called through the interface, the stub answers a query with the number 0 whatever the text
    // says, while the typed form throws.
    IDBProviderSlim& provider = stub;
    EXPECT_EQ(std::any_cast<std::int32_t>(provider.ExecuteScalar("select 5")), 0);
    EXPECT_THROW(provider.ExecuteScalar<std::int32_t>("select 5"), std::logic_error);
}

}   // namespace
}   // namespace base
