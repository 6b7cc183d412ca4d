#include "base/checks/AssertBuild.h"

#include <boost/core/demangle.hpp>

#include "base/tasks/Task.h"

namespace base {
namespace {

std::string Quoted(std::string_view text) { return '"' + std::string(text) + '"'; }

std::string NameOfFailure(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        return TypeNameOf(typeid(known));
    } catch (...) {
        return "unknown";
    }
}

std::string TextOf(TaskStatus status, const std::exception_ptr& error) {
    switch (status) {
        case TaskStatus::Running:
            return "non-completed";
        case TaskStatus::Cancelled:
            return "canceled";
        case TaskStatus::Failed:
            return "failed with exception " + NameOfFailure(error);
        case TaskStatus::Succeeded:
            break;
    }
    return "succeeded";
}

}   // namespace

std::string TypeNameOf(const std::type_info& type) {
    // The library's own spelling of a text is three lines long.
    if (type == typeid(std::string)) return "std::string";
    return boost::core::demangle(type.name());
}

std::string AssertBuild::Value(const ShownValue& value, std::string_view valueName) {
    std::string part;
    if (!valueName.empty()) part = Quoted(valueName) + " ";
    part += "(" + value.Type;
    if (!value.Type.empty()) {
        if (value.Text == value.Type) return part + ")";
        part += " : ";
    }
    return part + value.Text.value_or("null") + ")";
}

std::string AssertBuild::Should(std::string_view should) {
    return "should " + std::string(should.empty() ? "match the unspecified assertion " : should);
}

std::string AssertBuild::ValueAssertion(const ShownValue& value, std::string_view valueName, std::string_view should) {
    return "The value " + Value(value, valueName) + " " + Should(should);
}

std::string AssertBuild::Member(std::string_view memberName) {
    return memberName.empty() ? std::string() : Quoted(memberName);
}

std::string AssertBuild::MemberAssertion(std::string_view memberName, std::string_view should) {
    return "The member " + Member(memberName) + " " + Should(should);
}

std::string AssertBuild::ShouldWith(std::string_view should) {
    return "should " + std::string(should.empty() ? "match the unspecified assertion with" : should);
}

std::string AssertBuild::TwoValuesAssertion(const ShownValue& value, std::string_view valueName,
                                            std::string_view should, const ShownValue& secondValue,
                                            std::string_view secondValueName) {
    return "The value " + Value(value, valueName) + " " + ShouldWith(should) + " " +
           Value(secondValue, secondValueName);
}

std::string AssertBuild::TaskPart(std::string_view type, TaskStatus status, const std::exception_ptr& error,
                                  std::string_view taskName) {
    std::string part = "The task";
    if (!taskName.empty()) part += " " + Quoted(taskName);
    if (type.empty()) return part + " (unspecified)";
    return part + " (accepted " + std::string(type) + " " + TextOf(status, error) + ")";
}

std::string AssertBuild::Location(std::string_view memberName, std::string_view filePath, int lineNumber) {
    std::string location(memberName);
    if (filePath.empty()) return location;
    if (!location.empty()) location += " ";
    location.append("in ").append(filePath);
    if (lineNumber >= 0) location += ":" + std::to_string(lineNumber);
    return location;
}

std::string AssertBuild::InvocationLocationInfo(std::string_view memberName, std::string_view filePath,
                                                int lineNumber) {
    return "Invoked at " + Location(memberName, filePath, lineNumber);
}

std::string AssertBuild::InvocationLocationInfo(const std::source_location& where) {
    return InvocationLocationInfo(where.function_name(), where.file_name(), static_cast<int>(where.line()));
}

}   // namespace base
