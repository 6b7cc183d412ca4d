/*
 * Loads a balance table once, during construction, and then answers lookups by key, or by key and
 * level. The base class owns the records in one vector, and the derived classes index them by
 * pointers into it, so the vector must not change afterwards. Bad tables are refused in the
 * constructors, so the lookups need to handle unknown keys and levels but not duplicates.
 */
#pragma once
#include <algorithm>
#include <map>
#include <sstream>
#include <stdexcept>
#include <unordered_map>

#include "engine/balance/JsonSettingLoader.h"

namespace engine {

namespace detail {
template <class Key>
std::string KeyText(const Key& key) {
    // An enum is written as its number, since a scoped one has no stream output: the value 2 gives
    // "2". Other key types need an operator<<.
    std::ostringstream text;
    if constexpr (std::is_enum_v<Key>) text << static_cast<long long>(key);
    else text << key;
    return text.str();
}
}   // namespace detail

/// A table in the order of its file. The .cpp of a derived class includes "base/Json.h".
template <class Record>
class SettingsService : public virtual Object {
public:
    const std::vector<Record>& Definitions() const noexcept { return _definitions; }

protected:
    explicit SettingsService(IJsonSettingLoader& loader) : _definitions(loader.GetData<Record>()) {}

private:
    // The indexes of the derived classes hold addresses of these elements; adding, removing or
    // sorting here would leave them pointing to the wrong record or to freed memory.
    std::vector<Record> _definitions;
};

/// A table whose records have a `Key()`. Two with the same key are refused when it loads.
template <class Record, class Key>
class DictionarySettingsService : public SettingsService<Record> {
public:
    /// None when there is no such record.
    const Record* GetOrDefault(const Key& key) const {
        const auto found = _dictionary.find(key);
        return found == _dictionary.end() ? nullptr : found->second;
    }
    const Record& Get(const Key& key) const {
        if (const Record* record = GetOrDefault(key)) return *record;
        throw std::out_of_range("Not found " + detail::KeyText(key) + ". Set to first.");
    }

protected:
    explicit DictionarySettingsService(IJsonSettingLoader& loader) : SettingsService<Record>(loader) {
        for (const Record& record : this->Definitions()) {
            // The base constructor has already filled Definitions(), so the addresses are final.
            // emplace leaves an existing entry alone and reports false, which is how a repeated
            // key is noticed.
            if (!_dictionary.emplace(record.Key(), &record).second) {
                throw std::invalid_argument("The table " + std::string(TypeName<Record>()) +
                                            " has two records with the key " + detail::KeyText(record.Key()));
            }
        }
    }

private:
    std::unordered_map<Key, const Record*> _dictionary;
};

/// A table whose records have a `Key()` and a `Level()`.
template <class Record, class Key>
class DictionaryLevelBasedSettingsService : public SettingsService<Record> {
public:
    using Levels = std::map<int, const Record*>;

    // The highest level in the whole table, not that of one key: with levels 1 to 3 for one key
    // and 1 to 5 for another it is 5.
    int MaxLevel() const noexcept { return _maxLevel; }
    const Levels& Get(const Key& key) const {
        const auto found = _dictionary.find(key);
        if (found == _dictionary.end())
            throw std::out_of_range("Not found " + detail::KeyText(key) + ". Set to first.");
        return found->second;
    }
    // Needs the exact level; there is no step down to a lower one. An unknown key already throws
    // in the other Get.
    const Record& Get(const Key& key, int level) const {
        const Levels& levels = Get(key);
        const auto found = levels.find(level);
        if (found != levels.end()) return *found->second;
        throw std::out_of_range("Not found " + detail::KeyText(key) + " with " + std::to_string(level) +
                                ". Set to first.");
    }

protected:
    explicit DictionaryLevelBasedSettingsService(IJsonSettingLoader& loader) : SettingsService<Record>(loader) {
        if (this->Definitions().empty())
            throw std::invalid_argument("The table " + std::string(TypeName<Record>()) + " is empty");
        for (const Record& record : this->Definitions()) {
            // The first record of a key creates its empty level map through operator[]; emplace
            // then refuses a level which that key already has. Different keys may share a level.
            if (!_dictionary[record.Key()].emplace(record.Level(), &record).second) {
                throw std::invalid_argument("The table " + std::string(TypeName<Record>()) +
                                            " has two records with the key " + detail::KeyText(record.Key()) +
                                            " and the level " + std::to_string(record.Level()));
            }
            _maxLevel = std::max(_maxLevel, record.Level());
        }
    }

private:
    std::unordered_map<Key, Levels> _dictionary;
    // Starts at the lowest int so that negative levels count too: -2 and -1 give -1, where a start
    // at 0 would give 0. The check for an empty table keeps this starting value from being
    // returned.
    int _maxLevel = std::numeric_limits<int>::min();
};

}   // namespace engine
