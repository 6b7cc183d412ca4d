/*
 * Turns failed checks into log entries or exceptions. The log functions join their texts into the
 * same message that an exception would show, while `FailValue` and `FailValues` build a sentence
 * through `AssertBuild` and end in `Fail`, which throws.
 */
#include "base/checks/Guards.h"

#include "base/checks/AssertionException.h"
#include "base/log/Logger.h"

namespace base {

void Guard::LogWarning(std::string_view assertion, std::string_view because, std::string_view additionalInfo,
                       std::string_view layer) {
    Logger::LogWarning(layer, AssertionException::ConstructMessage(assertion, because, additionalInfo));
}

void Guard::LogError(std::string_view assertion, std::string_view because, std::string_view additionalInfo,
                     std::string_view layer) {
    Logger::LogError(layer, AssertionException::ConstructMessage(assertion, because, additionalInfo));
}

// A message with text is logged as it stands; an empty one becomes "The unspecified assertion
// should be true."
void Guard::WarnWith(const std::string& message, std::string_view layer) {
    Logger::LogWarning(layer, message.empty() ? AssertionException::ConstructMessage() : message);
}

// The exception outlives the caller's texts, so it gets copies of its own.
void Guard::Fail(std::string_view assertion, std::string_view because, std::string_view additionalInfo) {
    throw AssertionException(std::string(assertion), std::string(because), std::string(additionalInfo));
}

// Takes the message apart, so a handler can read the reason apart from the assertion.
void Guard::FailWith(const std::string& message) { throw AssertionException::FromMessage(message); }

void Guard::FailValue(const ShownValue& value, std::string_view valueName, std::string_view should,
                      std::string_view because) {
    Fail(AssertBuild::ValueAssertion(value, valueName, should), because);
}

void Guard::FailValues(const ShownValue& value, std::string_view valueName, std::string_view should,
                       const ShownValue& other, std::string_view otherName, std::string_view because) {
    Fail(AssertBuild::TwoValuesAssertion(value, valueName, should, other, otherName), because);
}

}   // namespace base
