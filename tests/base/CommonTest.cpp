/*
 * Checks the rules of order and failure that the basic collections, events and singletons keep.
 * The collection tests look at enumeration order, stable addresses and duplicate keys; the event
 * tests look at what a pass calls when handlers change, throw or come from other threads. The
 * singleton tests share Counted, whose static counters outlive a test and so are set before they
 * are relied on.
 */
#include <gtest/gtest.h>

#include <thread>

#include "base/Collections.h"
#include "base/log/ActionNative.h"
#include "base/objects/Singleton.h"

namespace base {
namespace {

// Joins the keys in enumeration order, so with one-letter keys a whole order can be compared as
// one string.
std::string Keys(const ZKDictionary<std::string, int>& dictionary) {
    std::string keys;
    for (const auto& [key, value] : dictionary) keys += key;
    return keys;
}

TEST(Collections, a_dictionary_enumerates_in_the_order_of_adding) {
    ZKDictionary<std::string, int> dictionary{{"z", 1}, {"a", 2}, {"m", 3}};
    const int* address = dictionary.Find("m");
    // Setting an existing key keeps its place, while a key removed and added again goes to the
    // end: z, a, m becomes z, m, a. The value of m does not move in memory meanwhile, so the
    // pointer from Find stays good.
    dictionary.Set("z", 9);
    EXPECT_TRUE(dictionary.Remove("a"));
    EXPECT_FALSE(dictionary.Remove("a"));
    dictionary.Add("a", 4);
    EXPECT_EQ(Keys(dictionary), "zma");
    EXPECT_EQ(dictionary.Find("m"), address);
    // A refused Add leaves the old value, 3, in place.
    EXPECT_THROW(dictionary.Add("m", 5), std::invalid_argument);
    EXPECT_EQ(dictionary.At("m"), 3);

    const ZKDictionary<std::string, int> copy = dictionary;
    ZKDictionary<std::string, int> moved = std::move(dictionary);
    moved.Set("m", 7);
    EXPECT_EQ(copy.At("m"), 3);
    EXPECT_EQ(Keys(moved), Keys(copy));
}

TEST(Collections, items_under_equal_keys_make_no_dictionary) {
    const ZKList<std::string> words{"axe", "bow", "staff"};
    const auto byFirst = ToZKDictionary(words, [](const std::string& word) { return word[0]; });
    EXPECT_EQ(byFirst.At('s'), "staff");
    // The lengths are 3, 3 and 5, so "axe" and "bow" clash.
    EXPECT_THROW(ToZKDictionary(words, &std::string::size), std::invalid_argument);
    // Serves as hash and as equality at once. The two must agree: words it calls equal have the
    // same length and therefore the same hash.
    struct ByLength {
        std::size_t operator()(const std::string& word) const { return word.size(); }
        bool operator()(const std::string& a, const std::string& b) const { return a.size() == b.size(); }
    };
    EXPECT_THROW(ToZKDictionary(words, std::identity(), std::identity(), ByLength()), std::invalid_argument);
    // GetRange takes a start and a count: 1 and 2 give "bow" and "staff". Below, 2 and 2 would
    // need a fourth word.
    EXPECT_EQ(words.GetRange(1, 2).ConvertAll([](const std::string& word) { return word.size(); }),
              (ZKList<std::size_t>{3, 5}));
    EXPECT_THROW(words.GetRange(2, 2), std::out_of_range);
}

TEST(ActionNative, a_pass_calls_the_handlers_that_stood_when_it_began) {
    ActionNative<int> event;
    std::string log;
    // Declared before the first handler, which captures both by reference and fills or removes
    // them during a pass.
    ActionSubscription second, late;
    const auto first = event.Subscribe([&](int value) {
        log += "a" + std::to_string(value);
        if (value > 0) return;
        // The outer pass writes a0, then this inner one writes a1 and b1, where the check above
        // stops further nesting. Back outside, b is removed before its turn and gets no b0, and c
        // joins too late for this pass. The log is a0a1b1.
        event.Invoke(1);   // a handler may raise its own event
        second.Remove();
        late = event.Subscribe([&](int) { log += "c"; });
    });
    second = event.Subscribe([&](int value) { log += "b" + std::to_string(value); });
    event.Invoke(0);
    EXPECT_EQ(log, "a0a1b1");
    event.Invoke(2);
    EXPECT_EQ(log, "a0a1b1a2c");
    const auto handlers = event.GetInvocationList();
    ASSERT_EQ(handlers.size(), 2u);
    // The list holds handlers that can be called directly; the second is c, since b has left.
    handlers[1](0);
    EXPECT_EQ(log, "a0a1b1a2cc");
}

TEST(ActionNative, a_failing_handler_ends_the_pass_and_not_the_event) {
    ActionNative<> event;
    EXPECT_FALSE(event.HasHandlers());
    event.Invoke();
    int calls = 0;
    auto failing = event.Subscribe([] { throw std::runtime_error("broken"); });
    const auto after = event.Subscribe([&] { ++calls; });
    // The exception passes out of Invoke to the caller, and handlers after the failing one are
    // skipped in that pass.
    EXPECT_THROW(event.Invoke(), std::runtime_error);
    EXPECT_EQ(calls, 0);
    failing.Remove();
    event.Invoke();
    EXPECT_EQ(calls, 1);
}

TEST(ActionNative, threads_may_raise_it_while_others_join_and_leave) {
    ActionNative<> event;
    std::atomic<int> calls = 0;
    const auto always = event.Subscribe([&] { ++calls; });
    std::thread raising([&] {
        for (int i = 0; i < 2000; ++i) event.Invoke();
    });
    // The returned subscription is dropped at once, so each handler leaves right after joining,
    // perhaps in the middle of a pass. Its captured text must live as long as a call may use it.
    for (int i = 0; i < 500; ++i)
        static_cast<void>(event.Subscribe([&calls, text = std::string(100, 'x')] { calls += 0; }));
    raising.join();
    // Exact, because the lasting handler runs once for each Invoke and the passing ones add 0.
    EXPECT_EQ(calls, 2000);
}

struct Counted : Singleton<Counted> {
    static inline std::atomic<int> Made = 0;
    static inline int InitsToFail = 0;
    Counted() { ++Made; }
    // Ready is set last, after a pause, so a thread that got the object before Init had finished
    // would see false and lower the sum in the test below.
    void Init() override {
        if (InitsToFail-- > 0) throw std::runtime_error("no disk");
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        Ready = true;
    }
    bool Ready = false;
};

TEST(Singleton, is_made_once_for_all_threads_and_again_after_it_was_freed) {
    Counted::InitsToFail = 1;
    EXPECT_THROW(Counted::Instance(), std::runtime_error);
    EXPECT_EQ(Counted::TryInstance(), nullptr);
    // The failed attempt has already run the constructor once, so the count starts anew.
    Counted::Made = 0;
    std::atomic<int> ready = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) threads.emplace_back([&] { ready += Counted::Instance().Ready; });
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(ready, 4);
    EXPECT_EQ(Counted::Made, 1);
    Counted::FreeInstance();
    EXPECT_EQ(Counted::TryInstance(), nullptr);
    EXPECT_TRUE(Counted::Instance().Ready);
    EXPECT_EQ(Counted::Made, 2);
    Counted other;
    Counted::SetInstance(&other);
    EXPECT_NE(&Counted::Instance(), &other) << "it makes its own";
    Counted::SetInstance(nullptr);
    EXPECT_EQ(Counted::TryInstance(), nullptr);
}

TEST(SingletonManual, says_in_the_log_who_it_is) {
    std::string heard;
    // Must be kept in a variable: the handler stays subscribed only as long as this object lives.
    const auto listening =
        Logger::EventLog().Subscribe([&](LogType, std::string_view layer, const LogMessage& message) {
            heard += std::string(layer) + message.Text;
        });
    SingletonManual<Counted>::Log(": set");
    EXPECT_EQ(heard, "Singleton.base::(anonymous namespace)::Counted: set");
}

}   // namespace
}   // namespace base
