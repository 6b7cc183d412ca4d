/*
 * Each outlined figure goes through three steps: its shape is drawn into a one-channel picture,
 * blurred in two others, and both are blended over the target. All figures share these pictures,
 * so one is finished before the next begins. Draw confines shape and blur to a rectangle around
 * the figure; older shapes may still stand outside it.
 */
#include "platform/render/OutlineFeature.h"

#include <epoxy/gl.h>

#include <cmath>

#include "base/Json.h"
#include "platform/assets/Records.h"
#include "platform/render/Camera.h"
#include "platform/render/FigureMesh.h"
#include "platform/render/SceneFrame.h"
#include "platform/window/GraphicsDevice.h"

namespace platform {

void RenderObjectsPass::Configure(glm::ivec2 camera) {
    if (_destination.Size() != camera) _destination = RenderTarget(camera, TextureFormat::Grey);
}

void RenderObjectsPass::Execute(Brush& brush, const DrawnFigure& figure, const glm::mat4& view) {
    _destination.Bind();
    glClearColor(0, 0, 0, 0);
    // This obeys the scissor rectangle that Draw sets, so it cleans only that part.
    glClear(GL_COLOR_BUFFER_BIT);
    _overrideMaterial.Use();
    _overrideMaterial.Set("uTo", view);
    brush.LayJoints(_overrideMaterial, figure);
    figure.Mesh->DrawShape();
}

/// In pixels of the blurred picture: each pair of passes reads further out than the one before.
static float StepOf(int pass) { return .5f * float(pass / 2 + 1); }

// Adds up the furthest look of each pair, rounded up, then turns blurred pixels into full ones: 4
// passes with DownSample 1 give 2 + 4 = 6, and 6 << 1 = 12.
int BlurPass::Reach() const {
    constexpr float kFarthest = 3.2308f;   // steps that blur.frag looks away
    int reach = 0;
    for (int pass = 0; pass < _settings.PassesCount; pass += 2) reach += int(std::ceil(StepOf(pass) * kFarthest));
    return reach << _settings.DownSample;
}

void BlurPass::Configure(glm::ivec2 camera) {
    // At least 1, as a small size halved often would come to 0.
    const glm::ivec2 size = glm::max(camera >> _settings.DownSample, 1);
    for (RenderTarget& target : _tmpBlurRT)
        if (target.Size() != size) target = RenderTarget(size, TextureFormat::Grey);
}

// Even passes go sideways into target 0, odd ones up and down into target 1, so none reads what it
// writes. Without passes the source itself comes back.
const Texture& BlurPass::Execute(Brush& brush, const Texture& source) {
    const Texture* from = &source;
    for (int pass = 0; pass < _settings.PassesCount; pass++) {
        const RenderTarget& to = _tmpBlurRT[pass % 2];
        const glm::vec2 step = StepOf(pass) / glm::vec2(to.Size());
        brush.Blit(_blurMaterial, *from, to, pass % 2 == 0 ? glm::vec2(step.x, 0) : glm::vec2(0, step.y));
        from = &to.Picture();
    }
    return *from;
}

void OutlinePass::Execute(Brush& brush, const Texture& shape, const Texture& blurred, const glm::vec4& part,
                          const RenderTarget& to) const {
    to.Bind();
    glEnable(GL_BLEND);
    // The colour is added unscaled and what lies beneath is dimmed by its alpha, so it counts as
    // already multiplied by it.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    _material.Use();
    _material.Set("uPart", part);
    _material.Set("uMask", shape);
    _material.Set("uAround", blurred);
    brush.DrawPart();
    glDisable(GL_BLEND);
}

OutlineFeature::OutlineFeature(const GraphicsDevice& device, const Program& overrideMaterial,
                               const Program& blurMaterial)
    : _renderPass(overrideMaterial),
      _blurPass(ReadRecords<BlurPass::Settings>(std::filesystem::path(device.ShaderFolder()) / "outline.json"),
                blurMaterial),
      _outlinePass(device.LoadProgram("outline", "outline")) {}

void OutlineFeature::Draw(Brush& brush, const SceneFrame& frame, const Camera& camera, const glm::mat4& view,
                          const RenderTarget& to) {
    for (const DrawnFigure& figure : frame.Figures)
        if (figure.Outlined) Draw(brush, figure, camera, view, to);
}

void OutlineFeature::Draw(Brush& brush, const DrawnFigure& figure, const Camera& camera, const glm::mat4& view,
                          const RenderTarget& to) {
    // Only the part of the picture around the figure is touched.
    const glm::vec3 half = (figure.Mesh->High() - figure.Mesh->Low()) * .5f;
    const glm::vec3 middle = figure.Place * glm::vec4((figure.Mesh->High() + figure.Mesh->Low()) * .5f, 1);
    const float radius = glm::length(half) * glm::length(glm::vec3(figure.Place[1])) * 1.2f;
    // ToPixel counts down from the top, while OpenGL counts up from the bottom.
    const glm::vec2 pixel = camera.ToPixel(middle), at(pixel.x, float(camera.Size.y) - pixel.y);
    const auto around = [&](int more) {
        const glm::vec2 reach(camera.TileWidth(middle) * radius + float(more));
        const auto within = [&](glm::vec2 corner) { return glm::clamp(glm::ivec2(corner), {0, 0}, camera.Size); };
        return glm::ivec4(within(at - reach), within(at + reach));
    };
    const int blur = _blurPass.Reach();
    const glm::ivec4 seen = around(blur);
    // Clamping squeezes a figure beyond the edge to nothing: at a width of 1080, 1100 to 1300
    // becomes 1080 to 1080.
    if (seen.x >= seen.z || seen.y >= seen.w) return;

    _renderPass.Configure(camera.Size);
    _blurPass.Configure(camera.Size);
    // What the blur reads must be clean, too: beyond it another figure's shape may stand.
    const glm::ivec4 read = around(2 * blur + 2);
    const auto drawOnlyThere = [&](glm::ivec2 size) {
        // Multiplied before dividing, as these are whole numbers: 300 * 540 / 1080 is 150, but 300
        // / 1080 alone would be 0.
        const glm::ivec4 part = read * glm::ivec4(size, size) / glm::ivec4(camera.Size, camera.Size);
        glScissor(part.x, part.y, part.z - part.x, part.w - part.y);
    };
    glEnable(GL_SCISSOR_TEST);
    drawOnlyThere(camera.Size);
    _renderPass.Execute(brush, figure, view);
    drawOnlyThere(_blurPass.Size());
    const Texture& blurred = _blurPass.Execute(brush, _renderPass.Shape());
    // Off before the last step, which draws on the full picture: the rectangle made for the blur's
    // size would cut the line.
    glDisable(GL_SCISSOR_TEST);
    _outlinePass.Execute(brush, _renderPass.Shape(), blurred, glm::vec4(seen) / glm::vec4(camera.Size, camera.Size),
                         to);
}

}   // namespace platform
