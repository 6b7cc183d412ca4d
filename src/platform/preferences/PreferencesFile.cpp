#include "platform/preferences/PreferencesFile.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <limits>
#include <thread>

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
        return Code == SQLITE_CORRUPT || Code == SQLITE_NOTADB || Code == SQLITE_ERROR || Code == SQLITE_SCHEMA ||
               Code == SQLITE_FORMAT;
    }
};

/// A full disk, a quota or a disk that fails: the file may be sound.
bool IsTroubleOfDisk(const std::error_code& error) {
    return error == std::errc::no_space_on_device || error == std::errc::io_error ||
           error == std::errc::file_too_large || error.value() == EDQUOT;
}

[[noreturn]] void AskForAccess(const fs::path& file, const std::string& reason) {
    throw std::runtime_error(
        fmt::format("{}: the saved game cannot be read now: {}. Close what else uses the file, or allow this program "
                    "to write there",
                    file.string(), reason));
}

[[noreturn]] void AskForRoom(const fs::path& file, const std::string& reason) {
    throw NoRoomError(fmt::format("{}: the saved game cannot be read now: {}. Make room on the disk and start again",
                                  file.string(), reason));
}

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

constexpr const char* kRowById = "SELECT key, value FROM preferences WHERE id = ?";
constexpr const char* kRowByPlace = "SELECT key, value FROM preferences LIMIT 1 OFFSET ?";

}   // namespace

/// What the disk still gives of a file. A page that it refuses is empty, and only such a page is damage: a file that
/// cannot be read at all may be sound, and raises an error.
struct PreferencesFile::Pages {
    explicit Pages(const fs::path& path) {
        std::error_code failure;
        const auto length = fs::file_size(path, failure);
        if (failure) AskForAccess(path, failure.message());
        Bytes.resize(static_cast<std::size_t>(length));
        const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
        int trouble = file < 0 ? errno : 0;
        bool isAnyRead = false;
        for (std::size_t at = 0; trouble == 0 && at < Bytes.size();) {
            const std::size_t restOfPage = std::min(kPageSize - at % kPageSize, Bytes.size() - at);
            const ssize_t size = ::pread(file, &Bytes[at], restOfPage, static_cast<off_t>(at));
            if (size < 0 && errno != EIO) trouble = errno;
            IsAnyRefused |= size < 0;
            isAnyRead |= size > 0;
            at += size > 0 ? static_cast<std::size_t>(size) : restOfPage;
        }
        if (file >= 0) ::close(file);
        if (IsAnyRefused && !isAnyRead) trouble = EIO;   // the whole disk is gone, perhaps for a moment
        if (trouble != 0) AskForAccess(path, std::generic_category().message(trouble));
    }
    std::string Bytes;
    bool IsAnyRefused = false;
};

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
        const bool isTroubleOfDisk = error.Code == SQLITE_IOERR || error.Code == SQLITE_FULL;
        if (!error.MeansDamage() && !isTroubleOfDisk) AskForAccess(_path, error.what());
        Pages pages(_path);
        if (isTroubleOfDisk && !pages.IsAnyRefused) AskForRoom(_path, error.what());
        Repair(error.what(), std::move(pages));
    }
    if (canWrite) return;
    EngineLog::Error(fmt::format("{}: this program may not write there, so nothing will be saved", _path.string()));
    _isRefused = true;
    _database.reset();
    _path.clear();
}

PreferencesFile::Lock::~Lock() {
    if (Handle >= 0) ::close(Handle);
}

