#pragma once
#include <boost/describe/class.hpp>

#include "base/Event.h"
#include "base/tasks/Task.h"
#include "platform/scene/Component.h"
#include "rules/Fwd.h"

namespace platform {
class SceneSurface;
class UserInterface;
class World;
}   // namespace platform

namespace battle {

class WorldOverlay;

/// Looks at the board: fits the window at any time and gives a little way when somebody is hit. While it is active, the
/// world is seen and touched through the SceneCamera beside it.
class BoardCamera final : public platform::Component {
public:
    BoardCamera(platform::World& world, platform::SceneSurface& surface, WorldOverlay& overlay,
                platform::UserInterface& ui);

    /// Moves the picture along a blow; a heavy one moves it twice as far.
    void Nudge(const WorldPoint& direction, bool heavy = false);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Fit();
    Task<> NudgeAsync(glm::vec2 pixels, CancellationToken ct);

    platform::World& _world;
    platform::SceneSurface& _surface;
    WorldOverlay& _overlay;
    platform::UserInterface& _ui;
    Subscription _onResized;
    CancellationSource _nudge;

    // Tiles and seconds
    float _nudgeWay = 0.06f, _heavyNudgeWay = 0.12f, _nudgeOut = 0.04f, _nudgeBack = 0.16f;
    BOOST_DESCRIBE_CLASS(BoardCamera, (), (), (), (_nudgeWay, _heavyNudgeWay, _nudgeOut, _nudgeBack))
};

}   // namespace battle
