#pragma once
#include <stdexcept>

#include "base/storage/IStorage.h"

namespace base {

/// The base of stores over settings that somebody else keeps. Nothing is ever written back, and nobody can list them or
/// wipe them out.
class SettingsStorage : public IStorage {
public:
    bool IsAvailable() final { return true; }
    bool Save() final { return true; }
    using IStorage::Load;
    bool Load(const Bytes&) final { Refuse("loaded from bytes"); }
    void Clear() final { Refuse("cleared"); }
    ZKDictionary<std::string, float> GetAllFloat(std::string_view) const final { Refuse("listed"); }
    ZKDictionary<std::string, std::int32_t> GetAllInt(std::string_view) const final { Refuse("listed"); }
    ZKDictionary<std::string, std::string> GetAllString(std::string_view) const final { Refuse("listed"); }
    ZKDictionary<std::string, bool> GetAllBool(std::string_view) const final { Refuse("listed"); }

protected:
    [[noreturn]] static void Refuse(const std::string& operation) {
        throw std::logic_error("Settings cannot be " + operation);
    }
};

}   // namespace base
