#pragma once
#include <array>
#include <glm/glm.hpp>
#include <memory>
#include <vector>

#include "platform/render/Camera.h"
#include "platform/render/OutlineFeature.h"
#include "platform/render/SceneFrame.h"
#include "platform/render/ShadowCells.h"

namespace platform {

class GraphicsDevice;

struct RenderQuality {
    int Samples = 1;         // 4: smooth edges on what moves, too
    int ShadowSize = 1024;   // of the map for what moves
    bool Flicker = false;    // of the lamps' light on what stands still; on figures it always does
};
inline constexpr RenderQuality kPlainQuality, kFineQuality{4, 2048, true};

/// Draws 3D scenes: battles, the rooms behind screens, the small pictures on cards.
///
/// What stands still is drawn once, with smooth edges and in two versions, lit and in shadow; each frame copies it and
/// lays the shadows of what moves over it. So a frame costs what moves, plus two passes over the picture.
class SceneRenderer {
    struct Targets;

public:
    /// The device must outlive it.
    explicit SceneRenderer(const GraphicsDevice& device);
    SceneRenderer(const SceneRenderer&) = delete;

    /// Fixed from now on. Otherwise the renderer begins plain, measures its first frames and goes up where there is
    /// time.
    void UseQuality(const RenderQuality& quality);

    /// What a scene keeps from frame to frame: some tens of bytes for each pixel. Empty at first; it may outlive the
    /// renderer, but not the device.
    using Memory = std::unique_ptr<Targets>;

    /// The target has the camera's size. Its former contents are gone. Without a memory of its own a scene shares the
    /// renderer's, where two sizes can take turns at no cost: so small pictures can be made between the frames of a
    /// battle.
    void Draw(const SceneFrame& frame, const Camera& camera, const RenderTarget& to, Memory* own = nullptr);

    /// Gives back what scenes without a memory of their own share, until the next of them is drawn.
    void Forget() { _targets = {}; }
    /// False: in another size, or since the quality has changed, all that stands still must be drawn anew.
    bool Fits(const Memory& scene, const Camera& camera) const {
        return scene && scene->Fits(camera, _quality.Samples);
    }

    /// Lets pages open in steps: Prepare() then takes several frames. Whoever draws a single picture does without.
    void OpenInSteps() { _opensInSteps = true; }
    bool OpensInSteps() const { return _opensInSteps; }
    /// Scenes that are seen together take turns, so that each frame draws one of them. One that opens is always next.
    /// False: another one has this frame.
    bool TakesTurn(const Memory& scene, std::uint64_t frame, bool opens);
    /// All shaders, which else are made for the first picture that needs them.
    void MakeTools() {
        while (MakeTool()) {}
    }
    /// Draws some of what stands still and is new. True when nothing of it is missing: then Draw() takes no longer than
    /// in any other frame.
    bool Prepare(const SceneFrame& frame, const Camera& camera, Memory* own = nullptr);

    /// How often it has drawn all that stands still in a scene.
    int StillPictures() const { return _stillPictures; }
    const Brush::Work& LastWork() const { return _brush.Done; }

private:
    /// As scene.glsl reads it.
    struct Uniforms {
        glm::mat4 View, Shadow, FromPicture;
        glm::vec4 Eye, Right, Up;
        glm::vec4 KeyDirection, Key, Sky, Ground, Rim;
        glm::vec4 FogNear, FogDeep, FogReach, FogMore, Pool;
        glm::vec4 Lamps[kMostLamps], LampColours[kMostLamps];
    };
    struct Foot {
        glm::vec4 Place;
        float Strength;
    };

    static constexpr int kFramesToJudge = 8;

    /// What each frame is made with. Nothing in it lasts, so all scenes of one size share it.
    struct Workshop {
        glm::ivec2 Size;
        int Samples;
        RenderTarget Smooth, Picture;   // the frame; Smooth only with several samples
        RenderTarget Near[2], Far[2];   // glow at a quarter and at a twelfth of the size
        RenderTarget Veil;              // glow and dark corners, ready to be laid over the picture
    };

