#include "engine/balance/JsonSettingLoader.h"

#include "platform/assets/TextLines.h"

namespace engine {

IJsonSettingLoader::Table JsonSettingLoader::Load(std::string_view recordName) {
    const auto file = _folder / (std::string(recordName) + ".json");
    return {platform::ReadWholeFile(file, file.string()), file.string()};
}

}   // namespace engine
