/*
 * Fixes the wording of failed checks and of the text helpers they build on. Each guard runs inside
 * Failure, which turns a thrown AssertionException into its text, so one table can hold passing
 * and failing checks side by side. The other tests join and split such sentences, describe a task
 * by its state, cut names into words and keep one copy of equal texts. As whole strings are
 * compared, a change of one word or dot in a message shows up here.
 */
#include <gtest/gtest.h>
#include <boost/describe/enum.hpp>

#include "base/checks/Assert.h"
#include "base/checks/AssertionException.h"
#include "base/checks/EnumGuard.h"
#include "base/checks/Guards.h"
#include "base/tasks/Sources.h"
#include "base/text/StringExtensions.h"

namespace base {
namespace {

// The values leave a gap on purpose of the checks below: 2 lies between Fire and Ice but belongs
// to neither, so a test for being defined must look at the listed enumerators and not at the
// smallest and largest value.
enum class Element { Fire = 1, Ice = 4 };
BOOST_DESCRIBE_ENUM(Element, Fire, Ice)

struct Animal {
    // A virtual member makes the type polymorphic, so typeid on an object behind an Animal pointer
    // yields the real class. Without it the exact-type check could not tell that a Dog is there.
    virtual ~Animal() = default;
};
struct Dog : Animal {};

/// What the failing check says; empty when it holds.
template <class Check>
std::string Failure(Check check) {
    try {
        // Assert::Test has to let the exception of the check through, or each failing row would
        // come back empty.
        Assert::Test(check);
        return {};
    } catch (const AssertionException& error) {
        // Only AssertionException becomes text. An exception of an unrelated type leaves Failure
        // and fails the whole test.
        return error.what();
    }
}

TEST(Assertions, are_joined_into_sentences) {
    const auto join = AssertionException::ConstructMessage;
    // With no parts given, a stock phrase takes the place of the assertion and the closing dot is
    // still added.
    EXPECT_EQ(join({}, {}, {}), "The unspecified assertion should be true.");
    // Dots and line breaks at the end of the assertion are cut before joining, so "It
    // holds..\r\n." becomes "It holds". The reason keeps a single dot, and the info, which came
    // without one, gets it.
    EXPECT_EQ(join("It holds..\r\n.", "of a reason.", "Invoked at x"), "It holds because of a reason. Invoked at x.");
    // Here the assertion itself spans two lines, so the reason and the info each start on a line
    // of their own, the reason behind one space.
    EXPECT_EQ(join("One\ntwo", "three", "four"), "One\ntwo\n because three.\nfour.");
}

TEST(Assertions, are_taken_apart_where_no_quote_protects_them) {
    // This takes a joined sentence apart again. The dot that ended the reason is dropped, while
    // the additional info keeps its own.
    const auto parts = AssertionException::ParseMessage("It holds because of a reason. Invoked at x.");
    EXPECT_EQ(parts.Assertion, "It holds");
    EXPECT_EQ(parts.Because, "of a reason");
    EXPECT_EQ(parts.AdditionalInfo, "Invoked at x.");
    const std::string quoted = "The member \"a.b because c\" is missing";
    // Both the dot and the word because stand between double quotes, so neither may cut the
    // sentence and all of it remains the assertion.
    EXPECT_EQ(AssertionException::ParseMessage(quoted).Assertion, quoted);
    // A single apostrophe must not open a quotation. If it did, the dot after "hold" would count
    // as quoted and "So" would not be split off.
    EXPECT_EQ(AssertionException::ParseMessage("It doesn't hold. So").AdditionalInfo, "So");
}

TEST(Guards, tell_the_value_and_what_it_should_be) {
    const std::string text = "axe";
    // Null on purpose: with no object to ask, the message can only name the static type of the
    // pointer.
    const std::string* missing = nullptr;
    const Dog dog;
    // The static type is Animal and the dynamic type Dog. Hence the cast to Dog holds, while the
    // check for exactly Animal fails and names Dog.
    const Animal* animal = &dog;
    const ZKDictionary<std::string, int> prices{{"axe", 5}};
    // Some numbers are chosen to catch a wrong conversion. 1 << 33 cut to 32 bits would be 0 and
    // no longer positive, and 4294967295 read as a signed int would be -1 and pass as less than 1.
    // The range rows show that the upper bound belongs to the range: 5 passes for 1 to 5, and 6
    // does not.
    const struct {
        std::string Said, Expected;
    } cases[] = {
        {Failure([] { Int32Guard::ShouldBePositive(0); }), "The value (int : 0) should be positive."},
        {Failure([] { Int32Guard::ShouldBePositive(0, "count", "each draw needs one"); }),
         "The value \"count\" (int : 0) should be positive because each draw needs one."},
        {Failure([] { Int32Guard::ShouldBeInRange(5, 1, 5); }), ""},
        {Failure([] { Int32Guard::ShouldBeInRange(6, 1, 5, "i", "first", "last"); }),
         "The value \"i\" (int : 6) should be less or equal \"last\" (int : 5)."},
        {Failure([] { Int32Guard::ShouldBeInRange(0, 1, 0); }),
         "The value (int : 0) should be greater or equal (int : 1)."},
        {Failure([] { Int64Guard::ShouldBePositive(std::int64_t{1} << 33); }), ""},
        {Failure([] { UInt32Guard::ShouldBeLess(4294967295u, 1); }),
         "The value (unsigned int : 4294967295) should be less than (unsigned int : 1)."},
        {Failure([] { ComparableGuard<int>::ShouldBeGreater(2, 2); }),
         "The value (int : 2) should be greater (int : 2)."},
        {Failure([] { BooleanGuard::ShouldBeTrue(false); }), "The value (bool : False) should be true."},
        {Failure([&] { StringGuard::ShouldBeEmpty(text, "name"); }),
         "The value \"name\" (std::string : axe) should be empty."},
        {Failure([&] { StringGuard::ShouldNotBeNullOrEmpty(text); }), ""},
        {Failure([] { StringGuard::ShouldNotBeNullOrEmpty({}, "name"); }),
         "The value \"name\" (std::string : null) should not be null."},
        {Failure([] { StringGuard::ShouldNotBeNullOrEmpty(""); }), "The value (std::string : ) should not be empty."},
        {Failure([] { StringGuard::ShouldBeNullOrEmpty({}); }), ""},
        {Failure([&] { StringGuard::ShouldBeNullOrEmpty(text); }),
         "The value (std::string : axe) should be null or empty."},
        {Failure([&] { ReadOnlyCollectionGuard::ShouldNotBeNullOrEmpty(&text); }), ""},
        {Failure([&] { CollectionGuard::ShouldNotBeEmpty(prices); }), ""},
        {Failure([] { CollectionGuard::ShouldNotBeNullOrEmpty(std::optional<std::vector<int>>(), "cards"); }),
         "The value \"cards\" (" + TypeNameOf(typeid(std::vector<int>)) + " : null) should not be null."},
        {Failure([] { TypeGuard::ShouldBe(typeid(Dog), typeid(Dog)); }), ""},
        {Failure([] { TypeGuard::ShouldBe(typeid(int), typeid(bool), "key"); }),
         "The value \"key\" (type : int) should be (type : bool)."},
        {Failure([] {
             // The list holds addresses because std::type_info can't be copied. Objects named by
             // typeid live until the program ends, so the pointers stay valid.
             TypeGuard::ShouldBeOneOf(typeid(int), std::vector{&typeid(bool), &typeid(float)});
         }),
         "The value (type : int) should be on of (types : bool, float)."},
        {Failure([&] { ReferenceTypeGuard::ShouldNotBeNull(missing, "text"); }),
         "The value \"text\" (" + TypeNameOf(typeid(missing)) + " : null) should not be null."},
        {Failure([&] { ObjectGuard::CastWithGuard<const Dog>(animal); }), ""},
        {Failure([&] { ObjectGuard::ShouldBeExactlyOfType<Animal>(animal); }),
         "The value (" + TypeNameOf(typeid(Dog)) + ") should be exactly of type (type : " + TypeNameOf(typeid(Animal)) +
             ")."},
        {Failure([] { ObjectGuard::CastWithGuard<Dog>(static_cast<Animal*>(nullptr)); }),
         "The value (null) should be of type (type : " + TypeNameOf(typeid(Dog)) + ")."},
        {Failure([] { ObjectGuard::CastNullableWithGuard<Dog>(static_cast<Animal*>(nullptr)); }), ""},
        {Failure([&] { EXPECT_EQ(ReadOnlyDictionaryGuard::GetValueWithGuard(prices, "axe"), 5); }), ""},
        {Failure([] { EnumGuard::ShouldBeDefined(Element::Ice); }), ""},
        {Failure([] { EnumGuard::ShouldBeDefined(static_cast<Element>(2)); }),
         "The value (" + TypeNameOf(typeid(Element)) + " : 2) should be defined."},
        {Failure([] { MemberGuard::Verify(false, "Post"); }),
         "The member \"Post\" should match the unspecified assertion ."},
        {Failure([] { Guard::Verify(false, [] { return "It holds because it must. Here."; }); }),
         "It holds because it must. Here."},
    };
    // All guards have already run while the table was built. This loop only compares, so one wrong
    // row does not hide the others.
    for (const auto& [said, expected] : cases) EXPECT_EQ(said, expected);
    // Only this piece of the message is fixed; what stands before it is left open.
    EXPECT_NE(Failure([&] {
                  ReadOnlyDictionaryGuard::ShouldContainKey(prices, "bow", "prices", "item");
              }).find("should contain key \"item\" (std::string : bow)."),
              std::string::npos);
}

TEST(Assertions, describe_a_task_by_its_state) {
    // The exception is stored and not thrown here. Describing the task must not throw it either;
    // only GetResult at the end does.
    const auto failed = Task<>::FromError(std::make_exception_ptr(std::out_of_range("x")));
    EXPECT_EQ(AssertBuild::TaskAssertion(failed, "load", "succeed"),
              "The task \"load\" (accepted " + TypeNameOf(typeid(Task<>)) +
                  " failed with exception std::out_of_range) should succeed");
    EXPECT_EQ(AssertBuild::Task(Task<>()), "The task (unspecified)");
    EXPECT_THROW(failed.GetResult(), std::out_of_range);
}

TEST(Names, are_split_into_lower_case_words) {
    // A digit starts a new word after a small letter (level_2) but not after a capital (a1), and a
    // capital after digits does not (12boss). UIScreen is cut before its last capital while aBCd
    // is not, so the two direct neighbours of a letter are not enough to decide; keep both rows
    // when changing the rule.
    for (const auto& [name, words] : std::map<std::string, std::string>{{"HeroSkin", "hero_skin"},
                                                                        {"UIScreen", "ui_screen"},
                                                                        {"Level2", "level_2"},
                                                                        {"Room12Boss", "room_12boss"},
                                                                        {"A1", "a1"},
                                                                        {"ABC", "abc"},
                                                                        {"aBcD", "a_bc_d"},
                                                                        {"aBCd", "a_bcd"},
                                                                        {"KingOfUndeadAura", "king_of_undead_aura"},
                                                                        {"Dungeon01", "dungeon_01"},
                                                                        {"", ""}})
        EXPECT_EQ(ToLowerWithUnderscores(name), words);
}

TEST(Texts, that_repeat_are_kept_once) {
    // This must come before the first Intern of the text, and no other code in the same process
    // may have interned it earlier.
    EXPECT_EQ(IsInterned("a rare herb"), nullptr);
    const std::string& kept = Intern("a rare herb");
    // Addresses are compared and not contents, which shows that an equal text leads to the string
    // already kept.
    EXPECT_EQ(&Intern(Copy("a rare herb")), &kept);
    EXPECT_EQ(IsInterned("a rare herb"), &kept);
    EXPECT_TRUE(IsNullOrEmpty(std::optional<std::string>()) && IsNullOrEmpty(std::optional(std::string())));
}

}   // namespace
}   // namespace base
