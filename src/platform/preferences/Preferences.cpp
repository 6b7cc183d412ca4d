/*
 * Getters and setters work on the map alone, and a change leaves the id of its row in _changed. A
 * flush has two halves: HandOver copies the changed rows into _toWrite on the caller's thread,
 * then WriteHandedOver takes them out on the writer's thread and gives them to the file.
 */
#include "platform/preferences/Preferences.h"

#include <fmt/format.h>

#include "base/log/EngineLog.h"

namespace platform {

Preferences::Preferences(std::filesystem::path file)
    : _file(std::move(file)),
      _wasDamaged(_file.WasDamaged()),
      _trouble(_file.IsRefused() ? 1 : 0),
      _isForbidden(_file.IsRefused()) {
    for (const auto& [id, row] : _file.Rows()) {
        const auto [entry, isNew] = _entries.try_emplace(row.Key);
        // With rows 3 and 7 for one key, the entry holds 3 at first; 3 is marked here, the entry
        // takes 7, and the next flush deletes row 3.
        if (!isNew) _changed.insert(entry->second.Id);   // an older row of the same key goes
        entry->second = {id, row.Content};
        _nextId = id + 1;
    }
}

Preferences::~Preferences() {
    _writer.Post([this] { TryWrite("the last changes are lost"); });   // there may be room by now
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
    // The id outlives the entry: HandOver finds no entry for it and passes on an empty row, which
    // deletes.
    _changed.insert(found->second.Id);
    _entries.erase(found);
}

void Preferences::DeleteAll() {
    for (const auto& [key, entry] : _entries) _changed.insert(entry.Id);
    _entries.clear();
    _nextId = 1;
}

void Preferences::HandOver() {
    if (_changed.empty()) return;
    const std::lock_guard lock(_lock);
    // Each changed id starts as a deletion, then living entries fill in theirs. After DeleteAll a
    // new key may reuse id 1, and its row wins here.
    for (const int id : _changed) _toWrite[id].reset();
    for (const auto& [key, entry] : _entries) {
        if (_changed.contains(entry.Id)) _toWrite[entry.Id] = PreferencesFile::Row{key, entry.Content};
    }
    _changed.clear();
}

void Preferences::WriteHandedOver() {
    PreferencesFile::Changes changes;
    {
        const std::lock_guard lock(_lock);
        // The file remembers these even if writing them fails, so they need not come back here.
        changes.swap(_toWrite);
    }
    try {
        _file.Write(std::move(changes));
        // A refused file takes changes without an error, so its trouble must stay.
        if (!_file.IsRefused()) _trouble = 0;
    } catch (const std::exception&) {
        _isForbidden = !_file.CanWrite();
        // A failure that repeats keeps its number: the first one while running is 2, and the next
        // after a good write is 3.
        if (_trouble == 0) _trouble = ++_troubles;
        throw;
    }
}

void Preferences::TryWrite(const char* otherwise) {
    try {
        WriteHandedOver();
    } catch (const std::exception& error) {
        base::EngineLog::Error(fmt::format("{}; {}", error.what(), otherwise));
    }
}

void Preferences::Flush() {
    HandOver();
    _writer.Send([this] { WriteHandedOver(); });
}

void Preferences::FlushLater() {
    // During a trouble it goes on even without changes, so that the file retries what it still
    // holds.
    if (_changed.empty() && _trouble == 0) return;
    HandOver();
    _writer.Post([this] { TryWrite("the next save tries again"); });
}

}   // namespace platform
