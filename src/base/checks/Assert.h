#pragma once
#include <concepts>
#include <stdexcept>
#include <string>
#include <string_view>

namespace base {

/// Raised by `Assert::TestStrong`.
class AssertException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Plain assertions: `Test` and `Throw` log and go on, `TestStrong` raises. A message given as a function is made only
/// when the condition is false.
class Assert {
public:
    /// Runs the action and nothing else: a check that is made of others.
    template <std::invocable Action>
    static void Test(Action action) {
        action();
    }
    static void Test(bool comparison, std::string_view message = "ASSERTED!") {
        if (!comparison) Throw(message);
    }
    template <std::invocable MessageFunc>
    static void Test(bool comparison, MessageFunc messageFunc) {
        if (!comparison) Throw(messageFunc());
    }
    static void TestStrong(bool comparison, std::string_view message = "ASSERTED!") {
        if (!comparison) throw AssertException(std::string(message));
    }
    template <std::invocable MessageFunc>
    static void TestStrong(bool comparison, MessageFunc messageFunc) {
        if (!comparison) throw AssertException(messageFunc());
    }
    /// Logs an assertion. Despite its name it raises nothing: callers go on.
    static void Throw(std::string_view message);
};

}   // namespace base
