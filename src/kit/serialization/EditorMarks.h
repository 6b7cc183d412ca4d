#pragma once
// Marks by which a class tells an editor how to show its members. The program itself reads none of them.
#include <cstdint>
#include <string_view>

namespace base {

/// How an editor shows a member.
struct ShownInEditor {
    /// Where. Flags.
    enum class ShowType : std::uint8_t {
        None = 0,
        ShowInspector = 1,
        ZKCoreSerialization = 2,
        EngineSerialization = 4,
        ZKCoreDBSerialization = 8,
        All = 15
    };

    std::string_view FieldName, ToolTip;
    bool ReadOnly = false;
    bool StaticArraySize = false;   // the length of a list cannot be edited
    ShowType ShowInspectorType = ShowType::ShowInspector;
};

constexpr ShownInEditor::ShowType AddFlag(ShownInEditor::ShowType t, ShownInEditor::ShowType flag) {
    return static_cast<ShownInEditor::ShowType>(static_cast<int>(t) | static_cast<int>(flag));
}
constexpr bool HasFlag(ShownInEditor::ShowType t, ShownInEditor::ShowType flag) { return AddFlag(t, flag) == t; }
constexpr bool HasAny(ShownInEditor::ShowType t, ShownInEditor::ShowType flag) {
    return (static_cast<int>(t) & static_cast<int>(flag)) != 0;
}
constexpr bool HasShowInspector(ShownInEditor::ShowType t) {
    return HasFlag(t, ShownInEditor::ShowType::ShowInspector);
}
constexpr bool HasZKCoreSerialization(ShownInEditor::ShowType t) {
    return HasFlag(t, ShownInEditor::ShowType::ZKCoreSerialization);
}
constexpr bool HasEngineSerialization(ShownInEditor::ShowType t) {
    return HasFlag(t, ShownInEditor::ShowType::EngineSerialization);
}
constexpr bool HasZKCoreDBSerialization(ShownInEditor::ShowType t) {
    return HasFlag(t, ShownInEditor::ShowType::ZKCoreDBSerialization);
}

/// A member that no editor shows.
struct HiddenInEditor {};

/// The base of an editor's own marks.
class PropertyAttribute {
protected:
    PropertyAttribute() = default;
};

/// A record of the balance that an editor may offer.
class IBalanceDesc {
public:
    virtual ~IBalanceDesc() = default;
};

}   // namespace base
