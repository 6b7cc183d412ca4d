#include "engine/balance/JsonSettingLoader.h"

#include "engine/assets/SettingsAssets.h"

namespace engine {

IJsonSettingLoader::Table JsonSettingLoader::Load(std::string_view recordName) {
    const auto file = _folder / (std::string(recordName) + ".json");
    return {ReadFile(file), file.string()};
}

}   // namespace engine
