/*
 * Sends described structs through WriteJson and back, and checks what is said when a text does not
 * fit. The sample types bring together a base class, an optional, a map with enum keys, pairs and
 * an owned polymorphic object. Names and order in the text come from the BOOST_DESCRIBE lists, so
 * editing one of these changes the expected strings. ReadJson passes over unknown members, whereas
 * ReadAuthoredJson refuses them.
 */
#include "base/Json.h"

#include <list>
#include <map>
#include <vector>

#include "ErrorOf.h"

using namespace base;

namespace sample {

// Fire is 5 although it is the third entry, so the tests notice if a position is written in place
// of the value.
enum class DamageElement { Physic = 0, Magic = 1, Fire = 5 };
BOOST_DESCRIBE_ENUM(DamageElement, Physic, Magic, Fire)

struct Blow {
    int Damage = 1;
    DamageElement Element = DamageElement::Physic;
    BOOST_DESCRIBE_CLASS(Blow, (), (Damage, Element), (), ())
};

struct Card {
    std::string Name;
    Blow Main;
    std::vector<Blow> More;
    BOOST_DESCRIBE_CLASS(Card, (), (Name, Main, More), (), ())
};

struct IStatus {
    virtual ~IStatus() = default;
    virtual int Turns() const = 0;
};
struct Burning : IStatus {
    int Left = 0;
    int Turns() const override { return Left; }
    BOOST_DESCRIBE_CLASS(Burning, (), (Left), (), ())
};
// The pointer is not looked at; its type alone selects this overload. The table is built at the
// first call and then shared, and the text given to Add is what appears as "$type".
const TypeTable<IStatus>& TypesOf(const IStatus*) {
    static const auto types = TypeTable<IStatus>().Add<Burning>("Game.Burning, Game");
    return types;
}

/// Grows while others point at what it holds.
struct Offers {
    std::list<Card> Cards;
    // A vector of pairs and not a map, so that equal keys and their order can be kept.
    std::vector<std::pair<int, Blow>> Prices;
    BOOST_DESCRIBE_CLASS(Offers, (), (Cards, Prices), (), ())
};

// The members of the base come first in the text, Damage and Element before Share. The unique_ptr
// makes a Save movable but not copyable.
struct Save : Blow {
    float Share = 0.1f;
    std::optional<int> Best;
    std::map<DamageElement, int> Resistance;
    std::pair<std::string, DateTime> Offer;
    std::unique_ptr<IStatus> Status;
    std::int64_t Stamp = 0;
    BOOST_DESCRIBE_CLASS(Save, (Blow), (Share, Best, Resistance, Offer, Status, Stamp), (), ())
};

}   // namespace sample
using namespace sample;

TEST(Json, a_record_is_written_by_member_names_and_reads_back) {
    Save save;
    save.Damage = 7;
    save.Element = DamageElement::Fire;
    save.Resistance = {{DamageElement::Magic, 3}};
    save.Offer = {"hard_1", DateTime()};
    // Far above 2^53, so a detour through a double would lose the 1 at the end.
    save.Stamp = 638'000'000'000'000'001;
    auto burning = std::make_unique<Burning>();
    burning->Left = 2;
    save.Status = std::move(burning);

    const std::string text = WriteJson(save, -1);
    EXPECT_EQ(text, R"({"Damage":7,"Element":5,"Share":0.1,"Best":null,"Resistance":{"Magic":3},)"
                    R"("Offer":{"Item1":"hard_1","Item2":"0001-01-01T00:00:00"},)"
                    R"("Status":{"$type":"Game.Burning, Game","Left":2},"Stamp":638000000000000001})");

    const Save read = ReadJson<Save>(text, "save");
    EXPECT_EQ(read.Status->Turns(), 2);
    // Writing the read object once more compares all described members without an operator== for
    // Save.
    EXPECT_EQ(WriteJson(read, -1), text);
}

TEST(Json, what_a_text_lacks_keeps_its_default_and_what_nobody_knows_is_ignored) {
    // The enum is given by its name here, while WriteJson writes its number; ReadJson takes both.
    const auto save = ReadJson<Save>(R"({"Element": "Magic", "OfOtherVersions": [1, {"a": 2}], "Best": 4})", "save");
    EXPECT_EQ(save.Damage, 1);
    EXPECT_EQ(save.Element, DamageElement::Magic);
    EXPECT_EQ(save.Best, 4);
}

