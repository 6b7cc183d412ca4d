#include "platform/render/SceneRenderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <random>

#include "platform/render/FigureMesh.h"
#include "platform/render/SceneLight.h"
#include "platform/window/GraphicsDevice.h"

namespace platform {

namespace {

constexpr int kStillShadowSize = 2048;
constexpr int kCell = 32;   // pixels; moving shadows are looked for in whole cells

constexpr QuadBatch::Input kCellInputs[] = {{2, 0}};
constexpr QuadBatch::Input kMarkInputs[] = {
    {2, offsetof(TileMark, Centre)}, {2, offsetof(TileMark, Kind), true}, {1, offsetof(TileMark, Size)}};
constexpr QuadBatch::Input kGlowInputs[] = {{3, offsetof(Glow, Place)},
                                            {2, offsetof(Glow, Size)},
                                            {4, offsetof(Glow, Colour)},
                                            {1, offsetof(Glow, Kind), true},
                                            {1, offsetof(Glow, Turn)}};
constexpr QuadBatch::Input kEffectInputs[] = {{3, 0},
                                              {3, 12},
                                              {3, 24},
                                              {3, 36},
                                              {4, offsetof(EffectQuad, Along)},
                                              {4, offsetof(EffectQuad, Colour)},
                                              {4, offsetof(EffectQuad, Core)}};

std::uint32_t NewLayout() {
    std::uint32_t name = 0;
    glGenVertexArrays(1, &name);
    return name;
}

/// Uneven stone: five layers of noise, each finer and fainter, that join at the edges.
Texture StoneNoise() {
    constexpr int kSize = 256;
    std::vector<float> sum(kSize * kSize, 0.f), lattice;
    std::minstd_rand random(77);
    float strength = .5f;
    for (int cells = 8; cells <= 128; cells *= 2, strength *= .62f) {
        lattice.resize(std::size_t(cells) * cells);
        for (float& value : lattice) value = float(random() % 65536) / 65536;
        const auto at = [&](int x, int y) { return lattice[std::size_t(y % cells) * cells + x % cells]; };
        for (int y = 0; y < kSize; y++)
            for (int x = 0; x < kSize; x++) {
                const float u = float(x) * cells / kSize, v = float(y) * cells / kSize;
                const int i = int(u), j = int(v);
                const float a = glm::smoothstep(0.f, 1.f, u - i), b = glm::smoothstep(0.f, 1.f, v - j);
                sum[std::size_t(y) * kSize + x] +=
                    strength *
                    (glm::mix(glm::mix(at(i, j), at(i + 1, j), a), glm::mix(at(i, j + 1), at(i + 1, j + 1), a), b) -
                     .5f);
            }
    }
    std::vector<std::uint8_t> bytes;
    for (const float value : sum) bytes.push_back(std::uint8_t(std::clamp(128 + value * 230, 0.f, 255.f)));
    Texture noise({kSize, kSize}, TextureFormat::Grey, bytes.data(), TextureEdge::Repeat);
    noise.MakeMipmaps();
    return noise;
}

/// A flame's unrest. Each lamp has its own.
float Flicker(float time, std::size_t lamp) {
    const float own = float(lamp);
    return 1 + .10f * std::sin(time * (11 - 1.9f * own) + 2 * own) + .06f * std::sin(time * (23.7f - 4.4f * own));
}

/// Joint matrices as the shaders want them: three rows each, already in the world.
using Rows = std::array<glm::vec4, 3 * kMostJoints>;
void PutRows(Rows& rows, int joint, const glm::mat4& place) {
    for (int row = 0; row < 3; row++)
        rows[std::size_t(joint * 3 + row)] = {place[0][row], place[1][row], place[2][row], place[3][row]};
}

}   // namespace

SceneRenderer::SceneRenderer(const GraphicsDevice& device) : _noVertices(NewLayout()), _noise(StoneNoise()) {
    constexpr std::string_view kStill[] = {"STILL"}, kDissolving[] = {"DISSOLVING"}, kShadowed[] = {"SHADOWED"};
    _surface = device.LoadProgram("surface", "surface");
    _stillSurface = device.LoadProgram("surface", "surface", kStill);
    _dissolving = device.LoadProgram("surface", "surface", kDissolving);
    _shape = device.LoadProgram("shape", "shape");
    _dissolvingShape = device.LoadProgram("shape", "shape", kDissolving);
    _ground = device.LoadProgram("full", "ground");
    _copy = device.LoadProgram("full", "still");
    _shadowed = device.LoadProgram("still", "still", kShadowed);
    _lamp = device.LoadProgram("outline", "lamp");
    _foot = device.LoadProgram("foot", "foot");
    _mark = device.LoadProgram("mark", "mark");
    _glow = device.LoadProgram("glow", "glow");
    _effect = device.LoadProgram("effect", "effect");
    _bright = device.LoadProgram("full", "bright");
    _blur = device.LoadProgram("full", "blur");
    _grade = device.LoadProgram("full", "grade");
    _outline = device.LoadProgram("outline", "outline");

    constexpr QuadBatch::Input kFootInputs[] = {{4, offsetof(Foot, Place)}, {1, offsetof(Foot, Strength)}};
    _cellBatch = QuadBatch(sizeof(glm::vec2), kCellInputs);
    _footBatch = QuadBatch(sizeof(Foot), kFootInputs);
    _markBatch = QuadBatch(sizeof(TileMark), kMarkInputs);
    _glowBatch = QuadBatch(sizeof(Glow), kGlowInputs);
    _effectBatch = QuadBatch(sizeof(EffectQuad), kEffectInputs);
    _stillShadows = RenderTarget(glm::ivec2(kStillShadowSize), TextureFormat::Shadow);
}

void SceneRenderer::UseQuality(const RenderQuality& quality) {
    _quality = quality;
    _size = {};   // the targets are made anew
}

void SceneRenderer::Fit(glm::ivec2 size) {
    if (size == _size) return;
    _size = size;
    _margin = std::max(8, size.x / 50);
    _stillKey.clear();
    const glm::ivec2 kept = size + 2 * _margin;
    _lit = RenderTarget(kept, TextureFormat::Light);
    _shaded = RenderTarget(kept, TextureFormat::Light);
    _depth = RenderTarget(kept, TextureFormat::Depth);
    _movingShadows = RenderTarget(glm::ivec2(_quality.ShadowSize), TextureFormat::Shadow);
    const bool smooth = _quality.Samples > 1;
    _smooth = smooth ? RenderTarget(size, TextureFormat::Light, {.Depth = true, .Samples = _quality.Samples})
                     : RenderTarget();
    _picture = RenderTarget(size, TextureFormat::Light, {.Depth = !smooth});
    for (int i = 0; i < 2; i++) {
        _near[i] = RenderTarget(glm::max(size / 4, 1), TextureFormat::Rgba);
        _far[i] = RenderTarget(glm::max(size / 12, 1), TextureFormat::Rgba);
        _around[i] = RenderTarget(glm::max(size / 2, 1), TextureFormat::Grey);
    }
    _figure = RenderTarget(size, TextureFormat::Grey);
}

SceneRenderer::Uniforms SceneRenderer::UniformsOf(const SceneFrame& frame, const Camera& camera) const {
    const SceneLight& light = *frame.Light;
    const glm::vec3 key = glm::normalize(light.KeyDirection);
    const float reach = light.ShadowReach;
    const glm::mat4 toMap = glm::translate(glm::mat4(1), glm::vec3(.5f)) * glm::scale(glm::mat4(1), glm::vec3(.5f));

    Uniforms u{};
    // A nudge moves the picture by whole pixels, so that it stays in step with the copy of what stands still.
    const glm::vec2 nudge = glm::vec2(camera.Nudge.x, -camera.Nudge.y) * 2.f / glm::vec2(camera.Size);
    u.View = glm::translate(glm::mat4(1), glm::vec3(nudge, 0)) * camera.Projection * camera.View;
    u.FromPicture = glm::inverse(u.View);
    u.Shadow = toMap * glm::ortho(-reach, reach, -reach, reach, 2.f, 28.f) *
               glm::lookAt(light.ShadowMiddle + key * 14.f, light.ShadowMiddle, glm::vec3(0, 0, -1));
    u.Eye = {camera.Eye, frame.Time};
    u.Right = {camera.View[0][0], camera.View[1][0], camera.View[2][0], 0};
    u.Up = {camera.View[0][1], camera.View[1][1], camera.View[2][1], 0};
    u.KeyDirection = {key, 0};
    u.Key = {light.Key, 0};
    u.Sky = {light.Sky, 0};
    u.Ground = {light.Ground, 0};
    u.Rim = {light.Rim, 0};
    u.FogNear = {light.FogNear, 0};
    u.FogDeep = {light.FogDeep, 0};
    u.FogReach = light.FogReach;
    u.FogMore = {light.FogDown, light.FogAbove, 0};
    u.Pool = light.Pool;
    for (std::size_t i = 0; i < 4; i++) {
        const bool lit = i < light.Lamps.size();
        u.Lamps[i] = lit ? glm::vec4(light.Lamps[i].Place, light.Lamps[i].Reach) : glm::vec4(0, 0, 0, 1);
        u.LampColours[i] = lit ? glm::vec4(light.Lamps[i].Colour, 0) : glm::vec4(0);
    }
    return u;
}

void SceneRenderer::Publish(const Uniforms& uniforms) {
    _uniforms.Stream(std::as_bytes(std::span(&uniforms, 1)));
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _uniforms.Name());
}

