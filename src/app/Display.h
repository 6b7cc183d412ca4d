#pragma once
#include "platform/render/PictureStudio.h"
#include "platform/ui/Atlas.h"
#include "platform/ui/Painter.h"

namespace engine {
class Host;
}
namespace platform {
class Stage;
class UserInterface;
}   // namespace platform

namespace app {

/// Draws what the game shows: the scene, then the user interface over it.
class Display {
public:
    /// All of these must outlive it.
    Display(platform::GraphicsDevice& device, platform::SceneRenderer& renderer, platform::ModelStore& models,
            engine::Host& host);
    Display(const Display&) = delete;

    /// Onto the device's screen.
    void Draw();

private:
    platform::GraphicsDevice& _device;
    platform::SceneRenderer& _renderer;
    platform::ModelStore& _models;
    platform::Stage& _stage;
    platform::UserInterface& _ui;
    platform::PictureStudio _studio;
    platform::Atlas _atlas;
    platform::Painter _painter;
};

}   // namespace app
