#pragma once
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <memory>
#include <optional>
#include <string>

#include "platform/render/SceneFrame.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/templates/ContentName.h"

namespace platform {

class FigureAnimator;
class World;
struct Model;

/// The ring on the floor that tells whose unit it is.
enum class GroundRing { None, Hero, Foe, Friend };
BOOST_DESCRIBE_ENUM(GroundRing, None, Hero, Foe, Friend)

/// Shows a figure where its object stands, as large as it is on the board. With a FigureAnimator beside it the figure
/// is the animator's and moves with it; otherwise it keeps one pose.
///
///     <Object name="Model"> <FigureAnimator figure="SkeletonWarrior" animator="Unit"/> <FigureView ring="foe"/>
///     </Object> <Object name="Rock" position="2 0 1"> <FigureView figure="Block" still="true"/> </Object>
class FigureView final : public Component {
public:
    explicit FigureView(World& world) : _world(&world) {}

    /// For one without an animator.
    void SetFigure(std::string name);

    void SetOutlined(bool outlined) noexcept { _outlined = outlined; }
    void SetShadow(bool casts) noexcept { _castsShadow = casts; }   // and the dark spot under its feet
    void SetRing(GroundRing ring) noexcept { _ring = ring; }
    /// Covers its own colours by `a`, in the next picture only. Of several the strongest counts.
    void Tint(const glm::vec4& colour) noexcept {
        if (colour.a > _tint.a) _tint = colour;
    }
    struct Dissolve {
        float At = 0;   // tiles over the floor; what lies above is gone
        float Noise = .3f;
    };
    void SetDissolve(std::optional<Dissolve> state) noexcept { _dissolve = state; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRestored() override;

private:
    friend class WorldPainter;
    base::Ref<World> _world;   // the scene may end after it
    Handle<FigureAnimator> _animator;

    // Authored
    FigureName _figure;
    bool _still = false;   // part of the room: what never moves costs nothing per picture
    bool _flat = false;    // marks of its tile are drawn on it
    bool _castsShadow = true;
    bool _shinesThrough = false;   // there is a line around it while others hide it
    GroundRing _ring = GroundRing::None;
    float _footRadius = 0;   // of the dark spot in tiles; 0: as its footprint, below 0: none

    bool _outlined = false;
    glm::vec4 _tint{0};
    std::optional<Dissolve> _dissolve;

    // Kept by the painter: the model belongs to it, the joints follow from the figure.
    const Model* _model = nullptr;
    std::string _modelName;
    std::unique_ptr<JointMatrices> _joints;

    BOOST_DESCRIBE_CLASS(FigureView, (), (), (),
                         (_figure, _still, _flat, _castsShadow, _shinesThrough, _ring, _footRadius))
};

/// A room with its light, fog and air. Its object's place does not count.
class RoomView final : public Component {
public:
    explicit RoomView(World& world) : _world(&world) {}
    const std::string& Room() const noexcept { return _room; }
    /// Its gate goes up, and the light behind it falls into the room. Costs one new picture of all that stands still.
    void Open();
    void SetSpot(const SceneFrame::LightSpot& spot) noexcept { _spot = spot; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class WorldPainter;
    base::Ref<World> _world;
    FigureName _room;
    Handle<SceneObject> _lightBehindGate;   // or none
    std::string _pose = "idle";
    SceneFrame::LightSpot _spot;
    BOOST_DESCRIBE_CLASS(RoomView, (), (), (), (_room, _lightBehindGate))
};

/// A light at its object: a brazier's fire, a crystal. A scene can have a few (see SceneLight::Lamps).
class LampView final : public Component {
public:
    explicit LampView(World& world) : _world(&world) {}

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class WorldPainter;
    base::Ref<World> _world;
    glm::vec3 _colour{5.6f, 2, .45f};   // an amount of light
    float _reach = 4.4f;
    float _glow = 1.3f;   // half the size of the glow around it, in tiles
    BOOST_DESCRIBE_CLASS(LampView, (), (), (), (_colour, _reach, _glow))
};

}   // namespace platform
