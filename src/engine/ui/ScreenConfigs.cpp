/*
 * Looks up the layer settings of screens by name, and adds a content check that loads the template
 * of each listed view and reports the parts it leaves unset.
 */
#include "engine/ui/ScreenConfigs.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "base/Container.h"
#include "engine/ui/ScreenSystem.h"
#include "platform/content/ContentCheck.h"
#include "platform/templates/Templates.h"

namespace engine {

// Null means that no preset has this id. The pointer leads into the vector, so it holds only while
// the presets stay unchanged.
const ScreenConfig::ScreenTransformPreset* ScreenConfig::GetTransformPresetOrDefault(std::string_view id) const {
    const auto found = std::ranges::find(TransformPresets, id, &ScreenTransformPreset::Id);
    return found == TransformPresets.end() ? nullptr : &*found;
}

const ScreenConfig& ScreenConfigs::Get(std::string_view screen) const {
    if (const auto found = _configs.find(screen); found != _configs.end()) return found->second;
    throw std::out_of_range("The screen " + std::string(screen) +
                            " has no layer; register it with AddScreen, not with the registry");
}

void AddScreenCheck(platform::ContentCheck& check, Container& services) {
    // The check keeps a reference to the container and asks it for services only when it runs, so
    // the container must outlive it.
    check.Add("screens", [&services](const platform::ContentCheck::Report& report) {
        auto& templates = services.Get<platform::Templates>();
        const std::string& folder = services.Get<ScreenSystemConfig>().TemplatePath;
        for (const auto& [name, unsetParts] : services.Get<ScreenConfigs>().Views) {
            if (!templates.Exists(folder + name)) continue;   // told with what the code names
            report.Try([&] {
                // One line is reported for each unset part, so a template can be told of several
                // times.
                for (const auto part : unsetParts(templates.Load(folder + name)))
                    report.Tell(fmt::format("templates/{}{}.xml: {} does not say where its \"{}\" is", folder, name,
                                            name, part));
            });
        }
    });
}

}   // namespace engine
