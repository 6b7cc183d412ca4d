/*
 * Turns the active views of a World into one SceneFrame per picture and hands it to the renderer.
 * Draw calls Collect, which takes the room, then the light, then what the handlers of Collecting
 * add, and the figures last, since these cover marks and may have been tinted by a handler. The
 * world's sight carries the opening from one frame to the next. Tidy reads what Collect noted
 * about the last picture, and gives models back once no camera is left.
 */
#include "platform/world/WorldPainter.h"

#include <algorithm>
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

// None would come out as a foe's ring, so TakeFigures asks for a mark only when there is a ring.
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
    // Collect runs only if the camera's picture fits the target. Otherwise _isSeen stays as it
    // was, and Tidy can tell that nobody looked.
    if (!camera || camera->Picture().Size != to.Size() || !Collect(camera->Picture(), seconds)) {
        to.Clear({0, 0, 0, 1});
        return;
    }
    _world._sight = World::Sight::All;
    _renderer.Draw(_frame, camera->Picture(), to);
}

/// False while there is no picture yet. A battle opens in steps, and something dark lies over it: the first frame has
/// built it, the next one loads the room, and the others draw as much as they have time for.
bool WorldPainter::Collect(const Camera& camera, double seconds) {
    _drawnAt = seconds;
    _isSeen = true;
    const bool opens = _renderer.OpensInSteps() && _world._sight != World::Sight::All;
    if (opens && std::exchange(_world._sight, World::Sight::Begun) != World::Sight::Begun) return false;
    _frame.Clear();
    // Flames and dust repeat nothing visible within this time, and a float still counts their milliseconds.
    _frame.Time = static_cast<float>(std::fmod(seconds, 3600));
    // Compared by address: the pieces are loaded once for each Effects object, not for each
    // picture.
    if (_world._effects != _effects) {
        _effects = _world._effects;
        _pieces = _effects ? _models.LoadPieces(*_effects) : std::vector<FigureMesh>{};
    }
    _frame.Pieces = _pieces;
    _frame.StillFollows = _renderer.OpensInSteps() && !opens;   // the gate goes up by and by

    const Model* const roomBefore = _room;
    TakeRoom();
    // Loading a room is enough work for one frame. The next one finds the same room and goes on
    // from here.
    if (opens && _room != roomBefore) return false;
    TakeLight();
    _world.Collecting.Raise(_frame, camera);
    TakeFigures();
    // Only now are all figures known that could stand in front. Indices are kept because the
    // vector may move its elements while it grows.
    for (const std::size_t i : _shining) {
        DrawnFigure& figure = _frame.Figures[i];
        figure.Outlined = figure.Outlined || IsHidden(figure, camera);
    }
    if (opens && _renderer.Prepare(_frame, camera)) _world._sight = World::Sight::All;   // from the next frame on
    return !opens;
}

void WorldPainter::Tidy(double seconds) {
    // An opening that was not drawn since the last call starts again from Nothing, so Opens() does
    // not stay true behind a page.
    if (!std::exchange(_isSeen, false) && _world.Opens()) _world._sight = World::Sight::Nothing;
    constexpr double kRestsAfter = 1;
    // Counts from the last picture or the last tidying, whichever is later: drawn at 10 s, it
    // tidies from 11 s on, then at most once a second.
    if (_world.GetCamera() || seconds - std::max(_drawnAt, _tidiedAt) < kRestsAfter) return;
    _tidiedAt = seconds;
    _room = nullptr;
    // Forget may free the models, so the pointers to them go first. Disabled views are not in this
    // list; they clear theirs in OnEnable.
    for (FigureView* view : _world._figures) view->_model = nullptr;
    _models.Forget();
    _renderer.Forget();
}

void WorldPainter::TakeRoom() {
    const RoomView* view = _world._rooms.empty() ? nullptr : _world._rooms.back();
    const Model* room = view ? &_models.Get(view->Room()) : nullptr;
    // The cleared pose differs from any that a RoomView has, so the joints are computed anew for
    // the new shape below.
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
    // A fresh copy for each picture, or the lamps of earlier ones would pile up.
    _light = _roomLight;
    for (const LampView* lamp : _world._lamps) {
        const glm::vec3 at = ToPicture(lamp->Owner().Place().Position());
        _light.Lamps.push_back({at, lamp->_colour, lamp->_reach});
        constexpr float kGlowStrength = .16f;
        // Normalising keeps the hue and drops the amount: {5.6, 2, .45} becomes about {.94, .34,
        // .08}, so a stronger lamp has no stronger glow.
        _light.Glows.push_back({at, glm::vec2(lamp->_glow), {glm::normalize(lamp->_colour), kGlowStrength}});
    }
    _frame.Light = &_light;
}

