#include <filesystem>

#include "Kinds.h"
#include "base/Container.h"
#include "platform/animator/Register.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/render/PictureStudio.h"
#include "platform/templates/Templates.h"
#include "platform/ui/ModelPictures.h"
#include "platform/ui/Painter.h"
#include "platform/ui/Register.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"
#include "platform/world/WorldPainter.h"

using namespace platform;

namespace view {

void Template(const Desk& desk) {
    if (desk.Words.size() == 3) desk.Device.Resize({int(desk.Number(1, 1080)), int(desk.Number(2, 2340))});
    const ContentPaths paths = ContentPaths::Find();
    base::FrameLoop frames;
    const auto services = base::New<base::Container>();
    services->Value(paths);
    services->Borrow<base::FrameLoop>(frames);
    const auto preferences = base::New<Preferences>(std::filesystem::temp_directory_path() / "view.preferences");
    services->Instance(preferences);
    services->Instance(base::New<Localization>(paths, *preferences, "en"));

    ComponentTable components;
    RegisterUserInterface(components);
    RegisterSceneComponents(components);
    auto& ui = services->Get<UserInterface>();
    ui.SetScreen(desk.Device.Size());
    auto& scene = services->Get<Scene>();
    Templates templates(paths, scene, components, *services);
    SceneObject& shown = templates.Instantiate(desk.Word(0, "a template"), &ui.Root());
    if (!shown.Rect()) shown.SetParent(nullptr);   // it stands in the world, not on the screen

    auto& world = services->Get<World>();
    auto& camera = scene.Create("Camera").AddComponent<SceneCamera>();
    camera.SetPicture(BattleCamera(desk.Device.Size()));
    world.SetCamera(camera);
    for (int i = 0; i < 3; i++) frames.RunFrame(1.f / 60);

    PictureStudio studio(desk.Renderer, desk.Models);
    Atlas atlas(services->Get<Fonts>(), paths);
    AddModelPictures(atlas, studio);
    Painter painter(desk.Device, atlas);
    WorldPainter(desk.Renderer, desk.Models, world).Draw(desk.Device.Screen(), frames.Time());
    ui.Draw(painter, desk.Device.Screen());
}

}   // namespace view
