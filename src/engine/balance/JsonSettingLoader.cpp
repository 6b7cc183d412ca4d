/*
 * Turns a record name into a file of the folder, "Hero" into Hero.json, and returns its text
 * together with the name that parse errors will show.
 */
#include "engine/balance/JsonSettingLoader.h"

#include "platform/assets/Records.h"

namespace engine {

IJsonSettingLoader::Table JsonSettingLoader::Load(std::string_view recordName) {
    const auto file = _folder / (std::string(recordName) + ".json");
    const std::string shown = platform::ShownName(file);
    return {platform::ReadWholeFile(file, shown), shown};
}

}   // namespace engine
