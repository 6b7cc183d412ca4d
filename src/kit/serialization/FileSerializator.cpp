#include "kit/serialization/FileSerializator.h"

namespace base::detail {

std::optional<std::size_t> FindType(const StoredName& stored, std::span<const StoredName> known) {
    const auto find = [&](auto matches) -> std::optional<std::size_t> {
        const auto found = std::ranges::find_if(known, matches);
        return found == known.end() ? std::nullopt : std::optional(static_cast<std::size_t>(found - known.begin()));
    };
    if (const auto exact = find([&](const StoredName& name) { return name == stored; })) return exact;
    const std::string type(stored.Type);
    Logger::LogWarning("Type '" + type + "' from assembly '" + std::string(stored.Module) +
                       "' not found! Start searching in all assemblies...");
    const auto moved = find([&](const StoredName& name) { return name.Type == stored.Type; });
    if (!moved) Logger::LogWarning("Unknown serialized type " + type);
    return moved;
}

void WarnOfDifferentTypes(std::string_view destination, std::string_view inFile) {
    Logger::LogWarning("Type of destination object '" + std::string(destination) + "' and type in file '" +
                       std::string(inFile) + "' are different!");
}

std::string UnknownKind(std::int32_t kind) { return "Unknown serializator type " + std::to_string(kind); }

}   // namespace base::detail
