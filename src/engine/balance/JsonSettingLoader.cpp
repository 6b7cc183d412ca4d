#include "engine/balance/JsonSettingLoader.h"

#include "platform/assets/TextLines.h"

namespace engine {

IJsonSettingLoader::Table JsonSettingLoader::Load(std::string_view recordName) {
    const auto file = _folder / (std::string(recordName) + ".json");
    const auto shown = _folder.filename() / file.filename();   // as all faults of content are told
    return {platform::ReadWholeFile(file, file.string()), shown.generic_string()};
}

}   // namespace engine
