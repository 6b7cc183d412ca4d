#pragma once
#include <filesystem>
#include <string_view>

namespace base {

/// Puts a finished file into the place of another. Whoever reads, at whatever moment the machine stops, finds the old
/// file or the new one. Raises an error when the disk refuses; the old file then stands.
void ReplaceFile(const std::filesystem::path& finished, const std::filesystem::path& file);

/// Writes a whole file in that way, and makes its folder if there is none.
void WriteFileSafely(const std::filesystem::path& file, std::string_view content);

}   // namespace base