    /// What stands still in a scene.
    struct Targets {
        bool Fits(const Camera& camera, int samples) const;
        glm::ivec2 Size;
        glm::ivec2 Margin;   // of the kept picture around the visible one, for nudges
        int Samples;
        std::vector<std::byte> StillKey;
        static constexpr int kNothing = -2, kShadows = -1;
        int StillRows = kNothing;   // drawn so far; before the first one come shadows and depth
        bool StillIsDrawn() const { return StillRows >= Lit.Size().y; }
        bool WasDrawn = false;   // as it is now or as it was before
        RenderTarget StillShadows;
        RenderTarget Lit, Shaded, Depth;
        std::shared_ptr<Workshop> Work;
    };

    /// The next shader, until none is missing. They take long to make, and the program's first picture needs none.
    bool MakeTool();
    /// The next surface of the scene at hand. They are large, and the system hands out memory slowly.
    bool MakeSurface();
    void SetQuality(const RenderQuality& quality);
    void DrawFrame(const SceneFrame& frame, const Camera& camera, const RenderTarget& to, Memory* own);
    /// Ready to draw; what stands still is forgotten if it is new.
    Uniforms Begin(const SceneFrame& frame, const Camera& camera, Memory* own);
    void Fit(const Camera& camera, Memory* own);
    std::shared_ptr<Workshop> WorkshopFor(glm::ivec2 size);
    Uniforms UniformsOf(const SceneFrame& frame, const Camera& camera) const;
    void Publish(const Uniforms& uniforms);
    /// Chooses the quality from what the first frames cost.
    void Judge(double milliseconds);

    template <class DrawCopies>
    void DrawSolids(const SceneFrame& frame, const Program& program, DrawCopies draw);

    bool StillIsNew(const SceneFrame& frame, const Uniforms& uniforms);
    /// Chooses how much the next part draws from what this one cost.
    void FitParts(double milliseconds);
    void DrawStillPart(const SceneFrame& frame, Uniforms uniforms, int mostPixels);
    void DrawStillShadows(const SceneFrame& frame, const Uniforms& uniforms);
    void DrawStillDepth(const SceneFrame& frame, const Uniforms& uniforms);
    void DrawStillRows(const SceneFrame& frame, int mostPixels);
    void DrawMovingShadows(const SceneFrame& frame, const glm::mat4& toMap);
    void CopyStill(const SceneFrame& frame, const Uniforms& uniforms, const Camera& camera);
    void LightStill(const PointLight& light, const Camera& camera);
    void DrawFeet(std::span<const DrawnFigure> figures);
    void DrawMarks(const SceneFrame& frame);
    void DrawFigures(std::span<const DrawnFigure> figures, bool areFlat);
    void DrawEffects(const SceneFrame& frame);
    void Develop(const SceneFrame& frame, const Camera& camera, const RenderTarget& to);

    const GraphicsDevice& _device;
    std::size_t _shadersMade = 0;
    Program _surface, _stillSurface, _dissolving, _shape, _dissolvingShape, _ground, _copy, _shadowed, _lamp, _foot,
        _mark, _glow, _effect, _bright, _blur, _veil, _grade;
    Brush _brush;
    OutlineFeature _outline;
    Batch _cellBatch, _footBatch, _markBatch, _glowBatch, _effectBatch;
    Buffer _uniforms;
    Texture _noise;

    RenderQuality _quality;
    bool _opensInSteps = false;
    int _framesToJudge = kFramesToJudge;   // 0: the quality stands
    double _bestFrame = 1e9;
    std::array<Memory, 2> _targets;   // the last two sizes, the newest first
    Targets* _now = nullptr;
    std::vector<std::weak_ptr<Workshop>> _workshops;   // one for each size that is in use
    Workshop* _work = nullptr;                         // of _now
    struct {
        std::uint64_t Frame = 0;
        const Memory *Next = nullptr, *Waiting = nullptr;   // in this frame and the one after it, or nobody
        bool Taken = false;
    } _turn;
    RenderTarget _movingShadows;
    // While what stands still is drawn. A copy that merges samples cannot move them, too, so it takes two.
    RenderTarget _strip, _plainStrip;
    int _partPixels = 40'000;   // of it in one step
    int _stillPictures = 0;

    std::vector<std::byte> _newKey;
    ShadowCells _cells;
    std::vector<Foot> _feet;
    std::vector<Glow> _glows;
};

}   // namespace platform
