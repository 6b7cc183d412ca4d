#pragma once
#include <concepts>
#include <string_view>

#include "engine/Fwd.h"

namespace platform {
class SceneObject;
}

namespace engine {

/// Contract checks that name the scene object they are about. `Test` and `Throw` log and go on; `TestStrong` logs,
/// which ends the game, and raises. A message given as a function is made only when the condition is false.
class Assert {
public:
    template <std::invocable Check>
    static void Test(Check check) {
        check();
    }
    static void Test(bool comparison, const platform::SceneObject* context) { Test(comparison, kMessage, context); }
    static void Test(bool comparison, std::string_view message, const platform::SceneObject* context) {
        if (!comparison) Throw(message, context);
    }
    template <std::invocable MessageFunc>
    static void Test(bool comparison, MessageFunc messageFunc, const platform::SceneObject* context) {
        if (!comparison) Throw(messageFunc(), context);
    }
    static void TestStrong(bool comparison, std::string_view message, const platform::SceneObject* context) {
        if (!comparison) Fail(message, context);
    }
    template <std::invocable MessageFunc>
    static void TestStrong(bool comparison, MessageFunc messageFunc, const platform::SceneObject* context) {
        if (!comparison) Fail(messageFunc(), context);
    }
    static void TestStrong(bool comparison, const platform::SceneObject* context) {
        TestStrong(comparison, kMessage, context);
    }
    static void Throw(std::string_view message, const platform::SceneObject* context);

private:
    static constexpr std::string_view kMessage = "ASSERTED!";
    [[noreturn]] static void Fail(std::string_view message, const platform::SceneObject* context);
};

/// There is such an object, and it has not been destroyed.
bool IsAlive(const platform::SceneObject* object) noexcept;

}   // namespace engine
