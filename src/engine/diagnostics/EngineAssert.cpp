/*
 * Sends failed checks to the log, with the path of the scene object if one is given, and raises
 * for the strong ones.
 */
#include "engine/diagnostics/EngineAssert.h"

#include "base/checks/Assert.h"
#include "base/log/EngineLog.h"
#include "engine/game/SceneBehaviourExtensions.h"

namespace engine {
namespace {

std::string WithPlace(std::string_view message, const platform::SceneObject* context) {
    return std::string(message) + (context ? " (" + SceneBehaviourExtensions::GetPath(*context) + ")" : "");
}

}   // namespace

void Assert::Throw(std::string_view message, const platform::SceneObject* context) {
    EngineLog::Write(LogLevel::Assert, WithPlace(message, context));
}

void Assert::Fail(std::string_view message, const platform::SceneObject* context) {
    const auto failure = std::make_exception_ptr(AssertException(WithPlace(message, context)));
    // Logged before it is raised, so the failure is on record even if a caller catches it. Both
    // use the same exception object.
    EngineLog::Exception(failure);
    std::rethrow_exception(failure);
}

bool IsAlive(const platform::SceneObject* object) noexcept { return object && !object->IsDestroyed(); }

}   // namespace engine