void SceneRenderer::LayJoints(const Program& program, const DrawnFigure& figure) {
    Rows rows;
    const int joints = figure.Joints ? std::min(figure.Mesh->Joints(), kMostJoints) : figure.Mesh->Joints();
    for (int i = 0; i < joints; i++)
        PutRows(rows, i, figure.Joints ? figure.Place * (*figure.Joints)[std::size_t(i)] : figure.Place);
    program.Set("uJoints", std::span(rows).first(std::size_t(joints) * 3));
    _work.DrawCalls++;
    _work.Triangles += figure.Mesh->Triangles();
}

int SceneRenderer::LayPieces(const Program& program, std::span<const DrawnPiece> pieces) {
    Rows rows;
    int count = 0;
    while (count < kMostJoints && std::size_t(count) < pieces.size() &&
           pieces[std::size_t(count)].Mesh == pieces[0].Mesh) {
        PutRows(rows, count, pieces[std::size_t(count)].Place);
        count++;
    }
    program.Set("uJoints", std::span(rows).first(std::size_t(count) * 3));
    _work.DrawCalls++;
    _work.Triangles += pieces[0].Mesh->Triangles() * count;
    return count;
}

void SceneRenderer::DrawFull() {
    glBindVertexArray(_noVertices);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    _work.DrawCalls++;
}

