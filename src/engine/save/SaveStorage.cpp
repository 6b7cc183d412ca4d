#include "engine/save/SaveStorage.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <stdexcept>

#include "base/Json.h"
#include "base/log/EngineLog.h"
#include "engine/diagnostics/Profile.h"
#include "engine/save/SaveSeal.h"

namespace engine {
namespace {

/// Puts a damaged document together again, part by part, and leaves out as little as possible.
struct Repair {
    std::function<bool()> CanRead;   // the document as it is now
    std::string LeftOut;

    /// `fresh` is the same place of a new document, if it has one.
    void Add(Json& into, const Json& from, const Json* fresh, const std::string& path) {
        const bool isList = from.is_array();
        for (const auto& item : from.items()) {
            const std::string key = item.key();
            const auto place = [&]() -> Json& { return isList ? into.back() : into[key]; };
            if (isList) into.push_back(item.value());
            else into[key] = item.value();
            if (CanRead()) continue;

            const Json* known = fresh && fresh->is_object() && fresh->contains(key) ? &(*fresh)[key] : nullptr;
            if (item.value().is_structured()) {
                place() = Json(item.value().type());   // empty
                if (CanRead()) {
                    Add(place(), item.value(), known, path + key + ".");
                    continue;
                }
            }
            LeftOut += (LeftOut.empty() ? "" : ", ") + path + key;
            if (known) place() = *known;
            else if (isList) into.erase(into.size() - 1);
            else into.erase(key);
        }
    }
};

/// Names of members by their place in the document. The items of a list share one.
using Members = std::map<std::string, std::set<std::string>>;

std::string PlaceIn(const Json& node, const std::string& place, const std::string& key) {
    return node.is_array() ? place : place + key + ".";
}

void CollectMembers(const Json& node, const std::string& place, Members& members) {
    if (!node.is_structured()) return;
    for (const auto& item : node.items()) {
        if (node.is_object()) members[place].insert(item.key());
        CollectMembers(item.value(), PlaceIn(node, place, item.key()), members);
    }
}

/// One letter is another one. A stroke in its place has taken the next one along.
bool IsMisspelt(std::string_view name, std::string_view known) {
    if (name.size() != known.size() && name.size() + 1 != known.size()) return false;
    const auto wrong = std::size_t(std::ranges::mismatch(name, known).in1 - name.begin());
    return wrong < name.size() && known.ends_with(name.substr(wrong + 1));
}

/// The first member that is there under a name with a wrong letter. Empty: there is none. Members may come and go
/// otherwise, as lists and maps change.
std::string FindLostMember(const Json& node, const std::string& place, const Members& before) {
    if (!node.is_structured()) return {};
    const auto known = before.find(place);
    for (const auto& item : node.items()) {
        if (node.is_object() && known != before.end() && !known->second.contains(item.key())) {
            for (const std::string& name : known->second)
                if (!node.contains(name) && IsMisspelt(item.key(), name)) return place + name;
        }
        std::string lost = FindLostMember(item.value(), PlaceIn(node, place, item.key()), before);
        if (!lost.empty()) return lost;
    }
    return {};
}

std::string FindLostMember(const std::string& text, const std::string& previous) {
    Members before;
    CollectMembers(Json::parse(previous, nullptr, false), "", before);
    return FindLostMember(Json::parse(text, nullptr, false), "", before);
}

/// Members of the document and of its records that this program does not know.
void AddUnknown(Json& into, const Json& newer, bool isRecord) {
    for (const auto& item : newer.items()) {
        if (!into.contains(item.key())) into[item.key()] = item.value();
        else if (!isRecord && item.value().is_object() && into[item.key()].is_object())
            AddUnknown(into[item.key()], item.value(), true);
    }
}

}   // namespace

SaveSlot::SaveSlot(std::string saveKey, IStorage& storage)
    : _saveKey(std::move(saveKey)),
      _saveVersionKey(_saveKey + std::string(VersionKeyPostfix)),
      _hasSaveKey(_saveKey + std::string(HasSavePostfix)),
      _previousKey(_saveKey + std::string(PreviousPostfix)),
      _storage(storage) {}

void SaveSlot::LoadData() {
    _condition = LoadStored();
    if (_condition == SaveCondition::Whole || _condition == SaveCondition::InParts) return;
    if (_condition == SaveCondition::Lost) EngineLog::Error("A new game begins");
    _version = BuildSaveVersion();
    BeginDocument();
}

SaveCondition SaveSlot::LoadStored() {
    std::string text = _storage.GetString(_saveKey), previous = _storage.GetString(_previousKey);
    if (text.empty() && previous.empty() && !_storage.GetBool(_hasSaveKey)) return SaveCondition::None;
    int version = _storage.GetInt(_saveVersionKey);
    const auto seal = SaveSeal::TakeFrom(previous);
    const bool isAsWritten = seal && seal->SetRight(text);
    if (isAsWritten) version = seal->Version;
    // Another program may have written the text since, so it counts without its seal, too. But a wrong letter in a name
    // would take what stands there without a word.
    const std::string lost =
        seal && !isAsWritten && version == seal->Version ? FindLostMember(text, previous) : std::string();
    if (!lost.empty()) EngineLog::Error("The saved game is damaged: it has lost " + lost);
    if (lost.empty() && TryRead(text, version)) {
        if (version > BuildSaveVersion()) {
            _newerText = text;
            EngineLog::Warning("The saved game was written by a newer version of the game");
        }
        EngineLog::Info("Saved game: version " + std::to_string(version) + ", " + std::to_string(text.size()) +
                        " characters");
        return SaveCondition::Whole;
    }
    if (!text.empty()) SetAside(text, version);
    if (seal && TryRead(previous, seal->Version)) {
        EngineLog::Warning("The game goes on as it was saved the time before");
        return SaveCondition::Whole;
    }
    return TryRepair(text, version) ? SaveCondition::InParts : SaveCondition::Lost;
}

bool SaveSlot::TryRead(const std::string& text, int version) try {
    if (text.empty()) throw std::runtime_error("the document is missing");
    ReadDocument(text, version);
    _version = version;
#ifndef NDEBUG
    EngineLog::Info(text);   // for developers; a player's log holds no whole save
#endif
    return true;
} catch (const std::exception& error) {
    EngineLog::Error("The saved game is damaged: " + std::string(error.what()));
    return false;
}

bool SaveSlot::TryRepair(const std::string& text, int version) try {
    const Json damaged = Json::parse(text);
    if (!damaged.is_object() || damaged.empty()) return false;
    BeginDocument();
    const Json fresh = Json::parse(WriteDocument());
    Json repaired = Json::object();
    Repair repair;
    repair.CanRead = [&] {
        try {
            int current = BuildSaveVersion();
            ReadDocument(repaired.dump(), current);
            return true;
        } catch (const std::exception&) {
            return false;
        }
    };
    repair.Add(repaired, damaged, &fresh, "");
    ReadDocument(repaired.dump(), version);
    _version = version;
    EngineLog::Warning("The saved game goes on without what could not be read: " + repair.LeftOut);
    return true;
} catch (const std::exception&) {
    return false;   // not even its outline can be read
}

void SaveSlot::SetAside(const std::string& text, int version) {
    std::string key;
    int number = 0;
    do key = _saveKey + std::string(DamagedPostfix) + std::to_string(++number) + "###";
    while (_storage.HasKey(key));
    _storage.SetString(key, text);
    _storage.SetInt(key + std::string(VersionKeyPostfix), version);
}

void SaveSlot::Replace(const std::string& text, int version) {
    _storage.SetInt(_saveVersionKey, version);
    _storage.SetString(_saveKey, text);
    _storage.SetString(_previousKey, SaveSeal(text, version).Line() + text);
    _lastText.clear();   // the next save begins anew, too
}

void SaveSlot::Save() {
    PROFILE(SaveGame);
    std::string text = WriteDocument();
    if (!_newerText.empty()) {
        Json document = Json::parse(text);
        AddUnknown(document, Json::parse(_newerText), false);
        text = TextOf(document);
    }
    if (text != _lastText) {
        // The first text of this program stands there twice: an older one would need its own version.
        const std::string& previous = _lastText.empty() ? text : _lastText;
        _storage.SetString(_previousKey, SaveSeal(text, _version).Line() + previous);
        _lastText = text;
    }
    _storage.SetBool(_hasSaveKey, true);
    _storage.SetString(_saveKey, text);
    _storage.SetInt(_saveVersionKey, _version);
    if (!_storage.Save()) EngineLog::Error("The game was not saved; the next save tries again");
}

}   // namespace engine
