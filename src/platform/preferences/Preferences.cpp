#include "platform/preferences/Preferences.h"

#include <fmt/format.h>
#include <sqlite3.h>

#include <array>
#include <fstream>
#include <stdexcept>

#include "base/log/EngineLog.h"

namespace platform {
namespace {

using base::EngineLog;
namespace fs = std::filesystem;

struct DatabaseError : std::runtime_error {
    DatabaseError(sqlite3* database, int code)
        : std::runtime_error(database ? sqlite3_errmsg(database) : sqlite3_errstr(code)), Code(code & 0xFF) {}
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
    float Float(int column) const { return static_cast<float>(sqlite3_column_double(_statement, column)); }
    std::string Text(int column) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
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

void Preferences::Closer::operator()(sqlite3* database) const noexcept { sqlite3_close(database); }

Preferences::Preferences(fs::path file) : _file(std::move(file)) {
    try {
        _database = Open(_file);
        ReadAll();
    } catch (const DatabaseError& error) {
        if (!error.MeansDamage()) {
            throw std::runtime_error(
                fmt::format("{}: the saved game cannot be read now: {}. Close what else uses the "
                            "file, or allow this program to write there",
                            _file.string(), error.what()));
        }
        const std::string reason = error.what();
        _database.reset();
        _entries.clear();
        const fs::path kept = KeepDamaged();
        Recover(kept);
        EngineLog::Error(
            fmt::format("{}: the preferences are damaged ({}); {} values could be read, the damaged file is kept as {}",
                        _file.string(), reason, _entries.size(), kept.filename().string()));
        try {
            WriteAnew();   // at once: the game may end before it saves anything
        } catch (const std::exception& failure) {
            EngineLog::Error(fmt::format("{}: the preferences cannot be written: {}", _file.string(), failure.what()));
        }
    }
}

Preferences::~Preferences() = default;

Preferences::Database Preferences::Open(const fs::path& file) {
    std::error_code ignored;   // opening the file will tell
    if (file.has_parent_path()) fs::create_directories(file.parent_path(), ignored);
    Database database(OpenFile(file));
    sqlite3_busy_timeout(database.get(), 2000);
    // A change is on the disk when the call returns, the removal of its journal included.
    Run(database.get(), "PRAGMA synchronous = EXTRA");
    return database;
}

void Preferences::ReadAll() {
    {
        Statement tables(_database.get(), "SELECT count(*) FROM sqlite_master");
        if (tables.Step() && tables.Int(0) == 0) return;   // a new file
    }
    Statement ids(_database.get(), "SELECT id FROM preferences");
    while (ids.Step()) ReadRow(_database.get(), ids.Int(0));
}

bool Preferences::ReadRow(sqlite3* from, int id) {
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
    _entries.insert_or_assign(row.Text(0), Entry{id, std::move(value)});
    _nextId = std::max(_nextId, id + 1);
    return true;
}

fs::path Preferences::KeepDamaged() {
    fs::path kept;
    for (int i = 1; kept.empty() || fs::exists(kept); ++i) kept = fmt::format("{}.damaged-{}", _file.string(), i);
    std::error_code unreadable, ignored;
    fs::copy_file(_file, kept, unreadable);
    if (unreadable) fs::rename(_file, kept, ignored);
    return kept;
}

void Preferences::WriteAnew() {
    // The damaged file stays in its place until the new one is complete.
    const fs::path fresh = _file.string() + ".new", journal = _file.string() + "-journal";
    std::error_code ignored;
    fs::remove(fresh, ignored);
    fs::remove(fresh.string() + "-journal", ignored);
    for (const auto& [key, entry] : _entries) _changed.insert(entry.Id);
    WriteChanges(Open(fresh).get());
    fs::remove(journal, ignored);   // it belongs to the old file and would be played back into the new one
    fs::rename(fresh, _file);
    _database = Open(_file);
    _changed.clear();
}

void Preferences::Recover(const fs::path& damaged) {
    const fs::path copy = _file.string() + ".recovery";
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
        std::fstream(copy, std::ios::binary | std::ios::in | std::ios::out).write(firstPage.data(), kPageSize);

        const Database source(OpenFile(copy));
        // Ids are given out one after the other, so each is asked for alone: a broken page hides only its own rows.
        constexpr int endAfterMisses = 2000;
        for (int id = 1, misses = 0; misses < endAfterMisses; ++id) {
            try {
                misses = ReadRow(source.get(), id) ? 0 : misses + 1;
            } catch (const DatabaseError&) {
                ++misses;
            }
        }
    } catch (const std::exception& error) {
        EngineLog::Error(fmt::format("{}: nothing could be recovered: {}", damaged.string(), error.what()));
    }
    fs::remove(copy, ignored);
}

int Preferences::GetInt(std::string_view key, int otherwise) const {
    const auto found = _entries.find(key);
    const int* value = found == _entries.end() ? nullptr : std::get_if<int>(&found->second.Content);
    return value ? *value : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const {
    const auto found = _entries.find(key);
    const float* value = found == _entries.end() ? nullptr : std::get_if<float>(&found->second.Content);
    return value ? *value : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
    const auto found = _entries.find(key);
    const auto* value = found == _entries.end() ? nullptr : std::get_if<std::string>(&found->second.Content);
    return value ? *value : std::string(otherwise);
}

bool Preferences::Has(std::string_view key) const { return _entries.contains(key); }

std::vector<std::string> Preferences::KeysWith(std::string_view beginning) const {
    std::vector<std::string> keys;
    for (auto it = _entries.lower_bound(beginning); it != _entries.end() && it->first.starts_with(beginning); ++it)
        keys.push_back(it->first);
    return keys;
}

void Preferences::Set(std::string_view key, Value value) {
    auto found = _entries.find(key);
    if (found == _entries.end()) found = _entries.emplace(std::string(key), Entry{_nextId++, std::move(value)}).first;
    else if (found->second.Content == value) return;
    else found->second.Content = std::move(value);
    _changed.insert(found->second.Id);
}

void Preferences::Delete(std::string_view key) {
    const auto found = _entries.find(key);
    if (found == _entries.end()) return;
    _changed.insert(found->second.Id);
    _entries.erase(found);
}

void Preferences::DeleteAll() {
    for (const auto& [key, entry] : _entries) _changed.insert(entry.Id);
    _entries.clear();
    _nextId = 1;
}

void Preferences::Flush() {
    if (_changed.empty()) return;
    try {
        try {
            if (_database) WriteChanges(_database.get());
        } catch (const DatabaseError& error) {
            if (!error.MeansDamage()) throw;
            const std::string reason = error.what();
            _database.reset();
            EngineLog::Error(
                fmt::format("{}: the preferences were damaged while in use ({}); the damaged file is kept as {}",
                            _file.string(), reason, KeepDamaged().filename().string()));
        }
        if (!_database) WriteAnew();   // memory holds everything, so nothing is lost
    } catch (const std::exception& error) {
        throw std::runtime_error(
            fmt::format("{}: the preferences could not be saved: {}", _file.string(), error.what()));
    }
    _changed.clear();
}

void Preferences::WriteChanges(sqlite3* database) {
    Run(database, "BEGIN IMMEDIATE");
    try {
        Run(database, kCreate);
        Statement remove(database, "DELETE FROM preferences WHERE id = ?");
        for (const int id : _changed) {
            remove.Bind(1, id);
            remove.Step();
            remove.Reset();
        }
        Statement insert(database, "INSERT INTO preferences (id, key, value) VALUES (?, ?, ?)");
        for (const auto& [key, entry] : _entries) {
            if (!_changed.contains(entry.Id)) continue;
            insert.Bind(1, entry.Id);
            insert.Bind(2, key);
            std::visit([&](const auto& value) { insert.Bind(3, value); }, entry.Content);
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
