#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <variant>

struct sqlite3;

namespace platform {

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
    ~PreferencesFile();
    PreferencesFile(const PreferencesFile&) = delete;

    const std::map<int, Row>& Rows() const noexcept { return _rows; }
    bool IsKept() const noexcept { return !_path.empty(); }
    /// All changes together or none. What it could not write, it tries again at the next call.
    void Write(Changes changes);

private:
    struct Closer {
        void operator()(sqlite3* database) const noexcept;
    };
    using Database = std::unique_ptr<sqlite3, Closer>;

    void LockForThisProgram();
    bool CanWrite() const;
    static Database Open(const std::filesystem::path& file);
    void ReadAll();
    bool ReadRow(sqlite3* from, std::int64_t id, int as);
    void Repair(const std::string& reason);
    std::filesystem::path KeepDamaged() const;
    void Recover(const std::filesystem::path& damaged);
    void WriteAnew();
    void WriteChanges(sqlite3* to);

    std::filesystem::path _path;
    int _lock = -1;
    Database _database;   // none: the file is damaged and the next write replaces it
    std::map<int, Row> _rows;
    std::set<int> _changed;   // ids whose row on the disk is out of date
};

}   // namespace platform
