/*
 * Checks counters shared by the whole program by taking a snapshot, changing what is alive and
 * comparing the text of the report. Bat and Rat hold a Link as a member, so their own construction
 * and destruction moves the count of their type, without a call in the test. Since the counters
 * outlive a test, each test takes its own snapshot and measures differences from there.
 */
#include "base/objects/ObjectCounter.h"

#include "ErrorOf.h"
#include "base/Collections.h"

using namespace base;

namespace counted {
struct Bat {
    ObjectCounter::Link Counted{typeid(Bat)};
};
struct Rat {
    ObjectCounter::Link Counted{typeid(Rat)};
};
template <class T>
struct Pointer {};
ObjectCounter::PointerInfo MakePointer() { return ObjectCounter::IncPointer(Pointer<Bat>()); }
}   // namespace counted

using namespace counted;

TEST(ObjectCounter, says_what_has_come_and_gone_since_a_snapshot) {
    // Made before the snapshot, so the row for Rat starts at 1 and not at 0.
    const Rat early;
    ObjectCounter::DoSnapshot();
    {
        const std::vector<Bat> bats(3);
        // Copies count like new objects: 3 bats and 3 copies give the 6.
        const std::vector<Bat> copies = bats;
        const Rat second, third;
        EXPECT_EQ(ObjectCounter::CompareTypeWithSnapshot(true, -1),
                  "CompareTypeWithShapshot 2:\ncounted::Bat - [0, 6]\ncounted::Rat - [1, 3]\n");
        // The header still counts both changed types; the limit cuts only the rows.
        EXPECT_EQ(ObjectCounter::CompareTypeWithSnapshot(false, 0),   // one row all the same
                  "CompareTypeWithShapshot 2:\ncounted::Bat - [0, 6]\n");
    }
    EXPECT_EQ(ObjectCounter::CompareTypeWithSnapshot(true, -1), "CompareTypeWithShapshot 0:\n");
    EXPECT_THAT(ObjectCounter::ToStringType(false, -1), testing::HasSubstr("counted::Rat - 1\ncounted::Bat - 0\n"));
}

TEST(ObjectCounter, counts_handlers_by_name_and_pointers_by_their_maker) {
    ObjectCounter::DoSnapshot();
    const std::vector<std::string> wake = {"Bat::OnWake", "Bat::OnWake", "Rat::OnWake"}, others = {"Rat::OnWake"};
    ObjectCounter::IncMethodInfo(wake);
    // Takes back Rat::OnWake, the name in both lists. It returns to 0 and drops out of the report,
    // while Bat::OnWake stays at 2.
    ObjectCounter::DecMethodInfo(wake, others);
    ObjectCounter::DecMethodInfo("Bat::Never");
    EXPECT_EQ(ObjectCounter::CompareMethodWithSnapshot(false, -1),
              "CompareMethodWithShapshot 2:\nBat::OnWake - [0, 2]\nBat::Never - [0, -1]\n");

    const auto one = MakePointer();
    EXPECT_EQ(one, MakePointer());
    EXPECT_THAT(ObjectCounter::ComparePointerWithSnapshot(true, -1),
                testing::MatchesRegex("ComparePointerWithShapshot 1:\n.*MakePointer.*\\.counted::Bat - .0, 2.\n"));
    ObjectCounter::DecPointer(one);
    ObjectCounter::DecPointer(one);
    // The entry stays in the table at 0, otherwise at() would throw.
    EXPECT_EQ(ObjectCounter::GetPointerCounterCopy().at(one), 0);
    EXPECT_NE(ErrorOf([] { ObjectCounter::DecPointer({"nobody", typeid(int)}); }), "");
}

TEST(ObjectCounter, follows_collections_that_others_own) {
    auto grows = std::make_shared<std::vector<short>>(2), goes = std::make_shared<std::vector<short>>(5);
    const auto names = std::make_shared<ZKDictionary<short, char>>();
    const auto growing = ObjectCounter::AddWeakObject(grows), going = ObjectCounter::AddWeakObject(goes);
    ObjectCounter::DoSnapshot();
    const auto named = ObjectCounter::AddWeakObject(names);
    grows->resize(3);
    goes.reset();
    *names = {{1, 'a'}, {2, 'b'}, {3, 'c'}, {4, 'd'}};

    const auto compare = [](bool ignoreCreatedDestroyed) {
        return ObjectCounter::CompareCollectionsSizeWithSnapshot(ignoreCreatedDestroyed, false, -1);
    };
    // In a pair, -1 means that the collection was not there at that time. The rows run from the
    // largest growth, +5, down to the largest loss, -6.
    EXPECT_THAT(compare(false), testing::MatchesRegex(".* 3:\n.* - .-1, 4.\n.* - .2, 3.\n.* - .5, -1.\n"));
    EXPECT_THAT(compare(true), testing::MatchesRegex(".* 1:\n.* - .2, 3.\n"));
    // A dictionary counts under both its key and its value type: shorts were 2 + 5 and are now 3 +
    // 4.
    EXPECT_EQ(ObjectCounter::CompareTotalObjectCountInCollectionsWithSnapshot(true, -1),
              "CompareTotalObjectCountInCollectionsWithShapshot 1:\nchar - [0, 4]\n");   // 7 short ones then and now
    for (const auto& reference : {growing, going, named}) ObjectCounter::RemoveWeakObject(reference);
    // The vector still lives here, but once removed it is reported like one that has gone.
    EXPECT_THAT(compare(false), testing::HasSubstr("[2, -1]"));
}
