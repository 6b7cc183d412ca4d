#include "base/storage/SafeFile.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <fstream>
#include <stdexcept>
#include <system_error>

namespace base {
namespace fs = std::filesystem;
namespace {

/// Until then a file, or a name in a folder, may stand in the memory of the system only.
bool PutOnDisk(const fs::path& path) {
    const int handle = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return false;
    const bool isWritten = ::fsync(handle) == 0;
    ::close(handle);
    return isWritten;
}

}   // namespace

void ReplaceFile(const fs::path& finished, const fs::path& file) {
    if (!PutOnDisk(finished)) throw std::system_error(errno, std::generic_category(), finished.string());
    fs::rename(finished, file);
    PutOnDisk(file.has_parent_path() ? file.parent_path() : fs::path("."));   // some systems know no such thing
}

void WriteFileSafely(const fs::path& file, std::string_view content) {
    static std::atomic<int> count = 0;
    const fs::path beside = fmt::format("{}.{}-{}", file.string(), ::getpid(), count++);   // two may write at once
    if (file.has_parent_path()) fs::create_directories(file.parent_path());
    std::ofstream out(beside, std::ios::binary);
    out.write(content.data(), static_cast<std::streamsize>(content.size()));
    out.close();
    std::error_code ignored;
    if (!out) {
        fs::remove(beside, ignored);
        throw std::runtime_error(fmt::format("{}: it cannot be written; is the disk full?", file.string()));
    }
    try {
        ReplaceFile(beside, file);
    } catch (...) {
        fs::remove(beside, ignored);
        throw;
    }
}

}   // namespace base