/// Two programs would each keep all values in memory and write over the other's. The system frees the lock when its
/// owner ends, however that comes about.
void PreferencesFile::LockForThisProgram() {
    std::error_code ignored;   // opening the file will tell
    if (_path.has_parent_path()) fs::create_directories(_path.parent_path(), ignored);
    _lock.Handle = ::open((_path.string() + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (_lock.Handle < 0) return;
    // Who closes the game and starts it again at once comes before the last one has ended.
    constexpr std::chrono::milliseconds kPause{50}, kPatience{2000};
    for (auto waited = kPause; waited <= kPatience; waited += kPause) {
        if (::flock(_lock.Handle, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
        std::this_thread::sleep_for(kPause);
    }
    throw InUseError(fmt::format("{}: the game runs already. End that one first", _path.string()));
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
    {
        Statement check(_database.get(), "PRAGMA quick_check(1)");   // rows can vanish without another sign
        if (check.Step() && check.Text(0) != "ok") throw DatabaseError(check.Text(0).c_str());
    }
    Statement ids(_database.get(), "SELECT id FROM preferences");
    while (ids.Step()) {
        const std::int64_t id = ids.Long(0);
        // Ids are given out one after the other from 1.
        if (id < 1 || id >= std::numeric_limits<int>::max()) throw DatabaseError("an id is out of range");
        auto row = ReadRow(_database.get(), kRowById, id);
        if (!row) throw DatabaseError("a row is listed and cannot be found");
        _rows.emplace(static_cast<int>(id), *std::move(row));
    }
}

std::optional<PreferencesFile::Row> PreferencesFile::ReadRow(sqlite3* from, const char* query, std::int64_t number) {
    Statement row(from, query);
    row.Bind(1, number);
    if (!row.Step()) return {};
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
    return Row{row.Text(0), std::move(value)};
}

void PreferencesFile::Repair(const std::string& reason, Pages pages) {
    _database.reset();
    _rows.clear();
    _wasDamaged = true;
    std::error_code uncopied;
    fs::path kept = KeepDamaged(uncopied);
    // Room does not help where the disk refuses a page.
    const bool isPageRefused = pages.IsAnyRefused && uncopied == std::errc::io_error;
    if (IsTroubleOfDisk(uncopied) && !isPageRefused) AskForRoom(_path, uncopied.message());
    if (uncopied) {
        kept = NameForDamaged();
        fs::create_hard_link(_path, kept, uncopied);   // the old one stays in its place until there is a new one
        if (uncopied) fs::rename(_path, kept, uncopied);
        if (uncopied) kept = _path;   // nothing can be written here
    }
    Recover(std::move(pages.Bytes));
    EngineLog::Error(
        fmt::format("{}: the preferences are damaged ({}); {} values could be read, the damaged file is kept as {}",
                    _path.string(), reason, _rows.size(), kept.filename().string()));
    try {
        WriteAnew();   // at once: the game may end before it saves anything
    } catch (const std::exception& failure) {
        EngineLog::Error(fmt::format("{}: the preferences cannot be written: {}", _path.string(), failure.what()));
    }
}

fs::path PreferencesFile::NameForDamaged() const {
    fs::path name;
    for (int i = 1; name.empty() || fs::exists(name); ++i) name = fmt::format("{}.damaged-{}", _path.string(), i);
    return name;
}

fs::path PreferencesFile::KeepDamaged(std::error_code& failure) const {
    const fs::path kept = NameForDamaged();
    fs::copy_file(_path, kept, failure);
    std::error_code ignored;
    if (failure) fs::remove(kept, ignored);   // half a copy only takes room
    return kept;
}

void PreferencesFile::Recover(std::string pages) try {
    // Of a page that was cut, the database would read the missing end as zeros, in the middle of a text.
    pages.resize(std::max<std::size_t>(pages.size() / kPageSize, 1) * kPageSize);
    {
        // The first page says how the file is laid out. It is the same in every such file, so a fresh one replaces it,
        // and the damage there, a missing end included, hinders no more.
        const Database fresh(OpenFile(":memory:"));
        Run(fresh.get(), kCreate);
        sqlite3_int64 size = 0;
        const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> made(
            sqlite3_serialize(fresh.get(), "main", &size, 0), sqlite3_free);
        std::copy_n(made.get(), kPageSize, pages.begin());
        std::fill_n(pages.begin() + 28, 4, '\0');   // the number of pages: to be seen from the length
    }
    const Database source(OpenFile(":memory:"));
    const auto size = static_cast<sqlite3_int64>(pages.size());
    const int result = sqlite3_deserialize(source.get(), "main", reinterpret_cast<unsigned char*>(pages.data()), size,
                                           size, SQLITE_DESERIALIZE_READONLY);
    if (result != SQLITE_OK) throw DatabaseError(source.get(), result);

    std::set<std::string> known;
    const auto tryAll = [&](const char* query) {
        constexpr int kEndAfterMisses = 2000;
        for (std::int64_t number = 0, misses = 0; misses < kEndAfterMisses; ++number, ++misses) {
            try {
                auto row = ReadRow(source.get(), query, number);
                if (!row) continue;
                misses = 0;
                if (known.insert(row->Key).second) _rows.emplace(static_cast<int>(known.size()), *std::move(row));
            } catch (const DatabaseError&) {   // this one is lost
            }
        }
    };
    // Ids are given out one after the other, so each is asked for alone: a broken page hides only its own rows.
    tryAll(kRowById);
    // Then those whose own id is damaged, as far as they can be listed.
    tryAll(kRowByPlace);
} catch (const std::exception& error) {
    EngineLog::Error(fmt::format("{}: nothing could be recovered: {}", _path.string(), error.what()));
}

void PreferencesFile::WriteAnew() {
    // The old file stays in its place until the new one is complete.
    const fs::path fresh = _path.string() + ".new", journal = _path.string() + "-journal";
    const auto removeFresh = [&] {
        std::error_code ignored;
        fs::remove(fresh, ignored);
        fs::remove(fresh.string() + "-journal", ignored);
    };
    removeFresh();
    for (const auto& [id, row] : _rows) _changed.insert(id);
    try {
        WriteChanges(Open(fresh).get());
    } catch (...) {
        removeFresh();   // it would take the room that the next try needs
        throw;
    }
    std::error_code ignored;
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
        if (!_database || !TryWriteChanges()) WriteAnew();   // memory holds everything, so nothing is lost
    } catch (const std::exception& error) {
        throw std::runtime_error(
            fmt::format("{}: the preferences could not be saved: {}", _path.string(), error.what()));
    }
    _changed.clear();
}

/// False: the file cannot be used any more, or the disk fails under it.
bool PreferencesFile::TryWriteChanges() try {
    WriteChanges(_database.get());
    return true;
} catch (const DatabaseError& error) {
    // A file that says of itself that this program is too old for it, though it has just been read.
    const bool isMarkedReadOnly = error.Code == SQLITE_READONLY && CanWrite();
    const bool isDamaged = error.MeansDamage() || isMarkedReadOnly;
    if (!isDamaged && error.Code != SQLITE_IOERR) throw;
    _database.reset();
    if (isDamaged) {
        std::error_code uncopied;
        const std::string kept = KeepDamaged(uncopied).filename().string();
        EngineLog::Error(fmt::format("{}: the preferences were damaged while in use ({}); the damaged file {}",
                                     _path.string(), error.what(),
                                     uncopied ? "could not be kept: " + uncopied.message() : "is kept as " + kept));
    }
    return false;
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
