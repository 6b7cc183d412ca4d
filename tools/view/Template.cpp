/*
 * Instantiates one template under the interface's root, lets a program run for a while and draws
 * the result. Something without a rectangle is moved out into the world and, if needed, given a
 * camera.
 */
#include <filesystem>

#include "Kinds.h"
#include "app/Display.h"
#include "app/Modules.h"
#include "engine/Host.h"
#include "platform/scene/SceneObject.h"
#include "platform/templates/Templates.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"

namespace view {

void Template(const Desk& desk) {
    // Both measures must be given to count. The resize comes first, since the interface and the
    // camera below take their size from the device.
    if (desk.Words.size() == 3) desk.Device.Resize({int(desk.Number(1, 1080)), int(desk.Number(2, 2340))});
    engine::Host host(platform::ContentPaths::Find(), std::filesystem::temp_directory_path() / "view.preferences",
                      "en");
    app::AddModules(host);
    host.Ui().SetScreen(desk.Device.Size());
    auto& shown = host.Services->Get<platform::Templates>().Instantiate(desk.Word(0, "a template"), &host.Ui().Root());
    auto& world = host.Services->Get<platform::World>();
    if (!shown.Rect()) {   // it stands in the world, not on the screen
        shown.SetParent(nullptr);
        // A camera that is already set, perhaps by the template itself, is kept.
        if (!world.GetCamera()) {
            auto& camera = shown.GetScene().Create("Camera").AddComponent<platform::SceneCamera>();
            camera.SetPicture(platform::BattleCamera(desk.Device.Size()));
            world.SetCamera(camera);
        }
    }
    // One and a half seconds, so that opening motions can play before the picture.
    for (int i = 0; i < 90; i++) host.Frames.RunFrame(1.f / 60);
    app::Display(desk.Device, desk.Renderer, desk.Models, host).Draw();
}

}   // namespace view
