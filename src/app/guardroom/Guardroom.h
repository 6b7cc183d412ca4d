#pragma once
#include <map>
#include <optional>

#include "engine/precedents/ScenePrecedent.h"
#include "engine/ui/Screen.h"
#include "platform/figures/Figure.h"
#include "platform/render/SceneLight.h"
#include "platform/render/Stage.h"
#include "platform/templates/ContentName.h"

namespace platform {
class Audio;
class Button;
class FigureAnimator;
class PointerStreams;
class SceneCamera;
class SceneSurface;
class Tweens;
class UserInterface;
}   // namespace platform

namespace app {

class GuardroomPresenter;
class GuardroomScreenPresenter;

/// The room as it is seen.
class Guardroom final : public engine::SceneView<GuardroomPresenter>, public platform::IScenery {
public:
    Guardroom(platform::UserInterface& ui, platform::SceneSurface& surface) : _ui(ui), _surface(surface) {}

    platform::Handle<platform::FigureAnimator> Knight;
    platform::Handle<platform::PointerStreams> Floor;

    void Draw(const platform::SceneDrawing& on) override;

protected:
    void OnCreate() override;

private:
    void Look();

    platform::UserInterface& _ui;
    platform::SceneSurface& _surface;
    platform::Handle<platform::SceneCamera> _camera;
    platform::FigureName _room;
    base::Subscription _onResized;
    std::optional<platform::SceneLight> _light;   // read with the first picture
    platform::JointMatrices _roomJoints{};
    platform::SceneFrame _frame;

    BOOST_DESCRIBE_CLASS(Guardroom, (), (Knight, Floor), (), (_camera, _room))
};

/// A knight on his watch. He walks where the player taps, and strikes when he is told to.
class GuardroomPresenter final : public engine::ScenePrecedent<Guardroom> {
public:
    GuardroomPresenter(platform::Audio& audio, platform::Stage& stage, platform::Tweens& tweens)
        : _audio(audio), _stage(stage), _tweens(tweens) {}
    void Entry();

    /// Ends with the blow. A walk is broken off.
    base::Task<> StrikeAsync();

private:
    base::Task<> WalkAsync(glm::vec3 to, base::CancellationToken ct);

    platform::Audio& _audio;
    platform::Stage& _stage;
    platform::Tweens& _tweens;
    std::optional<base::CancellationSource> _way;
    base::Subscription _onMoment;
};

class GuardroomScreen final : public engine::ScreenView<GuardroomScreenPresenter> {
public:
    platform::Handle<platform::Button> Strike;
    BOOST_DESCRIBE_CLASS(GuardroomScreen, (), (Strike), (), ())
};

/// The button over the room.
class GuardroomScreenPresenter final : public engine::Screen<GuardroomScreen> {
public:
    void Show(base::Ref<GuardroomPresenter> room);
};

}   // namespace app
