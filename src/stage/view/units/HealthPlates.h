#pragma once
#include <vector>

#include "base/Event.h"
#include "base/Object.h"
#include "platform/scene/Handle.h"
#include "platform/scene/Transform.h"
#include "rules/Fwd.h"

namespace platform {
class Scene;
class SceneObject;
}   // namespace platform

namespace battle {

class BasicHealthBar;
class WorldOverlay;

/// Places the plates of all foes that are seen. Where two would cover each other, the nearer foe's keeps its place and
/// the other one gives way upwards. One that lies over the hero lets him shine through; foes never hide a number.
class HealthPlates final : public virtual Object {
public:
    HealthPlates(platform::Scene& scene, WorldOverlay& overlay);

    void Add(BasicHealthBar& plate) { _plates.push_back(&plate); }
    void Remove(BasicHealthBar& plate) { std::erase(_plates, &plate); }
    void SetHero(platform::SceneObject& hero) { _hero = hero; }

private:
    void Arrange();
    platform::RectArea HeroArea() const;

    WorldOverlay& _overlay;
    platform::Handle<platform::SceneObject> _hero;
    std::vector<BasicHealthBar*> _plates;
    std::vector<platform::RectArea> _taken;   // of this frame, from below upwards
    Subscription _onLateUpdate;
};

}   // namespace battle
