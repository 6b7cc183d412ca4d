#pragma once
#include <concepts>
#include <exception>
#include <optional>
#include <source_location>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

namespace base {
enum class TaskStatus;
}

namespace base {

/// The full name of a type, its namespace included.
std::string TypeNameOf(const std::type_info& type);

/// What an assertion shows of a value: the name of its type and its text. A value without a text reads "null"; one
/// whose text would only repeat its type is shown as the type alone.
struct ShownValue {
    std::string Type;
    std::optional<std::string> Text;

    template <class T>
    static ShownValue Of(const T& value);
    template <class T>
    static ShownValue Null() {
        return {TypeNameOf(typeid(T)), std::nullopt};
    }
};

/// The sentences of broken contracts: "The value ... should be positive". An empty name or predicate counts as none.
class AssertBuild {
public:
    static std::string Value(const ShownValue& value, std::string_view valueName = {});
    static std::string Should(std::string_view should = {});
    static std::string ValueAssertion(const ShownValue& value, std::string_view valueName, std::string_view should);

    static std::string Member(std::string_view memberName);
    static std::string MemberAssertion(std::string_view memberName, std::string_view should = {});

    static std::string ShouldWith(std::string_view should = {});
    static std::string TwoValuesAssertion(const ShownValue& value, std::string_view valueName, std::string_view should,
                                          const ShownValue& secondValue, std::string_view secondValueName = {});

    template <class T>
    static std::string Task(const T& task, std::string_view taskName = {}) {
        if (!task) return TaskPart({}, {}, nullptr, taskName);
        return TaskPart(TypeNameOf(typeid(T)), task.Status(), task.Error(), taskName);
    }
    template <class T>
    static std::string TaskAssertion(const T& task, std::string_view taskName = {}, std::string_view should = {}) {
        return Task(task, taskName) + " " + Should(should);
    }

    /// A line below 0 is left out, and so is the line when there is no file.
    static std::string Location(std::string_view memberName, std::string_view filePath = {}, int lineNumber = 0);
    static std::string InvocationLocationInfo(std::string_view memberName, std::string_view filePath, int lineNumber);
    static std::string InvocationLocationInfo(const std::source_location& where = std::source_location::current());

private:
    static std::string TaskPart(std::string_view type, base::TaskStatus status, const std::exception_ptr& error,
                                std::string_view taskName);
};

template <class T>
ShownValue ShownValue::Of(const T& value) {
    if constexpr (std::same_as<T, bool>) {
        return {"bool", value ? "True" : "False"};
    } else if constexpr (std::convertible_to<const T&, std::string_view> && !std::is_null_pointer_v<T>) {
        return {"std::string", std::string(std::string_view(value))};
    } else if constexpr (std::is_arithmetic_v<T>) {
        return {TypeNameOf(typeid(T)), std::to_string(value)};
    } else if constexpr (std::is_enum_v<T>) {
        return {TypeNameOf(typeid(T)), std::to_string(static_cast<std::underlying_type_t<T>>(value))};
    } else if constexpr (std::same_as<T, std::type_info>) {
        return {"type", TypeNameOf(value)};
    } else {
        const std::string type = TypeNameOf(typeid(value));
        return {type, type};
    }
}

}   // namespace base