/// Whether what stands nearer to the camera hides most of it. Others count as the trunks over their feet: behind a
/// wing or a raised sword nobody is lost.
bool WorldPainter::IsHidden(const DrawnFigure& figure, const Camera& camera) const {
    const glm::vec3 feet = figure.Place[3];
    const auto heightOf = [](const DrawnFigure& one) {
        // The length of the second column is the upward scale, whichever way the figure is turned.
        return one.Mesh->High().y * glm::length(glm::vec3(one.Place[1]));
    };
    const auto hides = [&](const DrawnFigure& other, glm::vec2 pixel) {
        constexpr float kTrunk = .9f;   // of the dark spot and of the height
        const glm::vec3 at = other.Place[3];
        if (other.IsFlat || other.FootRadius <= 0) return false;
        // Equal distance does not count either, which also keeps a figure from hiding itself.
        if (glm::distance(camera.Eye, at) >= glm::distance(camera.Eye, feet)) return false;
        const float radius = kTrunk * other.FootRadius;
        const glm::vec2 low = camera.ToPixel(at),
                        high = camera.ToPixel(at + glm::vec3(0, kTrunk * heightOf(other), -radius));   // its far edge
        // Pixels count downwards, so the top of the trunk has the smaller y. With a foot radius of
        // .56 and tiles 100 pixels wide, the trunk reaches about 50 pixels to each side.
        return std::abs(pixel.x - low.x) < radius * camera.TileWidth(at) && pixel.y > high.y && pixel.y < low.y;
    };
    int hidden = 0;
    constexpr float kParts[] = {.15f, .4f, .65f, .9f};   // of its height, from the legs to the head
    for (const float part : kParts) {
        const glm::vec2 pixel = camera.ToPixel(feet + glm::vec3(0, part * heightOf(figure), 0));
        const auto hidesThis = [&](const DrawnFigure& other) { return hides(other, pixel); };
        hidden += std::ranges::any_of(_frame.Figures, hidesThis) || std::ranges::any_of(_frame.Still, hidesThis);
    }
    // Two of the four points are enough, and different figures may hide them.
    return hidden >= 2;
}

void WorldPainter::TakeFigures() {
    _shining.clear();
    for (FigureView* view : _world._figures) {
        const FigureAnimator* animator = view->_animator.Get();
        const std::string& name = animator ? animator->FigureName() : view->_figure;
        if (name.empty()) continue;
        // Joints are made here only for a figure without an animator, and stay in the idle pose
        // until the name changes or the model is dropped.
        if (!view->_model || view->_modelName != name) {
            view->_modelName = name;
            view->_model = &_models.Get(name);
            if (!animator) view->_joints = std::make_unique<JointMatrices>(JointsOf(view->_model->Shape, "idle"));
        }
        const DrawnFigure figure = Take(*view);
        // The index is noted before the push and must point into Figures, so a still figure that
        // shines through goes there too.
        if (view->_shinesThrough) _shining.push_back(_frame.Figures.size());
        (view->_still && !view->_shinesThrough ? _frame.Still : _frame.Figures).push_back(figure);

        const glm::vec3 at = figure.Place[3];
        if (view->_flat) {
            // Reaches marks added so far: those of the handlers and the rings of earlier figures.
            // Its own ring follows below and stays uncovered. A mark .3 tiles away is covered, one
            // at .5 is not.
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
    // Applied from right to left: the figure's own scale, its place in the world, the picture's
    // space, and last the small rise, which no scale changes.
    DrawnFigure figure{
        .Mesh = &view._model->Mesh,
        .Place = Moved({0, kOverFloor, 0}) * ToPicture(view.Owner().Place().ToWorld()) * Scaled(glm::vec3(shape.Stand)),
        .Joints = animator ? &animator->Joints() : view._joints.get(),
        .CastsShadow = view._castsShadow,
        .IsFlat = view._flat};
    figure.Lift = view._still ? 1 : kUnitLift;
    if (view._castsShadow && view._footRadius >= 0) {
        // Without a radius of its own, a figure of two tiles gets 2 * .56 = 1.12.
        figure.FootRadius = view._footRadius > 0 ? view._footRadius : kFootprint * shape.Tiles;
        if (view._still) figure.FootStrength = kStillFootStrength;
    }
    // Outline, tint and dissolving are for what moves. The tint is cleared once taken, so it must
    // be set again for each picture.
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