TEST(Json, an_error_names_file_line_record_and_member) {
    // The line is that of the wrong value, counted from 1: "Phisic" stands on the fourth. A record
    // is called by its Name, or by its index when that can't be read. The escaped quote and the
    // brace within the second Name must not be taken for the end of the record.
    const struct {
        const char* Text;
        const char* Message;
    } cases[] = {
        {"[\n{\"Name\": \"Kick\"},\n{\"Name\": \"Burn\", \"Main\":\n {\"Damage\": 2, \"Element\": \"Phisic\"}}]",
         "cards.json:4: Name Burn: Main.Element: unknown damage element \"Phisic\"; use one of Physic, Magic, Fire"},
        {"[{\"Name\": \"a\\\"}\", \"More\": [{}, {}],\n \"Main\": {\"Damage\": 1.5}}]",
         "cards.json:2: Name a\"}: Main.Damage: must be a whole number, not 1.5"},
        {"[{\"Name\": \"a\",\n \"More\": [{\"Damage\": 1},\n {\"Damage\": 3000000000}]}]",
         "cards.json:3: Name a: More[1].Damage: must be from -2147483648 to 2147483647, not 3000000000"},
        {"[{\"Name\": 5}]", "cards.json:1: [0].Name: must be a text, not 5"},
        {"{}", "cards.json:1: must be a list, not {}"},
    };
    for (const auto& example : cases)
        EXPECT_EQ(ErrorOf([&] { ReadJson<std::vector<Card>>(example.Text, "cards.json"); }), example.Message);
    EXPECT_THAT(ErrorOf([] { ReadJson<Card>("{\"Name\": \"a\",\n\"Main\": }", "cards.json"); }),
                testing::StartsWith("cards.json:2: this is no valid JSON: "));
}

TEST(Json, authored_text_says_nothing_that_its_type_does_not_know) {
    // An empty Message means that the text is accepted. In the last row Damage occurs twice, but
    // in two different objects, so it does not stand twice.
    const struct {
        const char* Text;
        const char* Message;
    } cases[] = {
        {"[{\"Name\": \"a\",\n \"Mian\": {}}]",
         "cards.json:2: Name a: Mian: there is no such member; do you mean \"Main\"?"},
        {"[{\"Name\": \"a\", \"Main\": {\"Element\": 1}}]",
         "cards.json:1: Name a: Main.Element: write \"Magic\", not 1"},
        {"[{\"Name\": \"a\",\n \"Name\": \"b\"}]", "cards.json:2: \"Name\" stands twice"},
        {"[{\"Name\": \"a\"}, {\"Name\": \"b\", \"More\": [{\"Damage\": 1}, {\"Damage\": 2}]}]", ""},
    };
    for (const auto& example : cases)
        EXPECT_EQ(ErrorOf([&] { ReadAuthoredJson<std::vector<Card>>(example.Text, "cards.json"); }), example.Message);
}

TEST(Json, only_listed_classes_are_made_from_a_text) {
    // Neither an unlisted "$type" nor a missing one may quietly leave Status null; both are
    // errors.
    EXPECT_THROW(ReadJson<Save>(R"({"Status": {"$type": "System.Process", "Left": 1}})", "save"), JsonError);
    EXPECT_THROW(ReadJson<Save>(R"({"Status": {"Left": 1}})", "save"), JsonError);
}

TEST(Json, a_list_of_pairs_keeps_its_order_and_equal_keys) {
    Offers offers;
    offers.Cards.push_back({.Name = "Kick", .Main = {}, .More = {}});
    // A map would drop one of the two 7s and move the 1 to the front.
    offers.Prices = {{7, {.Damage = 2}}, {7, {.Damage = 3}}, {1, {}}};
    const std::string text = WriteJson(offers, -1);
    EXPECT_THAT(text, testing::HasSubstr(R"("Prices":[{"Item1":7,"Item2":{"Damage":2,"Element":0}},{"Item1":7,)"));
    const auto read = ReadJson<Offers>(text, "save");
    EXPECT_EQ(read.Cards.front().Name, "Kick");
    EXPECT_EQ(WriteJson(read, -1), text);
}
