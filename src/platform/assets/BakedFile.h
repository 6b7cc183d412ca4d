#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/assets/ContentPaths.h"

namespace platform {

/// The result of slow work on authored files, made when the program is built (tools/bake) and kept with a note of what
/// it was made from, so that it is never used when it is out of date.
class BakedFile {
public:
    /// `version` belongs to the code that made the bytes: raise it there when it would make others from the same files.
    /// `sources` are relative to content/.
    BakedFile(std::uint32_t version, std::vector<std::string> sources, std::string_view bytes,
              const ContentPaths& paths);

    /// Empty if it is not there, damaged or of another version, or if one of its sources has been written since. Where
    /// there are no sources, as on a phone, it always stands. `name` is relative to the baked folder.
    static std::optional<BakedFile> Load(const ContentPaths& paths, std::string_view name, std::uint32_t version);

    /// The slower question of tools/bake: do the sources still say the same? If so, Load will take it from now on even
    /// if they have been written since.
    static bool Refresh(const ContentPaths& paths, std::string_view name, std::uint32_t version);

    /// Puts it into its place at once, so that nobody ever reads half a file.
    void Save(const ContentPaths& paths, std::string_view name) const;

    std::string_view Bytes() const noexcept { return std::string_view(_all).substr(_begin); }

private:
    BakedFile() = default;
    static std::optional<BakedFile> Read(const ContentPaths& paths, std::string_view name, std::uint32_t version);

    std::vector<std::string> _sources;
    std::uint64_t _sourcesHash = 0;
    std::string _all;   // the note and the bytes
    std::size_t _begin = 0;
};

}   // namespace platform
