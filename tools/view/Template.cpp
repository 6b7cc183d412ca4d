#include <filesystem>

#include "Kinds.h"
#include "base/Container.h"
#include "base/Text.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Painter.h"
#include "platform/ui/Register.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"
#include "platform/window/GraphicsDevice.h"

using namespace platform;

namespace view {

Bitmap DrawTemplate(Words words) {
    glm::ivec2 size(1080, 2340);
    if (words.size() >= 3) {
        const auto width = base::ParseNumber<int>(words[1]), height = base::ParseNumber<int>(words[2]);
        if (!width || !height || *width < 1 || *height < 1) throw std::runtime_error("WIDTH and HEIGHT are pixels.");
        size = {*width, *height};
    }
    const ContentPaths paths = ContentPaths::Find();
    const GraphicsDevice device({.Size = size, .Offscreen = true});
    base::FrameLoop frames;
    const auto services = base::New<base::Container>();
    services->Value(paths);
    services->Borrow<base::FrameLoop>(frames);
    const auto preferences =
        base::New<Preferences>(std::filesystem::temp_directory_path() / "view-preferences.db");   // a view changes none
    const auto texts = base::New<Localization>(paths, *preferences, "en");
    services->Instance(texts);

    ComponentTable components;
    RegisterUserInterface(components);
    auto& ui = services->Get<UserInterface>();
    ui.SetScreen(size);
    Templates templates(paths, services->Get<Scene>(), components, *services);
    templates.Instantiate(words[0], &ui.Root());
    for (int i = 0; i < 3; i++) frames.RunFrame(1.f / 60);

    Atlas atlas(services->Get<Fonts>(), paths);
    Painter painter(device, atlas);
    device.Screen().Clear({0, 0, 0, 1});
    ui.Draw(painter, device.Screen());
    return ReadPixels(device.Screen());
}

}   // namespace view
