#pragma once
#include <vector>

#include "base/Event.h"
#include "base/Object.h"
#include "platform/scene/Transform.h"
#include "rules/Fwd.h"

namespace platform {
class Scene;
}

namespace battle {

class BasicHealthBar;

/// Places the plates of all foes that are seen. Where two would cover each other, the nearer foe's keeps its place and
/// the other one gives way upwards. One that lies over the head of somebody else lets it shine through.
class HealthPlates final : public virtual Object {
public:
    explicit HealthPlates(platform::Scene& scene);

    void Add(BasicHealthBar& plate) { _plates.push_back(&plate); }
    void Remove(BasicHealthBar& plate) { std::erase(_plates, &plate); }

private:
    void Arrange();

    std::vector<BasicHealthBar*> _plates;
    std::vector<platform::RectArea> _taken;   // of this frame, from below upwards
    Subscription _onLateUpdate;
};

}   // namespace battle
