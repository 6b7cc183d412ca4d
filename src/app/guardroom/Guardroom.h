#pragma once
#include <optional>

#include "engine/precedents/ScenePrecedent.h"
#include "engine/ui/Screen.h"

namespace platform {
class Audio;
class Button;
class FigureAnimator;
class PointerStreams;
class SceneCamera;
class SceneSurface;
class Tweens;
class UserInterface;
class World;
}   // namespace platform

namespace app {

class GuardroomPresenter;
class GuardroomScreenPresenter;

/// The room as it is seen: its template says what stands in it.
class Guardroom final : public engine::SceneView<GuardroomPresenter> {
public:
    Guardroom(platform::UserInterface& ui, platform::World& world, platform::SceneSurface& surface)
        : _ui(ui), _world(world), _surface(surface) {}

    platform::Handle<platform::FigureAnimator> Knight;
    platform::Handle<platform::PointerStreams> Floor;

protected:
    void OnCreate() override;

private:
    void Look();

    platform::UserInterface& _ui;
    platform::World& _world;
    platform::SceneSurface& _surface;
    platform::Handle<platform::SceneCamera> _camera;
    base::Subscription _onResized;

    BOOST_DESCRIBE_CLASS(Guardroom, (), (Knight, Floor), (), (_camera))
};

/// A knight on his watch. He walks where the player taps, and strikes when he is told to.
class GuardroomPresenter final : public engine::ScenePrecedent<Guardroom> {
public:
    GuardroomPresenter(platform::Audio& audio, platform::Tweens& tweens) : _audio(audio), _tweens(tweens) {}
    void Entry();

    /// Ends with the blow. A walk is broken off.
    base::Task<> StrikeAsync();

private:
    base::Task<> WalkAsync(glm::vec3 to, base::CancellationToken ct);

    platform::Audio& _audio;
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
