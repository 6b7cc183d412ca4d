#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <system_error>
#include <variant>

struct sqlite3;

namespace platform {

/// The disk has no room or fails, and what is saved may be sound.
struct NoRoomError : std::runtime_error {
    using runtime_error::runtime_error;
};

/// Another program has them in use.
struct InUseError : std::runtime_error {
    using runtime_error::runtime_error;
};

/// The preferences on the disk. It knows all rows that should stand there, so a file that breaks while the game runs is
/// written anew. One thread at a time uses it.
class PreferencesFile {
public:
    using Value = std::variant<int, float, std::string>;
    struct Row {
        std::string Key;
        Value Content;
    };
    using Changes = std::map<int, std::optional<Row>>;   // by id; an empty row is deleted

    /// See `Preferences`. Without a path nothing is kept.
    explicit PreferencesFile(std::filesystem::path path);
    PreferencesFile(const PreferencesFile&) = delete;

    const std::map<int, Row>& Rows() const noexcept { return _rows; }
    bool IsKept() const noexcept { return !_path.empty(); }
    bool IsRefused() const noexcept { return _isRefused; }   // it should be kept, and may not be written
    bool WasDamaged() const noexcept { return _wasDamaged; }
    bool CanWrite() const;   // as far as the system lets this program
    /// All changes together or none. What it could not write, it tries again at the next call.
    void Write(Changes changes);

private:
    struct Closer {
        void operator()(sqlite3* database) const noexcept;
    };
    using Database = std::unique_ptr<sqlite3, Closer>;

    void LockForThisProgram();
    static Database Open(const std::filesystem::path& file);
    void ReadAll();
    static std::optional<Row> ReadRow(sqlite3* from, const char* query, std::int64_t number);
    struct Pages;
    void Repair(const std::string& reason, Pages pages);
    std::filesystem::path NameForDamaged() const;
    std::filesystem::path KeepDamaged(std::error_code& failure) const;
    void Recover(std::string pages);
    bool TryWriteChanges();
    void WriteAnew();
    void WriteChanges(sqlite3* to);

    std::filesystem::path _path;
    struct Lock {
        int Handle = -1;
        ~Lock();
    } _lock;
    bool _isRefused = false, _wasDamaged = false;
    Database _database;   // none: the file is damaged and the next write replaces it
    std::map<int, Row> _rows;
    std::set<int> _changed;   // ids whose row on the disk is out of date
};

}   // namespace platform
