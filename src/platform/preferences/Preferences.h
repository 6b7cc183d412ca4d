#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Object.h"

struct sqlite3;

namespace platform {

/// Small values that survive the end of the program, by key. The whole game is among them, as one long text.
///
/// Reading and writing work on memory; `Flush` puts all changes on the disk together or not at all, whatever happens to
/// the machine meanwhile. A damaged file is kept beside the new one as "<name>.damaged-1", -2 ..., and whatever can
/// still be read of it is taken over.
class Preferences final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    /// Raises an error only if a sound file cannot be read now (no permission, another program holds it): going on
    /// without it would end in overwriting it.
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

    /// Raises an error when the disk refuses; the changes then wait for the next flush.
    void Flush();

private:
    using Value = std::variant<int, float, std::string>;
    struct Entry {
        int Id;
        Value Content;
    };
    struct Closer {
        void operator()(sqlite3* database) const noexcept;
    };
    using Database = std::unique_ptr<sqlite3, Closer>;

    void Set(std::string_view key, Value value);
    static Database Open(const std::filesystem::path& file);
    void ReadAll();
    void WriteChanges(sqlite3* to);
    void WriteAnew();
    std::filesystem::path KeepDamaged();
    void Recover(const std::filesystem::path& damaged);
    bool ReadRow(sqlite3* from, int id);

    std::filesystem::path _file;
    Database _database;   // none: the file is damaged and the next flush replaces it
    std::map<std::string, Entry, std::less<>> _entries;
    std::set<int> _changed;   // ids whose row on the disk is out of date
    int _nextId = 1;
};

}   // namespace platform
