#pragma once
// For .cpp files that include "base/Json.h".
#include "base/JsonFwd.h"
#include "platform/assets/TextLines.h"

namespace platform {

/// How faults name a file of content/: "config/Dialogs.json".
inline std::string ShownName(const std::filesystem::path& file) {
    return (file.parent_path().filename() / file.filename()).generic_string();
}

/// A table or configuration of content/ as its type. Whatever does not fit it raises a `base::JsonError`.
template <class T>
T ReadRecords(const std::filesystem::path& file) {
    const std::string shown = ShownName(file);
    return base::ReadAuthoredJson<T>(ReadWholeFile(file, shown), shown);
}

}   // namespace platform
