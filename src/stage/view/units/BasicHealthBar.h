#pragma once
#include <boost/describe/class.hpp>
#include <optional>
#include <vector>

#include "base/Event.h"
#include "looks/StatusRow.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/tween/Tweens.h"
#include "rules/map/Health.h"

namespace platform {
class CanvasGroup;
class Image;
class Slider;
class Text;
}   // namespace platform

namespace battle {

class HealthPlates;
class WorldOverlay;

/// The plate over an enemy: what it hits with and how much it can take. Lies in the user interface, so its numbers are
/// crisp, and follows its unit.
class BasicHealthBar final : public platform::Component {
public:
    BasicHealthBar(WorldOverlay& overlay, platform::Tweens& tweens, HealthPlates& plates)
        : _overlay(overlay), _tweens(tweens), _plates(plates) {}

    /// `height` is over the unit's feet. Without an icon it says nothing of damage.
    void Follow(platform::SceneObject& unit, float height, const std::string& damageIcon);
    void Initialize(IHealthServiceReadOnly& health, int damage);
    void SetDamage(int damage);
    /// What a blow that the player aims would leave takes the place of the health, and the part that would go is cream.
    /// None: he aims no more.
    void SetPlanned(std::optional<int> health);
    void ShowStatuses(const IStatusable* unit);   // or of nobody
    void Deinitialize();                          // harmless when it is not bound

    // For HealthPlates, in each frame
    float Distance() const;        // of its unit from the viewer
    platform::RectArea Place();    // over its unit; what it covers there
    void GiveWay(float up);        // slides there
    void SetVeiled(bool veiled);   // half transparent: it covers the hero

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnHealthServiceChangeEvent(const HealthPointsPack& pack);
    void ShowHealth();
    void LetGo(float before);
    float Near(float from, float to) const;

    WorldOverlay& _overlay;
    platform::Tweens& _tweens;
    HealthPlates& _plates;
    std::vector<platform::Handle<platform::SceneObject>> _hitMarks;   // one for each point, as far as they go
    platform::Handle<platform::Text> _hpText, _plannedText, _damageText;
    platform::Handle<platform::Image> _damageIcon;
    platform::Handle<platform::SceneObject> _damage;             // holds both
    platform::Handle<platform::Slider> _hpSlider, _lossSlider;   // the second one lies behind
    platform::Handle<StatusRow> _statuses;
    platform::Handle<platform::SceneObject> _body;   // all that can be seen; statuses may reach beyond its sides
    platform::Handle<platform::CanvasGroup> _veil;
    float _veiledAlpha = 1;
    float _tileWidth = 0;   // in units, where the plate has its own size; it grows and shrinks with the tiles
    bool _hideIfHpFull = false;
    float _lossHold = 0, _lossDuration = 0;   // seconds that what a hit took stays, and then shrinks
    float _slideDuration = 0;                 // seconds until most of a new way up is done

    platform::Handle<platform::SceneObject> _unit;
    float _height = 0;
    std::optional<float> _up;   // none: it has just come
    int _health = 0, _maximum = 0;
    std::optional<int> _planned;
    platform::Tween _loss;
    Subscription _onHealth;
    BOOST_DESCRIBE_CLASS(BasicHealthBar, (), (), (),
                         (_hitMarks, _hpText, _plannedText, _damageText, _damageIcon, _damage, _hpSlider, _lossSlider,
                          _statuses, _body, _veil, _veiledAlpha, _tileWidth, _hideIfHpFull, _lossHold, _lossDuration,
                          _slideDuration))
};

}   // namespace battle
