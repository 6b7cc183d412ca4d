#include "engine/save/SaveStorage.h"

#include <stdexcept>

#include "base/log/EngineLog.h"

namespace engine {

SaveSlot::SaveSlot(std::string saveKey, IStorage& storage)
    : _saveKey(std::move(saveKey)),
      _saveVersionKey(_saveKey + std::string(VersionKeyPostfix)),
      _hasSaveKey(_saveKey + std::string(HasSavePostfix)),
      _storage(storage) {}

void SaveSlot::LoadData() {
    if (_storage.GetBool(_hasSaveKey)) {
        const std::string text = _storage.GetString(_saveKey);
        const int stored = _storage.GetInt(_saveVersionKey);
        try {
            _version = stored;
            if (text.empty()) throw std::runtime_error("the document is missing");
            ReadDocument(text, _version);
            EngineLog::Info("Saved game: version " + std::to_string(stored) + ", " + std::to_string(text.size()) +
                            " characters");
            return;
        } catch (const std::exception& error) {
            EngineLog::Error("The saved game cannot be read, so a new one begins and the old text is kept: " +
                             std::string(error.what()));
            SetAside(text, stored);
        }
    }
    _version = BuildSaveVersion();
    BeginDocument();
}

void SaveSlot::SetAside(const std::string& text, int version) {
    std::string key;
    int number = 0;
    do key = _saveKey + std::string(DamagedPostfix) + std::to_string(++number) + "###";
    while (_storage.HasKey(key));
    _storage.SetString(key, text);
    _storage.SetInt(key + std::string(VersionKeyPostfix), version);
}

void SaveSlot::Save() {
    const std::string text = WriteDocument();
    _storage.SetBool(_hasSaveKey, true);
    _storage.SetString(_saveKey, text);
    _storage.SetInt(_saveVersionKey, _version);
    if (!_storage.Save()) EngineLog::Error("The game was not saved; the next save tries again");
}

}   // namespace engine
