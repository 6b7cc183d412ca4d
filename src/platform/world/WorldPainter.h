#pragma once
#include "platform/render/ModelStore.h"
#include "platform/render/SceneLight.h"
#include "platform/render/SceneRenderer.h"

namespace platform {

class FigureView;
class World;

/// Draws the world as it is now; what lies over it, such as the user interface, is drawn afterwards. Allocates nothing
/// while the same things are seen.
class WorldPainter {
public:
    WorldPainter(SceneRenderer& renderer, ModelStore& models, World& world)
        : _renderer(renderer), _models(models), _world(world) {}

    /// Without a camera or before its first picture the target becomes black. `seconds` moves flames and dust.
    void Draw(const RenderTarget& to, double seconds);
    /// Call it before each frame, drawn or not: the world then knows whether it is seen, and a second after a battle
    /// has gone all that it was drawn with is given back.
    void Tidy(double seconds);

private:
    bool Collect(const Camera& camera, double seconds);
    void TakeLight();
    void TakeRoom();
    void TakeFigures();
    DrawnFigure Take(FigureView& view);
    bool IsHidden(const DrawnFigure& figure, const Camera& camera) const;

    SceneRenderer& _renderer;
    ModelStore& _models;
    World& _world;

    SceneFrame _frame;
    double _drawnAt = -1e9, _tidiedAt = -1e9;
    bool _isSeen = false;   // it was drawn in this frame
    const Model* _room = nullptr;
    std::string _roomPose;
    JointMatrices _roomJoints{};
    SceneLight _roomLight, _light;   // without and with the lamps of the moment
    const Effects* _effects = nullptr;
    std::vector<FigureMesh> _pieces;
    std::vector<EdgePoint> _edge;
    std::vector<std::size_t> _shining;   // figures that may not be lost behind others
};

}   // namespace platform
