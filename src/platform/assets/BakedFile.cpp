/*
 * Keeps baked bytes in one block behind a note: mark, version, hash of the sources, their names
 * and the size of the bytes. The constructor builds the block and Read takes it apart in the same
 * order, so the two must change together. Load then judges the sources by their file times, which
 * is quick, while Refresh hashes their contents and renews the baked file's time if nothing has
 * changed.
 */
#include "platform/assets/BakedFile.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log/EngineLog.h"
#include "base/storage/SafeFile.h"
#include "platform/assets/Bytes.h"
#include "platform/assets/TextLines.h"

namespace platform {
namespace fs = std::filesystem;

static constexpr std::uint32_t kMark = 0x454b4142;   // "BAKE"

/// 64 bits are plenty to tell the versions of a few hundred texts apart (FNV-1a).
static void AddToHash(std::uint64_t& hash, std::string_view bytes) noexcept {
    // The cast matters where char is signed: 0x80 would otherwise be widened to a negative number
    // and flip the upper bits of the hash too.
    for (const char byte : bytes) hash = (hash ^ static_cast<unsigned char>(byte)) * 1099511628211u;
}

/// A source that is gone counts as an empty one, so that its end is noticed.
static std::uint64_t HashOf(const ContentPaths& paths, const std::vector<std::string>& sources) {
    std::uint64_t hash = 14695981039346656037u;
    for (const std::string& source : sources) {
        const fs::path file = paths.Content / source;
        // The name goes in as well, so renaming a source changes the hash even if its text stays
        // the same.
        AddToHash(hash, source);
        if (fs::exists(file)) AddToHash(hash, ReadWholeFile(file, source));
    }
    return hash;
}

// _sources is declared before _sourcesHash and so is filled first; the hash is taken from the
// member, as the parameter has been moved from.
BakedFile::BakedFile(std::uint32_t version, std::vector<std::string> sources, std::string_view bytes,
                     const ContentPaths& paths)
    : _sources(std::move(sources)), _sourcesHash(HashOf(paths, _sources)) {
    ByteWriter out;
    out.Put(kMark);
    out.Put(version);
    out.Put(_sourcesHash);
    out.Put(static_cast<std::uint32_t>(_sources.size()));
    for (const std::string& source : _sources) out.Put(std::string_view(source));
    out.Put(static_cast<std::uint32_t>(bytes.size()));
    // Taken before the bytes are appended, so it is the length of the note and the place where
    // Bytes() begins.
    _begin = out.Bytes.size();
    _all = std::move(out.Bytes);
    _all += bytes;
}

std::optional<BakedFile> BakedFile::Read(const ContentPaths& paths, std::string_view name, std::uint32_t version) {
    const fs::path file = paths.Baked / name;
    if (!fs::exists(file)) return {};
    BakedFile baked;
    baked._all = ReadWholeFile(file, file.string());
    try {
        ByteReader in(baked._all);
        // Another mark or version is no damage, so it ends without a warning.
        if (in.Take<std::uint32_t>() != kMark || in.Take<std::uint32_t>() != version) return {};
        baked._sourcesHash = in.Take<std::uint64_t>();
        // A damaged count cannot run on for long: each name takes at least the four bytes of its
        // size, and the reader throws at the end of the block.
        for (auto left = in.Take<std::uint32_t>(); left; left--) baked._sources.push_back(in.TakeText());
        const auto size = in.Take<std::uint32_t>();
        // The bytes must fill the rest exactly; both a cut file and one with something behind it
        // are refused.
        if (size != in.Left()) throw std::out_of_range("its size is wrong");
        baked._begin = baked._all.size() - size;
    } catch (const std::out_of_range& fault) {
        base::EngineLog::Warning(
            fmt::format("{}: this baked file is damaged ({}) and not used", file.string(), fault.what()));
        return {};
    }
    return baked;
}

std::optional<BakedFile> BakedFile::Load(const ContentPaths& paths, std::string_view name, std::uint32_t version) {
    auto baked = Read(paths, name, version);
    if (!baked) return {};
    const auto made = fs::last_write_time(paths.Baked / name);
    const bool outdated = std::ranges::any_of(baked->_sources, [&](const std::string& source) {
        const fs::path file = paths.Content / source;
        std::error_code missing;
        const auto written = fs::last_write_time(file, missing);
        // A missing source makes the file outdated only if its folder is still there, which means
        // that it was removed. Without the folder the sources were not installed at all, and the
        // baked file stands.
        return missing ? fs::exists(file.parent_path()) : written > made;
    });
    if (outdated) return {};
    return baked;
}

bool BakedFile::Refresh(const ContentPaths& paths, std::string_view name, std::uint32_t version) {
    const auto baked = Read(paths, name, version);
    if (!baked || baked->_sourcesHash != HashOf(paths, baked->_sources)) return false;
    // The contents are the same but Load refuses the file, so its time is moved to now, past that
    // of sources written since.
    if (!Load(paths, name, version)) fs::last_write_time(paths.Baked / name, fs::file_time_type::clock::now());
    return true;
}

void BakedFile::Save(const ContentPaths& paths, std::string_view name) const {
    // Note and bytes go out as one block, so they cannot come from different bakes.
    base::WriteFileSafely(paths.Baked / name, _all);
}

}   // namespace platform
