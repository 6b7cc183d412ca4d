#pragma once
#include <boost/describe/class.hpp>

#include "platform/render/Brush.h"

namespace platform {

class GraphicsDevice;
struct Camera;
struct SceneFrame;

/// Draws the plain shape of a figure.
class RenderObjectsPass {
public:
    explicit RenderObjectsPass(const Program& overrideMaterial) : _overrideMaterial(overrideMaterial) {}
    void Configure(glm::ivec2 camera);
    void Execute(Brush& brush, const DrawnFigure& figure, const glm::mat4& view);
    const Texture& Shape() const { return _destination.Picture(); }

private:
    const Program& _overrideMaterial;
    RenderTarget _destination;
};

/// Blurs a picture, by turns along it and up and down.
class BlurPass {
public:
    struct Settings {
        int DownSample = 1;    // how often the size is halved
        int PassesCount = 1;   // the more, the wider; 0: none
        BOOST_DESCRIBE_CLASS(Settings, (), (DownSample, PassesCount), (), ())
    };
    BlurPass(const Settings& settings, const Program& blurMaterial)
        : _settings(settings), _blurMaterial(blurMaterial) {}
    void Configure(glm::ivec2 camera);
    /// The blurred picture; it stands until the next call.
    const Texture& Execute(Brush& brush, const Texture& source);

    /// How many pixels of the source something spreads at most.
    int Reach() const;
    glm::ivec2 Size() const { return _tmpBlurRT[0].Size(); }

private:
    Settings _settings;
    const Program& _blurMaterial;
    RenderTarget _tmpBlurRT[2];
};

/// Lays the line over a picture: where the blurred shape is and the shape itself is not.
class OutlinePass {
public:
    explicit OutlinePass(Program material) : _material(std::move(material)) {}
    /// `part`: left, bottom, right and top in parts of the picture.
    void Execute(Brush& brush, const Texture& shape, const Texture& blurred, const glm::vec4& part,
                 const RenderTarget& to) const;

private:
    Program _material;
};

/// A line around each touched figure (`DrawnFigure::Outlined`). Its colour is in content/shaders/outline.frag, its
/// width in outline.json. It costs what its figures cover, and nothing without one.
class OutlineFeature {
public:
    /// The materials must outlive it.
    OutlineFeature(const GraphicsDevice& device, const Program& overrideMaterial, const Program& blurMaterial);

    /// Over the finished picture. `view` leads from the world to it.
    void Draw(Brush& brush, const SceneFrame& frame, const Camera& camera, const glm::mat4& view,
              const RenderTarget& to);

private:
    void Draw(Brush& brush, const DrawnFigure& figure, const Camera& camera, const glm::mat4& view,
              const RenderTarget& to);

    RenderObjectsPass _renderPass;
    BlurPass _blurPass;
    OutlinePass _outlinePass;
};

}   // namespace platform
