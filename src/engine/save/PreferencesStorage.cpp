/*
 * Keeps data in the platform's preferences in two ways. The typed store only asks for a later
 * flush, and throws `std::logic_error` where it would have to list its keys or replace its whole
 * content. The binary store turns its bytes into Base64 text, deletes its old keys, writes the new
 * ones and flushes at once. Loading looks up which keys are there, joins their texts in order and
 * decodes the result.
 */
#include "engine/save/PreferencesStorage.h"

#include <stdexcept>

#include "base/log/EngineLog.h"

namespace engine {
namespace {

[[noreturn]] void Refuse(const char* operation) {
    throw std::logic_error("PreferencesStorage cannot " + std::string(operation));
}

bool Flush(platform::Preferences& preferences) {
    try {
        preferences.Flush();
        return true;
    } catch (const std::exception& error) {
        EngineLog::Error("The preferences could not be written, the next save tries again: " +
                         std::string(error.what()));
        return false;
    }
}

}   // namespace

bool PreferencesStorage::Save() {
    // The result says only that the write was requested, not that it succeeded.
    _preferences.FlushLater();
    return true;
}

bool PreferencesStorage::Load(const Bytes&) { Refuse("load bytes"); }
void PreferencesStorage::Clear() { Refuse("clear one prefix; DeleteAll deletes everything"); }
ZKDictionary<std::string, float> PreferencesStorage::GetAllFloat(std::string_view) const { Refuse("list its keys"); }
ZKDictionary<std::string, std::int32_t> PreferencesStorage::GetAllInt(std::string_view) const {
    Refuse("list its keys");
}
ZKDictionary<std::string, std::string> PreferencesStorage::GetAllString(std::string_view) const {
    Refuse("list its keys");
}
ZKDictionary<std::string, bool> PreferencesStorage::GetAllBool(std::string_view) const { Refuse("list its keys"); }

void BinaryStoragePreferences::Clear() {
    BinaryStorageBase::Clear();
    DeleteAllKeys();
}

bool BinaryStoragePreferences::SaveBytes(const Bytes& data) {
    const std::string text = ToBase64String(data);
    // Old keys go first: a leftover `_key` would hide the new pieces, and leftover higher numbers
    // would be joined to a shorter text.
    DeleteAllKeys();
    // Rounded down: 1,200,000 characters make pieces of 500,000 and 700,000. Below 500,000 the
    // text stays whole under `_key`, even when it is empty.
    const std::size_t count = text.size() / kChunkLength;
    if (count == 0) _preferences.SetText(_key, text);
    for (std::size_t i = 0; i < count; ++i) {
        // The last piece takes the rest.
        const std::size_t length = i + 1 < count ? kChunkLength : std::string::npos;
        _preferences.SetText(GetKey(i), std::string_view(text).substr(i * kChunkLength, length));
    }
    return Flush(_preferences);
}

std::optional<Bytes> BinaryStoragePreferences::LoadBytes() {
    std::string text;
    for (const std::string& key : GetAvailableKeys()) text += _preferences.GetText(key);
    return ToBytesFromBase64(text);
}

std::vector<std::string> BinaryStoragePreferences::GetAvailableKeys() const {
    if (_preferences.Has(_key)) return {_key};
    // Pieces count up from 0 and end at the first gap.
    std::vector<std::string> keys;
    while (_preferences.Has(GetKey(keys.size()))) keys.push_back(GetKey(keys.size()));
    return keys;
}

void BinaryStoragePreferences::DeleteAllKeys() {
    for (const std::string& key : GetAvailableKeys()) _preferences.Delete(key);
}

}   // namespace engine
