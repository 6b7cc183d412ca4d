#include "kit/storage/Storages.h"

#include <algorithm>

#include "base/Text.h"
#include "base/checks/Guards.h"

namespace base {
namespace {

/// Not `all_of`, which would skip the rest.
template <class F>
bool ForAll(const std::vector<Ref<IStorage>>& storages, F act) {
    bool all = true;
    for (const auto& storage : storages) all &= act(*storage);
    return all;
}

/// The first store has the last word.
template <class T, class F>
ZKDictionary<std::string, T> Merged(const std::vector<Ref<IStorage>>& storages, F valuesOf) {
    ZKDictionary<std::string, T> merged;
    for (auto storage = storages.rbegin(); storage != storages.rend(); ++storage) {
        for (const auto& [key, value] : valuesOf(**storage)) merged.Set(key, value);
    }
    return merged;
}

}   // namespace

const IStorage* MultiStorage::Find(const std::string& key) const {
    const auto found = std::ranges::find_if(Storages, [&](const auto& storage) { return storage->HasKey(key); });
    return found == Storages.end() ? nullptr : found->Get();
}

const IStorage& MultiStorage::Known(const std::string& key, std::string_view getter) const {
    if (const IStorage* storage = Find(key)) return *storage;
    throw std::out_of_range(std::string(getter) + " key is missed " + key);
}

IStorage& MultiStorage::First() const {
    if (Storages.empty()) throw std::logic_error("A MultiStorage without stores has nowhere to write to");
    return *Storages.front();
}

bool MultiStorage::IsAvailable() {
    return ForAll(Storages, [](IStorage& storage) { return storage.IsAvailable(); });
}
bool MultiStorage::Save() {
    return ForAll(Storages, [](IStorage& storage) { return storage.Save(); });
}
bool MultiStorage::Load() {
    return ForAll(Storages, [](IStorage& storage) { return storage.Load(); });
}
bool MultiStorage::Load(const Bytes& bytes) {
    return ForAll(Storages, [&](IStorage& storage) { return storage.Load(bytes); });
}

float MultiStorage::GetFloat(const std::string& key, float defaultValue) const {
    const IStorage* storage = Find(key);
    return storage ? storage->GetFloat(key) : defaultValue;
}
std::int32_t MultiStorage::GetInt(const std::string& key, std::int32_t defaultValue) const {
    const IStorage* storage = Find(key);
    return storage ? storage->GetInt(key) : defaultValue;
}
std::string MultiStorage::GetString(const std::string& key, std::string defaultValue) const {
    const IStorage* storage = Find(key);
    return storage ? storage->GetString(key) : defaultValue;
}
bool MultiStorage::GetBool(const std::string& key, bool defaultValue) const {
    const IStorage* storage = Find(key);
    return storage ? storage->GetBool(key) : defaultValue;
}

ZKDictionary<std::string, float> MultiStorage::GetAllFloat(std::string_view keyPrefix) const {
    return Merged<float>(Storages, [&](const IStorage& storage) { return storage.GetAllFloat(keyPrefix); });
}
ZKDictionary<std::string, std::int32_t> MultiStorage::GetAllInt(std::string_view keyPrefix) const {
    return Merged<std::int32_t>(Storages, [&](const IStorage& storage) { return storage.GetAllInt(keyPrefix); });
}
ZKDictionary<std::string, std::string> MultiStorage::GetAllString(std::string_view keyPrefix) const {
    return Merged<std::string>(Storages, [&](const IStorage& storage) { return storage.GetAllString(keyPrefix); });
}
ZKDictionary<std::string, bool> MultiStorage::GetAllBool(std::string_view keyPrefix) const {
    return Merged<bool>(Storages, [&](const IStorage& storage) { return storage.GetAllBool(keyPrefix); });
}

void MultiStorage::Clear() {
    for (const auto& storage : Storages) storage->Clear();
}
void MultiStorage::DeleteAll() {
    for (const auto& storage : Storages) storage->DeleteAll();
}
void MultiStorage::DeleteKey(const std::string& key) {
    for (const auto& storage : Storages) storage->DeleteKey(key);
}

ModifiedStorageDecorator::ModifiedStorageDecorator(Ref<IStorage> storage) : _storage(std::move(storage)) {
    ReferenceTypeGuard::ShouldNotBeNull(_storage, "storage");
}

void IStorageExtensions::SetLong(IStorage& storage, const std::string& key, std::int64_t value) {
    storage.SetString(key, NumberText(value));
}

Guid IStorageExtensions::GetGuid(const IStorage& storage, const std::string& key, const Guid& defaultValue) {
    const std::string text = storage.GetString(key, "");
    if (text.empty()) return defaultValue;
    const auto value = Guid::Parse(text);
    if (!value) throw std::invalid_argument("\"" + text + "\" under \"" + key + "\" is no GUID");
    return *value;
}

std::int64_t IStorageExtensions::GetLong(const IStorage& storage, const std::string& key, std::int64_t defaultValue) {
    const std::string text = storage.GetString(key, "");
    if (text.empty()) return defaultValue;
    const auto number = ParseNumber<std::int64_t>(text);
    if (!number) throw std::invalid_argument("\"" + text + "\" under \"" + key + "\" is no whole number");
    return *number;
}

}   // namespace base
