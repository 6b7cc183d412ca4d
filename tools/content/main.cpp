// Reads everything in content/ and names each broken file and reference.
#include <filesystem>
#include <iostream>

#include "app/Register.h"
#include "base/Container.h"
#include "battle/view/effects/EffectIds.h"
#include "engine/ui/Widgets.h"
#include "platform/animator/Register.h"
#include "platform/content/ContentCheck.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Register.h"
#include "platform/ui/StyleSheet.h"

using namespace platform;

int main() try {
    const ContentPaths paths = ContentPaths::Find();
    base::FrameLoop frames;
    const auto services = base::New<base::Container>();
    services->Value(paths);
    services->Borrow<base::FrameLoop, base::Frames>(frames);
    const auto preferences =
        base::New<Preferences>(std::filesystem::temp_directory_path() / "content-check.preferences");
    services->Instance(preferences);
    services->Instance(base::New<Localization>(paths, *preferences, "en"));

    ComponentTable components;
    RegisterUserInterface(components);
    RegisterSceneComponents(components);
    engine::RegisterWidgets(components);
    app::RegisterComponents(components);
    Templates templates(paths, services->Get<Scene>(), components, *services);

    ContentCheck check;
    AddPlatformChecks(check, paths, templates, services->Get<Localization>(), services->Get<StyleSheet>());
    battle::AddEffectCheck(check, paths, templates);
    const auto faults =
        check.Run([](std::string_view what) { std::cout << "Reading " << what << " ..." << std::endl; });
    for (const std::string& fault : faults) std::cout << fault << "\n";
    std::cout << (faults.empty() ? "Everything is there." : std::to_string(faults.size()) + " faults.") << "\n";
    return faults.empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
