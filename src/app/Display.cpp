/*
 * Composes each picture from two cameras, the world first and the user interface over it, and
 * draws them onto the device's screen. OpenInSteps, if used, comes before the first Draw: it
 * rehearses, then switches the renderer and the atlas to opening in steps. Draw also watches for
 * newly shown scenes and returns free memory once things have settled.
 */
#include "app/Display.h"

#include "engine/Host.h"
#include "engine/diagnostics/Profile.h"
#include "platform/render/ModelStore.h"
#include "platform/scenery/SceneStage.h"
#include "platform/ui/ModelPictures.h"
#include "platform/ui/UserInterface.h"
#include "platform/window/GraphicsDevice.h"
#include "platform/world/World.h"

namespace app {

// Members are built in the header's order: the atlas takes its fonts from _ui and the painter
// takes the atlas, so those declarations must keep their order.
Display::Display(platform::GraphicsDevice& device, platform::SceneRenderer& renderer, platform::ModelStore& models,
                 engine::Host& host)
    : _device(device),
      _frames(host.Frames),
      _ui(host.Ui()),
      _renderer(renderer),
      _models(models),
      _world(renderer, models, host.Services->Get<platform::World>()),
      _studio(renderer, models),
      _atlas(_ui.GetFonts(), models.Paths()),
      _painter(device, _atlas, &renderer) {
    AddModelPictures(_atlas, _studio);
    // The callbacks of both cameras capture `this`, so the display must stay at the address where
    // it was built.
    _sceneCamera = {.Name = "Scene",
                    .Draw =
                        [this](const platform::RenderTarget& to) {
                            PROFILE(DrawScene);
                            _world.Draw(to, _frames.Time(base::TimeKind::Unscaled));
                        },
                    .CoversScreen = [] { return true; }};
    _interfaceCamera = {.Name = "Interface",
                        .Draw =
                            [this](const platform::RenderTarget& to) {
                                PROFILE(DrawInterface);
                                _ui.Draw(_painter, to);
                            },
                        .CoversScreen = [this] { return _ui.HidesScene(); }};
    _cameras.RegisterCamera(_sceneCamera, 0);
    _cameras.RegisterCamera(_interfaceCamera, 1);
}

/// A driver finishes a program when it first draws, and a frame would wait for that. Now it is a small picture that
/// nobody sees.
void Display::Rehearse() {
    constexpr glm::ivec2 kSize(108, 234);   // no power of two, nor a part of it: some drivers make other programs then
    // A store of its own, so the models read for the rehearsal go when this function returns and
    // do not stay in _models.
    platform::ModelStore models(_models.Paths());
    platform::SceneStage stage(models, platform::ReadScene(models.Paths(), "Pages/Rehearsal"));
    stage.Advance(1);
    const platform::Camera camera = stage.Picture().CameraFor(kSize, .1f);
    _renderer.Draw(stage.FrameFor(camera), camera, platform::RenderTarget(kSize, platform::TextureFormat::Rgba));
    _renderer.Forget();
}

void Display::OpenInSteps() {
    Rehearse();
    _renderer.OpenInSteps();
    _atlas.OpenInSteps();
}

void Display::Draw() {
    // Unscaled, so slowing or stopping the game's time does not hold up the tidying and the
    // settling below.
    const double now = _frames.Time(base::TimeKind::Unscaled);
    _world.Tidy(now);
    _cameras.Draw(_device.Screen());
    if (_renderer.OpensInSteps()) _painter.MakeTool();

    constexpr double kSettlesAfter = 1;
    // Each change of the count restarts the wait: a change at 12.0 sets 13.0, another at 12.6
    // moves it to 13.6, and the first frame from then on returns the memory.
    if (const int seen = _renderer.StillPictures(); seen != _scenesSeen) {
        _scenesSeen = seen;
        _settlesAt = now + kSettlesAfter;
    }
    if (now < _settlesAt) return;
    // Infinity disarms the timer, so memory is returned once after a change and not in each later
    // frame.
    _settlesAt = std::numeric_limits<double>::infinity();
    platform::GraphicsDevice::ReturnFreeMemory();
}

}   // namespace app
