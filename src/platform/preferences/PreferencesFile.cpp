#include "platform/preferences/PreferencesFile.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <limits>
#include <stdexcept>

#include "base/log/EngineLog.h"
#include "base/storage/SafeFile.h"

namespace platform {
namespace {

using base::EngineLog;
namespace fs = std::filesystem;

struct DatabaseError : std::runtime_error {
    DatabaseError(sqlite3* database, int code)
        : std::runtime_error(database ? sqlite3_errmsg(database) : sqlite3_errstr(code)), Code(code & 0xFF) {}
    /// The database finds nothing wrong, but no such file was ever written.
    explicit DatabaseError(const char* damage) : std::runtime_error(damage), Code(SQLITE_CORRUPT) {}
    int Code;

    /// The file itself is bad. Everything else may be over at the next try.
    bool MeansDamage() const {
        return Code == SQLITE_CORRUPT || Code == SQLITE_NOTADB || Code == SQLITE_IOERR || Code == SQLITE_ERROR ||
               Code == SQLITE_SCHEMA || Code == SQLITE_FORMAT;
    }
};

class Statement {
public:
    Statement(sqlite3* database, const char* text) : _database(database) {
        Check(sqlite3_prepare_v2(database, text, -1, &_statement, nullptr));
    }
    Statement(const Statement&) = delete;
    ~Statement() { sqlite3_finalize(_statement); }

    void Bind(int place, std::int64_t value) { Check(sqlite3_bind_int64(_statement, place, value)); }
    void Bind(int place, int value) { Check(sqlite3_bind_int(_statement, place, value)); }
    void Bind(int place, float value) { Check(sqlite3_bind_double(_statement, place, value)); }
    void Bind(int place, const std::string& value) {
        Check(sqlite3_bind_text64(_statement, place, value.data(), value.size(), SQLITE_STATIC, SQLITE_UTF8));
    }
    /// Whether there is a row.
    bool Step() {
        const int result = sqlite3_step(_statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) throw DatabaseError(_database, result);
        return result == SQLITE_ROW;
    }
    void Reset() { sqlite3_reset(_statement); }

