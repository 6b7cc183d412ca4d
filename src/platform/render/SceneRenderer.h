#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "platform/render/Camera.h"
#include "platform/render/Gl.h"
#include "platform/render/SceneFrame.h"

namespace platform {

class GraphicsDevice;

struct RenderQuality {
    int Samples = 1;         // 4: smooth edges on what moves, too
    int ShadowSize = 1024;   // of the map for what moves
};
inline constexpr RenderQuality kPlainQuality, kFineQuality{4, 2048};

/// Draws 3D scenes: battles, the rooms behind screens, the small pictures on cards.
///
/// What stands still is drawn once, with smooth edges and in two versions, lit and in shadow; each frame copies it and
/// lays the shadows of what moves over it. So a frame costs what moves, plus two passes over the picture.
class SceneRenderer {
public:
    explicit SceneRenderer(const GraphicsDevice& device);

    /// Fixed from now on. Otherwise the renderer begins plain, measures its first frames and goes up where there is
    /// time.
    void UseQuality(const RenderQuality& quality);

    /// The target has the camera's size. Its former contents are gone.
    void Draw(const SceneFrame& frame, const Camera& camera, const RenderTarget& to);

    struct Work {
        int DrawCalls = 0, Triangles = 0;
        bool StillDrawn = false;   // what stands still was new or had changed
    };
    const Work& LastWork() const { return _work; }

private:
    /// As scene.glsl reads it.
    struct Uniforms {
        glm::mat4 View, Shadow, FromPicture;
        glm::vec4 Eye, Right, Up;
        glm::vec4 KeyDirection, Key, Sky, Ground, Rim;
        glm::vec4 FogNear, FogDeep, FogReach, FogMore, Pool;
        glm::vec4 Lamps[4], LampColours[4];
    };
    struct Foot {
        glm::vec4 Place;
        float Strength;
    };

    void Fit(glm::ivec2 size);
    Uniforms UniformsOf(const SceneFrame& frame, const Camera& camera) const;
    void Publish(const Uniforms& uniforms);
    void LayJoints(const Program& program, const DrawnFigure& figure);
    int LayPieces(const Program& program, std::span<const DrawnPiece> pieces);

    bool StillIsNew(const SceneFrame& frame, const Uniforms& uniforms);
    void DrawStill(const SceneFrame& frame, Uniforms uniforms);
    void DrawMovingShadows(const SceneFrame& frame);
    void FindShadowedCells(const SceneFrame& frame, const Camera& camera);
    void CopyStill(const Camera& camera);
    void LightStill(const PointLight& light, const Camera& camera);
    void DrawFeet(std::span<const DrawnFigure> figures);
    void DrawFloor(const SceneFrame& frame);
    void DrawFigures(const SceneFrame& frame);
    void DrawEffects(const SceneFrame& frame);
    void DrawGlows(const SceneFrame& frame);
    void Develop(const SceneFrame& frame, const RenderTarget& to);
    void DrawOutlines(const SceneFrame& frame, const Camera& camera, const RenderTarget& to);
    void DrawFull();
    void Pass(const Program& program, const Texture& from, const RenderTarget& to, glm::vec2 step);

    Program _surface, _stillSurface, _dissolving, _shape, _dissolvingShape, _ground, _copy, _shadowed, _lamp, _foot,
        _mark, _glow, _effect, _bright, _blur, _grade, _outline;
    QuadBatch _cellBatch, _footBatch, _markBatch, _glowBatch, _effectBatch;
    GlName<FreeVertexArray> _noVertices;
    Buffer _uniforms;
    Texture _noise;

    RenderQuality _quality;
    glm::ivec2 _size{0};
    int _margin = 0;   // of the kept picture around the visible one, for nudges
    RenderTarget _stillShadows, _movingShadows;
    RenderTarget _lit, _shaded, _depth;   // what stands still
    RenderTarget _smooth, _picture;       // the frame; _smooth only with several samples
    RenderTarget _near[2], _far[2];       // glow at a quarter and at a twelfth of the size
    RenderTarget _figure, _around[2];     // the touched figure's outline

    std::vector<std::byte> _stillKey, _newKey;
    std::vector<glm::vec2> _cells;
    std::vector<char> _cellTaken;
    std::vector<Foot> _feet;
    std::vector<Glow> _glows;
    Work _work;
};

}   // namespace platform
