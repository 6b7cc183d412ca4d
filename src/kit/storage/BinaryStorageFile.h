#pragma once
#include <filesystem>

#include "base/storage/BinaryStorageBase.h"

namespace base {

/// A store in a file, with a backup beside it that bears the same name and "back". Each is replaced whole, and what
/// cannot be read in the first is read from the second.
class BinaryStorageFile final : public BinaryStorageBase {
public:
    /// Touches no file.
    explicit BinaryStorageFile(const std::filesystem::path& savePath)
        : m_path(savePath), m_pathBack(savePath.string() + "back") {}

    bool IsAvailable() override;
    using BinaryStorageBase::Load;
    bool Load() override;
    /// Removes both files too.
    void Clear() override;

protected:
    /// True when one of the two was written.
    bool SaveBytes(const Bytes& data) override;
    std::optional<Bytes> LoadBytes() override;

private:
    std::filesystem::path m_path, m_pathBack;
    bool _readsBackup = false;
};

}   // namespace base
