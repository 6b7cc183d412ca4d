#pragma once
#include <atomic>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/Object.h"
#include "base/threads/AsyncActionSynchronizationContext.h"
#include "platform/preferences/PreferencesFile.h"

namespace platform {

/// Small values that survive the end of the program, by key. The whole game is among them, as one long text.
///
/// Reading and writing work on memory; a flush puts all changes on the disk together or not at all, whatever happens to
/// the machine meanwhile. A damaged file is kept beside the new one as "<name>.damaged-1", -2 ..., and whatever can
/// still be read of it is taken over. What could not be written is tried again with the next flush and at the end.
class Preferences final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    /// Where nothing can be written, one error in the log says so, and the values live in memory only; an empty path
    /// asks for that. Raises an error if a sound file cannot be read now, since going on without it would end in
    /// overwriting it, and if another program has it in use; a `NoRoomError` if the disk is the reason.
    explicit Preferences(std::filesystem::path file);
    ~Preferences() override;

    /// A missing key, or one that holds another type, gives the default.
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetText(std::string_view key, std::string_view otherwise = "") const;
    bool Has(std::string_view key) const;
    /// All keys that begin so, in the order of their bytes.
    std::vector<std::string> KeysWith(std::string_view beginning) const;

    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

    void Delete(std::string_view key);
    void DeleteAll();

    /// Returns when all is on the disk, which takes up to several frames. Raises an error when the disk refuses; the
    /// changes then wait for the next flush.
    void Flush();
    /// Writes the values as they are now, on another thread. What it cannot write is logged and waits for the next
    /// flush. The end of the preferences waits for it.
    void FlushLater();
    /// 0 while saving works. Else the number of the trouble, which lasts until a write has worked.
    int Trouble() const noexcept { return _trouble; }
    /// The trouble is that this program may not write there. Else the disk is full or fails.
    bool IsForbidden() const noexcept { return _isForbidden; }
    /// The file was found damaged, and something of it may be missing.
    bool WasDamaged() const noexcept { return _wasDamaged; }

private:
    using Value = PreferencesFile::Value;
    struct Entry {
        int Id = 0;
        Value Content;
    };

    void Set(std::string_view key, Value value);
    void HandOver();
    void WriteHandedOver();
    void TryWrite(const char* otherwise);

    std::map<std::string, Entry, std::less<>> _entries;
    std::set<int> _changed;   // ids that no flush has taken yet
    int _nextId = 1;

    PreferencesFile _file;   // after the constructor the writer's alone
    const bool _wasDamaged;
    std::atomic<int> _trouble;
    std::atomic<bool> _isForbidden;
    int _troubles = 1;   // so far, with the one from the start if there is one; the writer's alone
    std::mutex _lock;
    PreferencesFile::Changes _toWrite;                 // under the lock
    base::AsyncActionSynchronizationContext _writer;   // the first to go, when it has written everything
};

}   // namespace platform
