#pragma once
#include <boost/describe/class.hpp>
#include <vector>

#include "base/Event.h"
#include "battle/map/Health.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Image;
class Slider;
class Text;
}   // namespace platform

namespace battle {

class WorldOverlay;

/// The plate over an enemy: what it hits with and how much it can take. Lies in the user interface, so its numbers are
/// crisp, and follows its unit.
class BasicHealthBar final : public platform::Component {
public:
    explicit BasicHealthBar(WorldOverlay& overlay) : _overlay(overlay) {}

    /// `height` is over the unit's feet.
    void Follow(platform::SceneObject& unit, float height, const std::string& damageIcon);
    void Initialize(IHealthServiceReadOnly& health, int damage);
    void SetDamage(int damage);
    void Deinitialize();   // harmless when it is not bound

protected:
    void OnEnable() override;
    void OnDisable() override { _onLateUpdate.Remove(); }

private:
    void OnHealthServiceChangeEvent(const HealthPointsPack& pack);
    void Place();

    WorldOverlay& _overlay;
    std::vector<platform::Handle<platform::SceneObject>> _hitMarks;   // one for each point, as far as they go
    platform::Handle<platform::Text> _hpText, _damageText;
    platform::Handle<platform::Image> _damageIcon;
    platform::Handle<platform::Slider> _hpSlider;
    platform::Handle<platform::SceneObject> _body;   // all that can be seen
    bool _hideIfHpFull = false;

    platform::Handle<platform::SceneObject> _unit;
    float _height = 0;
    Subscription _onHealth, _onLateUpdate;
    BOOST_DESCRIBE_CLASS(BasicHealthBar, (), (), (),
                         (_hitMarks, _hpText, _damageText, _damageIcon, _hpSlider, _body, _hideIfHpFull))
};

}   // namespace battle
