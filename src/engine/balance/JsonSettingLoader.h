#pragma once
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "base/JsonFwd.h"
#include "base/Object.h"
#include "base/TypeName.h"
#include "engine/Fwd.h"

namespace engine {

/// Finds the tables of the game's balance: one JSON list for each type of record, in a file named after the type. A
/// table that is missing or has a wrong cell is an error that names the file, the line and the member.
class IJsonSettingLoader : public virtual Object {
public:
    /// The file where this is called includes "base/Json.h".
    template <class T>
    std::vector<T> GetData() {
        const Table table = Load(WithoutNamespace(TypeName<T>()));
        return ReadAuthoredJson<std::vector<T>>(table.Text, table.Source);
    }

protected:
    struct Table {
        std::string Text, Source;
    };
    virtual Table Load(std::string_view recordName) = 0;
};

/// Reads them from a folder, content/balance in the game.
class JsonSettingLoader final : public IJsonSettingLoader {
public:
    explicit JsonSettingLoader(std::filesystem::path folder) : _folder(std::move(folder)) {}

protected:
    Table Load(std::string_view recordName) override;

private:
    std::filesystem::path _folder;
};

}   // namespace engine
