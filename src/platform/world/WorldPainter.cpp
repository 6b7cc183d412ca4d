#include "platform/world/WorldPainter.h"

#include <cmath>

#include "platform/animator/FigureAnimator.h"
#include "platform/figures/Posing.h"
#include "platform/figures/Turns.h"
#include "platform/scene/SceneObject.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"

namespace platform {

namespace {

constexpr float kOverFloor = .005f;          // feet do not flicker with the slabs
constexpr float kFootprint = .56f;           // radius of the dark spot for each tile
constexpr float kStillFootStrength = .45f;   // things belong to the floor, units stand on it
const glm::vec4 kRibbon{Linear({1, .79f, .36f}), .8f}, kFoeRibbon{Linear({1, .28f, .2f}), .8f};
const glm::vec3 kRibbonCore = Linear({1, .95f, .86f});

MarkKind MarkOf(GroundRing ring) {
    switch (ring) {
        case GroundRing::Hero:
            return MarkKind::HeroRing;
        case GroundRing::Friend:
            return MarkKind::FriendRing;
        default:
            return MarkKind::FoeRing;
    }
}

}   // namespace

void WorldPainter::Draw(const RenderTarget& to, double seconds) {
    const SceneCamera* camera = _world.GetCamera();
    if (!camera || camera->Picture().Size != to.Size()) {
        to.Clear({0, 0, 0, 1});
        return;
    }
    _frame.Clear();
    // Flames and dust repeat nothing visible within this time, and a float still counts their milliseconds.
    _frame.Time = static_cast<float>(std::fmod(seconds, 3600));
    if (_world._effects != _effects) {
        _effects = _world._effects;
        _pieces = _effects ? _models.LoadPieces(*_effects) : std::vector<FigureMesh>{};
    }
    _frame.Pieces = _pieces;

    TakeRoom();
    TakeLight();
    _world.Collecting.Raise(_frame, camera->Picture());
    TakeFigures();
    _renderer.Draw(_frame, camera->Picture(), to);
}

void WorldPainter::TakeRoom() {
    const RoomView* view = _world._rooms.empty() ? nullptr : _world._rooms.back();
    const Model* room = view ? &_models.Get(view->Room()) : nullptr;
    if (room != _room) {
        _room = room;
        _roomLight = room ? LightOfRoom(room->Shape) : SceneLight{};
        _roomPose.clear();
    }
    if (room && _roomPose != view->_pose) {
        _roomPose = view->_pose;
        _roomJoints = JointsOf(room->Shape, _roomPose);
    }
    if (!room) return;
    _frame.Still.push_back({.Mesh = &room->Mesh, .Joints = &_roomJoints});
    _frame.Spot = view->_spot;
}

void WorldPainter::TakeLight() {
    _light = _roomLight;
    for (const LampView* lamp : _world._lamps) {
        const glm::vec3 at = ToPicture(lamp->Owner().Place().Position());
        _light.Lamps.push_back({at, lamp->_colour, lamp->_reach});
        constexpr float kGlowStrength = .16f;
        _light.Glows.push_back({at, glm::vec2(lamp->_glow), {glm::normalize(lamp->_colour), kGlowStrength}});
    }
    _frame.Light = &_light;
}

void WorldPainter::TakeFigures() {
    for (FigureView* view : _world._figures) {
        const FigureAnimator* animator = view->_animator.Get();
        const std::string& name = animator ? animator->FigureName() : view->_figure;
        if (name.empty()) continue;
        if (!view->_model || view->_modelName != name) {
            view->_modelName = name;
            view->_model = &_models.Get(name);
            if (!animator) view->_joints = std::make_unique<JointMatrices>(JointsOf(view->_model->Shape, "idle"));
        }
        const DrawnFigure figure = Take(*view);
        (view->_still ? _frame.Still : _frame.Figures).push_back(figure);

        const glm::vec3 at = figure.Place[3];
        if (view->_flat) {
            for (TileMark& mark : _frame.Marks)
                if (glm::distance(mark.Centre, {at.x, at.z}) < .5f) mark.Neighbours |= kMarkIsCovered;
        }
        if (view->_ring != GroundRing::None) {
            _frame.Marks.push_back({{at.x, at.z}, MarkOf(view->_ring), 0, view->_model->Shape.Tiles});
        }
        if (animator && animator->Player()) {
            animator->Player()->TraceWeapon(figure.Place, _edge);
            AddRibbon(_edge, view->_ring == GroundRing::Foe ? kFoeRibbon : kRibbon, kRibbonCore, _frame.Effects);
        }
    }
}

DrawnFigure WorldPainter::Take(FigureView& view) {
    const FigureAnimator* animator = view._animator.Get();
    const Figure& shape = view._model->Shape;
    DrawnFigure figure{
        .Mesh = &view._model->Mesh,
        .Place = Moved({0, kOverFloor, 0}) * ToPicture(view.Owner().Place().ToWorld()) * Scaled(glm::vec3(shape.Stand)),
        .Joints = animator ? &animator->Joints() : view._joints.get(),
        .CastsShadow = view._castsShadow,
        .IsFlat = view._flat};
    figure.Lift = view._still ? 1 : kUnitLift;
    if (view._castsShadow && view._footRadius >= 0) {
        figure.FootRadius = view._footRadius > 0 ? view._footRadius : kFootprint * shape.Tiles;
        if (view._still) figure.FootStrength = kStillFootStrength;
    }
    if (!view._still) {
        figure.Outlined = view._outlined;
        figure.Flash = view._tint;
        view._tint = glm::vec4(0);
        if (view._dissolve) {
            figure.Dissolving = true;
            figure.DissolveAt = view._dissolve->At;
            figure.DissolveNoise = view._dissolve->Noise;
        }
    }
    return figure;
}

}   // namespace platform