void SceneRenderer::Draw(const SceneFrame& frame, const Camera& camera, const RenderTarget& to) {
    _work = {};
    Fit(camera.Size);
    Uniforms uniforms = UniformsOf(frame, camera);
    glDisable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    if (StillIsNew(frame, uniforms)) DrawStill(frame, UniformsOf(frame, camera));

    for (std::size_t i = 0; i < 4; i++) uniforms.LampColours[i] *= Flicker(frame.Time, i);
    if (!frame.Lights.empty()) {
        uniforms.Lamps[3] = {frame.Lights.back().Place, frame.Lights.back().Reach};
        uniforms.LampColours[3] = {frame.Lights.back().Colour, 0};
    }
    Publish(uniforms);
    DrawMovingShadows(frame);

    const RenderTarget& picture = _quality.Samples > 1 ? _smooth : _picture;
    picture.Bind();
    FindShadowedCells(frame, camera);
    CopyStill(camera);
    if (!frame.Lights.empty()) LightStill(frame.Lights.back(), camera);
    DrawFloor(frame);
    DrawFigures(frame);
    DrawEffects(frame);
    DrawGlows(frame);
    if (_quality.Samples > 1) picture.CopyTo(_picture);

    glDisable(GL_DEPTH_TEST);
    Develop(frame, to);
    DrawOutlines(frame, camera, to);
}

// ---- what stands still

bool SceneRenderer::StillIsNew(const SceneFrame& frame, const Uniforms& uniforms) {
    // All that the kept picture depends on, byte for byte.
    _newKey.clear();
    const auto add = [this](const auto& value) {
        const auto bytes = std::as_bytes(std::span(&value, 1));
        _newKey.insert(_newKey.end(), bytes.begin(), bytes.end());
    };
    Uniforms lasting = uniforms;
    lasting.Eye.w = 0;
    add(lasting);
    add(frame.Light->Above);
    add(frame.Light->Below);
    for (const DrawnFigure& figure : frame.Still) {
        add(figure.Mesh);
        add(figure.Place);
        add(figure.Flash);
        add(figure.Lift);
        add(figure.FootRadius);
        for (int i = 0; figure.Joints && i < figure.Mesh->Joints(); i++) add((*figure.Joints)[std::size_t(i)]);
    }
    std::swap(_stillKey, _newKey);
    return _stillKey != _newKey;
}

