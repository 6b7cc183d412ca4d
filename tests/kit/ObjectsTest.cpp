/*
 * Checks the helpers that decide when an object is made, used again or ended: a pool, several lazy
 * holders and a session with modules. Identity is tested by comparing addresses, and calls are
 * counted or logged. The session test depends on its order, since a module is treated differently
 * before and after the session has started.
 */
#include <gtest/gtest.h>

#include <thread>

#include "base/checks/AssertionException.h"
#include "kit/objects/Lazy.h"
#include "kit/objects/ObjectPool.h"
#include "kit/objects/Session.h"

namespace base {
namespace {

TEST(ObjectPool, hands_out_the_object_that_came_back_last) {
    ObjectPool<std::string> pool([](std::string& text) { text.clear(); });
    const std::string* first = nullptr;
    {
        auto a = pool.RentFixed();
        auto b = pool.RentFixed();
        first = &a.Value();
        a.Value() = "used";
        // b goes back first and a at the end of the block, so a is the next to be handed out. The
        // second Dispose must do nothing, or b would lie in the pool twice.
        b.Dispose();
        b.Dispose();
    }
    const auto again = pool.Rent();
    EXPECT_EQ(again.get(), first);
    // The action given to the pool has cleared "used" before the next user sees the string.
    EXPECT_TRUE(again->empty());
    // Both rentals live until the end of the expression, so they must be two objects.
    EXPECT_NE(pool.Rent(), pool.Rent());
}

TEST(Lazy, makes_its_object_on_the_first_read) {
    int made = 0;
    LazyValue<int> lazy([&] { return std::make_unique<int>(++made); });
    EXPECT_FALSE(lazy.HasValue());
    EXPECT_EQ(&lazy.Value(), &lazy.Value());
    EXPECT_EQ(made, 1);

    // A maker that returns null is noticed on the first read, a missing maker already in the
    // constructor.
    LazyValue<int> empty([]() -> std::unique_ptr<int> { return nullptr; });
    EXPECT_THROW(empty.Value(), AssertionException);
    EXPECT_THROW(LazyValue<int>{nullptr}, AssertionException);
}

TEST(Lazy, gives_one_object_to_readers_that_race) {
    std::atomic<int> inside = 0;
    ConcurrentLazy<int> lazy([&] {
        // Each maker waits for the other, so two objects really are made. One is kept, and both
        // readers must get that one.
        ++inside;
        while (inside < 2) std::this_thread::yield();   // both threads are making one
        return std::make_unique<int>(0);
    });
    int* seen = nullptr;
    std::thread other([&] { seen = &lazy.Value(); });
    int* mine = &lazy.Value();
    other.join();
    EXPECT_EQ(seen, mine);
}

TEST(Lazy, may_be_given_taken_away_and_made_from_an_input) {
    LazyByDefault<std::string> name;
    EXPECT_EQ(name.OptValue, nullptr);
    name.Value() = "Ysolde";
    // Setting the pointer to null drops the value, and the next read makes a fresh default one.
    name.OptValue = nullptr;
    EXPECT_EQ(name.Value(), "");

    const auto twice = [](int number) { return std::make_unique<int>(2 * number); };
    std::unique_ptr<int> plain;
    EXPECT_EQ(LazyUtils::EnsureInited(plain, 3, twice), 6);
    std::atomic<int*> shared = nullptr;
    // Fills an empty pointer with 2 * 3 = 6. The atomic holds a plain pointer that the caller
    // owns, hence the delete at the end.
    EXPECT_EQ(LazyUtils::EnsureInitedConcurrent(shared, 3, twice), 6);
    // The pointer is already set, so no default object is made and the same one comes back.
    EXPECT_EQ(&LazyUtils::EnsureInitedByDefaultConcurrent(shared), shared.load());
    delete shared.load();
}

// Writes + and its letter when started and - and its letter when ended, into a log shared by the
// modules, so their order can be read.
struct Module : ISessionModule {
    Module(std::string& log, char name) : _log(log), _name(name) {}
    void Init() override { _log += std::string("+") + _name; }
    void DeInit() override { _log += std::string("-") + _name; }
    bool Inited() const override { return true; }
    std::string& _log;
    char _name;
};
struct PlainSession : Session {
    bool Inited() const override { return true; }
};

TEST(Session, starts_a_module_that_joins_late_and_ends_one_that_leaves) {
    std::string log;
    Module early(log, 'a'), late(log, 'b');
    PlainSession session;
    // The session has not started, so joining starts nothing yet; InitModules does it.
    session.AddModule(Ref<ISessionModule>(early));
    EXPECT_EQ(log, "");
    session.InitModules();
    // The session is running, so this module is started as it joins, and the other is ended as it
    // leaves.
    session.AddModule(Ref<ISessionModule>(late));
    session.RemoveModule(Ref<ISessionModule>(early));
    EXPECT_THROW(session.RemoveModule(Ref<ISessionModule>(early)), std::invalid_argument);
    // Only the late module is left to be ended; one that has left must not be ended twice.
    session.DeInitModules();
    EXPECT_EQ(log, "+a+b-a-b");
}

}   // namespace
}   // namespace base
