#pragma once
#include <limits>

#include "base/tasks/Frames.h"
#include "platform/render/PictureStudio.h"
#include "platform/render/PipelineCameraController.h"
#include "platform/ui/Atlas.h"
#include "platform/ui/Painter.h"
#include "platform/world/WorldPainter.h"

namespace engine {
class Host;
}
namespace platform {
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

    /// Pages are there at once, and what takes long to draw follows within some frames. Without it each picture is
    /// whole. Call it before anything is seen: it takes longer than a frame may.
    void OpenInSteps();

    /// Onto the device's screen.
    void Draw();

private:
    void Rehearse();

    platform::GraphicsDevice& _device;
    base::Frames& _frames;
    platform::UserInterface& _ui;
    platform::SceneRenderer& _renderer;
    platform::ModelStore& _models;
    platform::WorldPainter _world;
    platform::PictureStudio _studio;
    platform::Atlas _atlas;
    platform::Painter _painter;
    platform::PipelineCamera _sceneCamera, _interfaceCamera;
    platform::PipelineCameraController _cameras;

    // A page or a battle that has come in leaves much memory free that it was made with.
    int _scenesSeen = 0;
    double _settlesAt = std::numeric_limits<double>::infinity();
};

}   // namespace app