    int Type(int column) const { return sqlite3_column_type(_statement, column); }
    int Int(int column) const { return sqlite3_column_int(_statement, column); }
    std::int64_t Long(int column) const { return sqlite3_column_int64(_statement, column); }
    float Float(int column) const { return static_cast<float>(sqlite3_column_double(_statement, column)); }
    std::string Text(int column) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
        if (!text && Type(column) == SQLITE_NULL) throw DatabaseError("a text is missing");
        // Of a long text only the beginning may be readable: then there is none, and the reason is in the database.
        if (!text) throw DatabaseError(_database, sqlite3_errcode(_database));
        return {text, static_cast<std::size_t>(sqlite3_column_bytes(_statement, column))};
    }

private:
    void Check(int result) const {
        if (result != SQLITE_OK) throw DatabaseError(_database, result);
    }
    sqlite3* _database;
    sqlite3_stmt* _statement = nullptr;
};

void Run(sqlite3* database, const char* text) { Statement(database, text).Step(); }

sqlite3* OpenFile(const fs::path& file) {
    sqlite3* database = nullptr;
    const int result = sqlite3_open_v2(file.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    if (result == SQLITE_OK) return database;
    const DatabaseError error(database, result);
    sqlite3_close(database);
    throw error;
}

// The table has no index: keys are looked up in memory, and one tree less can break.
constexpr const char* kCreate = "CREATE TABLE IF NOT EXISTS preferences (id INTEGER PRIMARY KEY, key TEXT, value)";
constexpr int kPageSize = 4096;

}   // namespace

void PreferencesFile::Closer::operator()(sqlite3* database) const noexcept { sqlite3_close(database); }

PreferencesFile::PreferencesFile(fs::path path) : _path(std::move(path)) {
    if (!IsKept()) return;
    LockForThisProgram();
    const bool canWrite = CanWrite();
    try {
        if (std::error_code unknown; canWrite || fs::exists(_path, unknown)) {
            _database = Open(_path);
            ReadAll();
        }
    } catch (const DatabaseError& error) {
        if (!error.MeansDamage()) {
            throw std::runtime_error(
                fmt::format("{}: the saved game cannot be read now: {}. Close what else uses the "
                            "file, or allow this program to write there",
                            _path.string(), error.what()));
        }
        Repair(error.what());
    }
    if (canWrite) return;
    EngineLog::Error(fmt::format("{}: this program may not write there, so nothing will be saved", _path.string()));
    _database.reset();
    _path.clear();
}

PreferencesFile::~PreferencesFile() {
    if (_lock >= 0) ::close(_lock);
}

/// Two programs would each keep all values in memory and write over the other's. The system frees the lock when its
/// owner ends, however that comes about.
void PreferencesFile::LockForThisProgram() {
    std::error_code ignored;   // opening the file will tell
    if (_path.has_parent_path()) fs::create_directories(_path.parent_path(), ignored);
    _lock = ::open((_path.string() + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (_lock < 0 || ::flock(_lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    ::close(_lock);
    throw std::runtime_error(fmt::format("{}: the game runs already. End that one first", _path.string()));
}

bool PreferencesFile::CanWrite() const {
    const fs::path folder = _path.has_parent_path() ? _path.parent_path() : fs::path(".");
    std::error_code unknown;
    return fs::is_directory(folder, unknown) && ::access(folder.c_str(), W_OK) == 0 &&
           (!fs::exists(_path, unknown) || ::access(_path.c_str(), W_OK) == 0);
}

PreferencesFile::Database PreferencesFile::Open(const fs::path& file) {
    Database database(OpenFile(file));
    sqlite3_busy_timeout(database.get(), 2000);
    // A change is on the disk when the call returns, the removal of its journal included.
    Run(database.get(), "PRAGMA synchronous = EXTRA");
    return database;
}

void PreferencesFile::ReadAll() {
    {
        Statement tables(_database.get(), "SELECT count(*) FROM sqlite_master");
        if (tables.Step() && tables.Int(0) == 0) return;   // a new file
    }
    Statement ids(_database.get(), "SELECT id FROM preferences");
    while (ids.Step()) {
        const std::int64_t id = ids.Long(0);
        // Ids are given out one after the other from 1.
        if (id < 1 || id >= std::numeric_limits<int>::max()) throw DatabaseError("an id is out of range");
        ReadRow(_database.get(), id, static_cast<int>(id));
    }
}

bool PreferencesFile::ReadRow(sqlite3* from, std::int64_t id, int as) {
    Statement row(from, "SELECT key, value FROM preferences WHERE id = ?");
    row.Bind(1, id);
    if (!row.Step()) return false;
    Value value;
    switch (row.Type(1)) {
        case SQLITE_INTEGER:
            value = row.Int(1);
            break;
        case SQLITE_FLOAT:
            value = row.Float(1);
            break;
        case SQLITE_NULL:
            value = std::numeric_limits<float>::quiet_NaN();
            break;   // how the database keeps one
        default:
            value = row.Text(1);
    }
    _rows.insert_or_assign(as, Row{row.Text(0), std::move(value)});
    return true;
}

void PreferencesFile::Repair(const std::string& reason) {
    _database.reset();
    _rows.clear();
    const fs::path kept = KeepDamaged();
    Recover(kept);
    EngineLog::Error(
        fmt::format("{}: the preferences are damaged ({}); {} values could be read, the damaged file is kept as {}",
                    _path.string(), reason, _rows.size(), kept.filename().string()));
    try {
        WriteAnew();   // at once: the game may end before it saves anything
    } catch (const std::exception& failure) {
        EngineLog::Error(fmt::format("{}: the preferences cannot be written: {}", _path.string(), failure.what()));
    }
}

fs::path PreferencesFile::KeepDamaged() const {
    fs::path kept;
    for (int i = 1; kept.empty() || fs::exists(kept); ++i) kept = fmt::format("{}.damaged-{}", _path.string(), i);
    std::error_code unreadable, ignored;
    fs::copy_file(_path, kept, unreadable);
    if (unreadable) fs::rename(_path, kept, ignored);
    return kept;
}

void PreferencesFile::Recover(const fs::path& damaged) {
    const fs::path copy = _path.string() + ".recovery";
    std::error_code ignored;
    try {
        // The first page says how the file is laid out. It is the same in every such file, so a fresh one replaces it,
        // and the damage there, a missing end included, hinders no more.
        fs::remove(copy, ignored);
        Run(Database(OpenFile(copy)).get(), kCreate);
        std::array<char, kPageSize> firstPage{};
        std::ifstream(copy, std::ios::binary).read(firstPage.data(), kPageSize);
        std::fill_n(&firstPage[28], 4, '\0');   // the number of pages: to be seen from the file's length
        fs::copy_file(damaged, copy, fs::copy_options::overwrite_existing);
        // Of a page that was cut, the database would read the missing end as zeros, in the middle of a text.
        fs::resize_file(copy, std::max<std::uintmax_t>(fs::file_size(copy) / kPageSize, 1) * kPageSize);
        std::fstream(copy, std::ios::binary | std::ios::in | std::ios::out).write(firstPage.data(), kPageSize);

        const Database source(OpenFile(copy));
        int read = 0;
        const auto tryRow = [&](std::int64_t id) {
            try {
                const bool isThere = ReadRow(source.get(), id, read + 1);
                read += isThere;
                return isThere;
            } catch (const DatabaseError&) {
                return false;
            }
        };
        // Ids are given out one after the other, so each is asked for alone: a broken page hides only its own rows.
        constexpr int endAfterMisses = 2000;
        std::int64_t id = 1;
        for (int misses = 0; misses < endAfterMisses; ++id) misses = tryRow(id) ? 0 : misses + 1;
        // Then those whose own id is damaged, as far as they can be listed.
        std::set<std::int64_t> others;
        try {
            for (Statement all(source.get(), "SELECT id FROM preferences"); all.Step();) {
                if (all.Long(0) < 1 || all.Long(0) >= id) others.insert(all.Long(0));
            }
        } catch (const DatabaseError&) {   // the list ends here
        }
        for (const std::int64_t other : others) tryRow(other);
    } catch (const std::exception& error) {
        EngineLog::Error(fmt::format("{}: nothing could be recovered: {}", damaged.string(), error.what()));
    }
    fs::remove(copy, ignored);
}

void PreferencesFile::WriteAnew() {
    // The damaged file stays in its place until the new one is complete.
    const fs::path fresh = _path.string() + ".new", journal = _path.string() + "-journal";
    std::error_code ignored;
    fs::remove(fresh, ignored);
    fs::remove(fresh.string() + "-journal", ignored);
    for (const auto& [id, row] : _rows) _changed.insert(id);
    WriteChanges(Open(fresh).get());
    fs::remove(journal, ignored);   // it belongs to the old file and would be played back into the new one
    base::ReplaceFile(fresh, _path);
    _database = Open(_path);
    _changed.clear();
}

void PreferencesFile::Write(Changes changes) {
    for (auto& [id, row] : changes) {
        _changed.insert(id);
        if (row) _rows.insert_or_assign(id, *std::move(row));
        else _rows.erase(id);
    }
    if (_changed.empty() || !IsKept()) return;
    try {
        try {
            if (_database) WriteChanges(_database.get());
        } catch (const DatabaseError& error) {
            if (!error.MeansDamage()) throw;
            const std::string reason = error.what();
            _database.reset();
            EngineLog::Error(
                fmt::format("{}: the preferences were damaged while in use ({}); the damaged file is kept as {}",
                            _path.string(), reason, KeepDamaged().filename().string()));
        }
        if (!_database) WriteAnew();   // memory holds everything, so nothing is lost
    } catch (const std::exception& error) {
        throw std::runtime_error(
            fmt::format("{}: the preferences could not be saved: {}", _path.string(), error.what()));
    }
    _changed.clear();
}

void PreferencesFile::WriteChanges(sqlite3* database) {
    Run(database, "BEGIN IMMEDIATE");
    try {
        Run(database, kCreate);
        Statement remove(database, "DELETE FROM preferences WHERE id = ?");
        Statement insert(database, "INSERT INTO preferences (id, key, value) VALUES (?, ?, ?)");
        for (const int id : _changed) {
            remove.Bind(1, id);
            remove.Step();
            remove.Reset();
            const auto row = _rows.find(id);
            if (row == _rows.end()) continue;
            insert.Bind(1, id);
            insert.Bind(2, row->second.Key);
            std::visit([&](const auto& value) { insert.Bind(3, value); }, row->second.Content);
            insert.Step();
            insert.Reset();
        }
        Run(database, "COMMIT");
    } catch (...) {
        sqlite3_exec(database, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

}   // namespace platform
