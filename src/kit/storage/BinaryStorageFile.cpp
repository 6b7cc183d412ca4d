#include "kit/storage/BinaryStorageFile.h"

#include <fstream>
#include <stdexcept>

#include "base/checks/Assert.h"
#include "base/storage/SafeFile.h"

namespace base {
namespace fs = std::filesystem;
namespace {

bool TryWrite(const fs::path& file, const Bytes& data, std::string_view failure) {
    try {
        WriteFileSafely(file, {reinterpret_cast<const char*>(data.data()), data.size()});
        return true;
    } catch (const std::exception& error) {
        Assert::Throw(std::string(failure) + error.what());
        return false;
    }
}

std::optional<Bytes> TryRead(const fs::path& file, std::string_view failure) {
    try {
        Bytes data(fs::file_size(file));
        std::ifstream in(file, std::ios::binary);
        in.read(reinterpret_cast<char*>(data.data()), static_cast<std::streamsize>(data.size()));
        if (!in) throw std::runtime_error(file.string() + " cannot be read");
        return data;
    } catch (const std::exception& error) {
        Assert::Throw(std::string(failure) + error.what());
        return {};
    }
}

}   // namespace

bool BinaryStorageFile::IsAvailable() { return fs::exists(m_path) || fs::exists(m_pathBack); }

bool BinaryStorageFile::Load() {
    _readsBackup = false;
    if (BinaryStorageBase::Load()) return true;
    if (_readsBackup || !fs::exists(m_pathBack)) return false;
    _readsBackup = true;   // the first file could be read, but not understood
    return BinaryStorageBase::Load();
}

void BinaryStorageFile::Clear() {
    BinaryStorageBase::Clear();
    fs::remove(m_path);
    fs::remove(m_pathBack);
}

bool BinaryStorageFile::SaveBytes(const Bytes& data) {
    const bool isWritten = TryWrite(m_path, data, "Error while saving progress! ");
    return TryWrite(m_pathBack, data, "Error while saving progress in back-up file! ") || isWritten;
}

std::optional<Bytes> BinaryStorageFile::LoadBytes() {
    if (!_readsBackup && fs::exists(m_path)) {
        if (auto data = TryRead(m_path, "Error while loading progress! ")) return data;
    }
    _readsBackup = true;
    if (!fs::exists(m_pathBack)) return {};
    return TryRead(m_pathBack, "Error while loading from back-up progress! ");
}

}   // namespace base
