#include "app/Display.h"

#include "engine/Host.h"
#include "platform/render/ModelStore.h"
#include "platform/render/Stage.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/ModelPictures.h"
#include "platform/ui/UserInterface.h"
#include "platform/window/GraphicsDevice.h"

namespace app {

Display::Display(platform::GraphicsDevice& device, platform::SceneRenderer& renderer, platform::ModelStore& models,
                 engine::Host& host)
    : _device(device),
      _renderer(renderer),
      _models(models),
      _stage(host.Services->Get<platform::Stage>()),
      _ui(host.Ui()),
      _studio(renderer, models),
      _atlas(_ui.GetFonts(), models.Paths()),
      _painter(device, _atlas) {
    AddModelPictures(_atlas, _studio);
}

void Display::Draw() {
    const platform::RenderTarget& screen = _device.Screen();
    platform::IScenery* scenery = _stage.Shown();
    if (!scenery) screen.Clear({0, 0, 0, 1});
    else if (!_ui.HidesScene()) scenery->Draw({_renderer, _models, screen});
    _ui.Draw(_painter, screen);
}

}   // namespace app