void SceneRenderer::DrawStill(const SceneFrame& frame, Uniforms uniforms) {
    _work.StillDrawn = true;
    const glm::ivec2 size = _lit.Size();
    const glm::vec2 inner = glm::vec2(_size) / glm::vec2(size);
    uniforms.View = glm::scale(glm::mat4(1), glm::vec3(inner, 1)) * uniforms.View;
    Publish(uniforms);
    const glm::mat4 toClip = glm::translate(glm::mat4(1), glm::vec3(-1)) * glm::scale(glm::mat4(1), glm::vec3(2));

    _stillShadows.Bind();
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 3);
    _shape.Use();
    _shape.Set("uTo", toClip * uniforms.Shadow);
    for (const DrawnFigure& figure : frame.Still)
        if (figure.CastsShadow) {
            LayJoints(_shape, figure);
            figure.Mesh->DrawStanding();
        }
    glDisable(GL_POLYGON_OFFSET_FILL);

    _depth.Bind();
    glClear(GL_DEPTH_BUFFER_BIT);
    _shape.Set("uTo", uniforms.View);
    for (const DrawnFigure& figure : frame.Still) {
        LayJoints(_shape, figure);
        figure.Mesh->DrawShape();
    }

    // Smooth edges need much memory, so the picture is made in strips.
    const int height = std::min(size.y, std::max(64, 400'000 / size.x));
    const RenderTarget strip({size.x, height}, TextureFormat::Light, {.Depth = true, .Samples = 4, .Colours = 2});
    const RenderTarget plain(strip.Size(), TextureFormat::Light);   // a copy that merges samples cannot move them, too
    const bool fogged = frame.Light->Above.x < 0;
    for (int low = 0; low < size.y; low += height) {
        strip.Bind();
        glViewport(0, -low, size.x, size.y);
        glClear(GL_DEPTH_BUFFER_BIT);
        glDisable(GL_DEPTH_TEST);
        _ground.Use();
        _ground.Set("uAbove", fogged ? frame.Light->FogNear : frame.Light->Above);
        _ground.Set("uBelow", fogged ? frame.Light->FogNear : frame.Light->Below);
        DrawFull();
        glEnable(GL_DEPTH_TEST);
        _stillSurface.Use();
        _stillSurface.Set("uStillShadows", _stillShadows.Picture());
        _stillSurface.Set("uNoise", _noise);
        _stillSurface.Set("uGrain", 1.f);
        for (const DrawnFigure& figure : frame.Still) {
            _stillSurface.Set("uFlash", figure.Flash);
            _stillSurface.Set("uLift", figure.Lift);
            LayJoints(_stillSurface, figure);
            figure.Mesh->Draw();
        }
        DrawFeet(frame.Still);
        strip.CopyTo(plain, 0);
        plain.CopyTo(_lit, 0, low);
        strip.CopyTo(plain, 1);
        plain.CopyTo(_shaded, 0, low);
    }
}

// ---- the frame

void SceneRenderer::DrawMovingShadows(const SceneFrame& frame) {
    const glm::mat4 toClip = glm::translate(glm::mat4(1), glm::vec3(-1)) * glm::scale(glm::mat4(1), glm::vec3(2));
    const glm::mat4 to = toClip * UniformsOf(frame, Camera{}).Shadow;
    _movingShadows.Bind();
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 3);
    for (const bool dissolving : {false, true}) {
        const Program& program = dissolving ? _dissolvingShape : _shape;
        program.Use();
        program.Set("uTo", to);
        for (const DrawnFigure& figure : frame.Figures) {
            if (!figure.CastsShadow || figure.Dissolving != dissolving) continue;
            program.Set("uTop", figure.DissolveAt);
            LayJoints(program, figure);
            figure.Mesh->DrawStanding();
        }
    }
    _shape.Use();
    for (std::size_t i = 0; i < frame.Pieces.size();) {
        const int count = LayPieces(_shape, std::span(frame.Pieces).subspan(i));
        frame.Pieces[i].Mesh->DrawStanding(count);
        i += std::size_t(count);
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void SceneRenderer::FindShadowedCells(const SceneFrame& frame, const Camera& camera) {
    const glm::ivec2 count = (_size + kCell - 1) / kCell;
    _cellTaken.assign(std::size_t(count.x) * std::size_t(count.y), 0);
    _cells.clear();
    const glm::vec3 away = -glm::normalize(frame.Light->KeyDirection);
    const auto take = [&](const glm::vec3& low, const glm::vec3& high) {
        glm::vec2 from(1e9f), to(-1e9f);
        for (int corner = 0; corner < 8; corner++) {
            const glm::vec2 pixel =
                camera.ToPixel({corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z});
            from = glm::min(from, pixel);
            to = glm::max(to, pixel);
        }
        const glm::ivec2 first = glm::max(glm::ivec2(glm::floor(from / float(kCell))), 0);
        const glm::ivec2 last = glm::min(glm::ivec2(glm::floor(to / float(kCell))), count - 1);
        for (int y = first.y; y <= last.y; y++)
            for (int x = first.x; x <= last.x; x++) {
                char& taken = _cellTaken[std::size_t(y) * std::size_t(count.x) + std::size_t(x)];
                if (!taken) _cells.push_back({x, y});
                taken = 1;
            }
    };
    // A shadow is the figure's box, moved away from the light until it lies below the floor.
    const auto takeShadow = [&](const FigureMesh& mesh, const glm::mat4& place, float loose) {
        glm::vec3 low(1e9f), high(-1e9f);
        for (int corner = 0; corner < 8; corner++) {
            const glm::vec3 own(corner & 1 ? mesh.High().x : mesh.Low().x, corner & 2 ? mesh.High().y : mesh.Low().y,
                                corner & 4 ? mesh.High().z : mesh.Low().z);
            const glm::vec3 at = place * glm::vec4(own, 1);
            low = glm::min(low, at);
            high = glm::max(high, at);
        }
        low -= loose;
        high += loose;
        const float way = away.y < -.05f ? std::min((high.y + .1f) / -away.y, 6.f) : 6.f;
        const glm::vec3 middle = (low + high) * .5f, half = (high - low) * .5f;
        const int steps = std::max(1, int(std::ceil(way / .6f)));
        for (int i = 0; i <= steps; i++) {
            // Only what reaches the floor or a wall matters: the slice of the box that has just come down.
            const glm::vec3 at = middle + away * (way * float(i) / float(steps));
            take({at.x - half.x, std::max(at.y - half.y, -.1f), at.z - half.z},
                 {at.x + half.x, std::max(at.y + half.y, 0.f), at.z + half.z});
        }
    };
    for (const DrawnFigure& figure : frame.Figures)
        if (figure.CastsShadow) takeShadow(*figure.Mesh, figure.Place, .15f);
    for (const DrawnPiece& piece : frame.Pieces) takeShadow(*piece.Mesh, piece.Place, 0);

    for (glm::vec2& cell : _cells) cell.y = float(_size.y) / kCell - 1 - cell.y;   // the card counts from below
}

void SceneRenderer::CopyStill(const Camera& camera) {
    const glm::ivec2 from(_margin - camera.Nudge.x, _margin + camera.Nudge.y);
    const auto prepare = [&](const Program& program) {
        program.Use();
        program.Set("uLit", _lit.Picture());
        program.Set("uDepth", _depth.Picture());
        program.Set("uFrom", from);
    };
    glDepthFunc(GL_ALWAYS);
    prepare(_copy);
    DrawFull();
    glDepthFunc(GL_LEQUAL);

    glDisable(GL_DEPTH_TEST);
    prepare(_shadowed);
    _shadowed.Set("uShaded", _shaded.Picture());
    _shadowed.Set("uMovingShadows", _movingShadows.Picture());
    _shadowed.Set("uPixel", 1.f / glm::vec2(_size));
    _shadowed.Set("uCell", float(kCell) / glm::vec2(_size));
    _cellBatch.Draw(_cells);
    _work.DrawCalls++;
    glEnable(GL_DEPTH_TEST);
}

void SceneRenderer::LightStill(const PointLight& light, const Camera& camera) {
    const glm::vec2 middle = camera.ToPixel(light.Place), reach(camera.TileWidth(light.Place) * light.Reach);
    const glm::vec2 low = (middle - reach) / glm::vec2(_size), high = (middle + reach) / glm::vec2(_size);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    _lamp.Use();
    _lamp.Set("uPart", glm::vec4(low.x, 1 - high.y, high.x, 1 - low.y));
    _lamp.Set("uDepth", _depth.Picture());
    _lamp.Set("uShaded", _shaded.Picture());
    _lamp.Set("uPixel", 1.f / glm::vec2(_size));
    _lamp.Set("uFrom", glm::ivec2(_margin - camera.Nudge.x, _margin + camera.Nudge.y));
    _lamp.Set("uLamp", glm::vec4(light.Place, light.Reach));
    _lamp.Set("uColour", light.Colour);
    glBindVertexArray(_noVertices);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    _work.DrawCalls++;
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
}

void SceneRenderer::DrawFeet(std::span<const DrawnFigure> figures) {
    _feet.clear();
    for (const DrawnFigure& figure : figures)
        if (figure.FootRadius > 0) {
            // A leap takes the figure away from its spot, which grows faint.
            const glm::vec3 place = figure.Place[3];
            const float strength = figure.FootStrength / (1 + 2 * std::max(0.f, place.y - figure.Floor));
            _feet.push_back({{place.x + .03f, figure.Floor + .028f, place.z + .02f, figure.FootRadius}, strength});
        }
    // Paint on the floor covers its colours and leaves its glow.
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    _foot.Use();
    _footBatch.Draw(_feet);
    _work.DrawCalls++;
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

void SceneRenderer::DrawFloor(const SceneFrame& frame) {
    DrawFeet(frame.Figures);
    glEnable(GL_BLEND);
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    _mark.Use();
    _markBatch.Draw(frame.Marks);
    _work.DrawCalls++;
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

void SceneRenderer::DrawFigures(const SceneFrame& frame) {
    for (const bool dissolving : {false, true}) {
        const Program& program = dissolving ? _dissolving : _surface;
        program.Use();
        program.Set("uStillShadows", _stillShadows.Picture());
        program.Set("uMovingShadows", _movingShadows.Picture());
        program.Set("uNoise", _noise);
        program.Set("uGrain", 1.f);
        if (dissolving) glDisable(GL_CULL_FACE);   // one sees into what has burnt open
        for (const DrawnFigure& figure : frame.Figures) {
            if (figure.Dissolving != dissolving) continue;
            program.Set("uFlash", figure.Flash);
            program.Set("uLift", figure.Lift);
            program.Set("uDissolve", glm::vec3(figure.DissolveAt, figure.DissolveNoise, figure.DissolveEdge));
            LayJoints(program, figure);
            figure.Mesh->Draw();
        }
    }
    glEnable(GL_CULL_FACE);
    _surface.Use();
    _surface.Set("uFlash", glm::vec4(0));
    _surface.Set("uLift", 1.f);
    for (std::size_t i = 0; i < frame.Pieces.size();) {
        const int count = LayPieces(_surface, std::span(frame.Pieces).subspan(i));
        frame.Pieces[i].Mesh->Draw(count);
        i += std::size_t(count);
    }
}

void SceneRenderer::DrawEffects(const SceneFrame& frame) {
    glEnable(GL_BLEND);
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    _effect.Use();
    // Smoke hides the glow behind it. What shines gives a third of its strength to the glow: more bleaches it.
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
    _effectBatch.Draw(frame.Smoke);
    glBlendColor(0, 0, 0, .34f);
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_CONSTANT_ALPHA, GL_ONE);
    _effectBatch.Draw(frame.Shine);
    _work.DrawCalls += !frame.Smoke.empty() + !frame.Shine.empty();
}

void SceneRenderer::DrawGlows(const SceneFrame& frame) {
    const SceneLight& light = *frame.Light;
    _glows.assign(frame.Glows.begin(), frame.Glows.end());
    for (std::size_t i = 0; i < light.Glows.size(); i++) {
        _glows.push_back(light.Glows[i]);
        if (light.Glows[i].Kind == GlowKind::Soft) _glows.back().Colour.a *= Flicker(frame.Time, i % 4);
    }
    const SceneLight::Air& air = light.Dust;
    std::minstd_rand random(7);
    const auto between = [&random](float low, float high) {
        return low + (high - low) * (float(random() % 65536) / 65536);
    };
    for (int i = 0; i < air.Count; i++) {
        const float speed = air.Falls ? -between(.35f, .7f) : between(-.03f, .05f), phase = between(0, 6.3f);
        glm::vec3 place(between(air.Low.x, air.High.x), between(0, 1), between(air.Low.z, air.High.z));
        place.y =
            air.Low.y + (air.High.y - air.Low.y) * glm::fract(place.y + speed * frame.Time / (air.High.y - air.Low.y));
        place.x += .12f * std::sin(frame.Time * .5f + phase);
        _glows.push_back(
            {place, glm::vec2(between(air.Size.x, air.Size.y)), {air.Colour, between(.25f, .8f)}, GlowKind::Speck});
    }
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE);
    _glow.Use();
    _glowBatch.Draw(_glows);
    _work.DrawCalls++;
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

// ---- from light to a picture

void SceneRenderer::Pass(const Program& program, const Texture& from, const RenderTarget& to, glm::vec2 step) {
    to.Bind();
    program.Use();
    program.Set("uPicture", from);
    program.Set("uStep", step);
    DrawFull();
}

void SceneRenderer::Develop(const SceneFrame& frame, const RenderTarget& to) {
    const glm::vec2 near = 1.f / glm::vec2(_near[0].Size()), far = 1.f / glm::vec2(_far[0].Size());
    Pass(_bright, _picture.Picture(), _near[0], 1.f / glm::vec2(_size));
    Pass(_blur, _near[0].Picture(), _near[1], {near.x, 0});
    Pass(_blur, _near[1].Picture(), _near[0], {0, near.y});
    Pass(_blur, _near[0].Picture(), _far[1], {far.x, 0});
    Pass(_blur, _far[1].Picture(), _far[0], {0, far.y});
    Pass(_blur, _far[0].Picture(), _far[1], {far.x, 0});
    Pass(_blur, _far[1].Picture(), _far[0], {0, far.y});

    to.Bind();
    _grade.Use();
    _grade.Set("uPicture", _picture.Picture());
    _grade.Set("uNearGlow", _near[0].Picture());
    _grade.Set("uFarGlow", _far[0].Picture());
    _grade.Set("uBloom", frame.Light->Bloom);
    _grade.Set("uVignette", frame.Light->Vignette);
    DrawFull();
}

void SceneRenderer::DrawOutlines(const SceneFrame& frame, const Camera& camera, const RenderTarget& to) {
    for (const DrawnFigure& figure : frame.Figures) {
        if (!figure.Outlined) continue;
        // Only the part of the picture around the figure is touched.
        const glm::vec3 half = (figure.Mesh->High() - figure.Mesh->Low()) * .5f;
        const glm::vec3 middle = figure.Place * glm::vec4((figure.Mesh->High() + figure.Mesh->Low()) * .5f, 1);
        const float radius = glm::length(half) * glm::length(glm::vec3(figure.Place[1])) * 1.2f;
        const glm::vec2 at = camera.ToPixel(middle), reach(camera.TileWidth(middle) * radius + 12);
        const glm::ivec2 low =
            glm::clamp(glm::ivec2(at.x - reach.x, float(_size.y) - at.y - reach.y), glm::ivec2(0), _size);
        const glm::ivec2 high =
            glm::clamp(glm::ivec2(at.x + reach.x, float(_size.y) - at.y + reach.y), glm::ivec2(0), _size);
        if (low.x >= high.x || low.y >= high.y) continue;

        glEnable(GL_SCISSOR_TEST);
        glScissor(low.x, low.y, high.x - low.x, high.y - low.y);
        _figure.Bind();
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        _shape.Use();
        _shape.Set("uTo", UniformsOf(frame, camera).View);
        LayJoints(_shape, figure);
        figure.Mesh->DrawShape();

        glScissor(low.x / 2, low.y / 2, (high.x - low.x) / 2, (high.y - low.y) / 2);
        const glm::vec2 pixel = 1.f / glm::vec2(_around[0].Size());
        Pass(_blur, _figure.Picture(), _around[1], {pixel.x * .5f, 0});
        Pass(_blur, _around[1].Picture(), _around[0], {0, pixel.y * .5f});
        Pass(_blur, _around[0].Picture(), _around[1], {pixel.x, 0});
        Pass(_blur, _around[1].Picture(), _around[0], {0, pixel.y});
        glDisable(GL_SCISSOR_TEST);

        to.Bind();
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        _outline.Use();
        const glm::vec2 all(_size);
        _outline.Set("uPart", glm::vec4(glm::vec2(low + 2) / all, glm::vec2(high - 2) / all));
        _outline.Set("uMask", _figure.Picture());
        _outline.Set("uAround", _around[0].Picture());
        glBindVertexArray(_noVertices);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        glDisable(GL_BLEND);
    }
}

}   // namespace platform
