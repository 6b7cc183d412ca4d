/*
 * Draws what stands still once into a kept picture with its depth and shadows; each frame then
 * copies that, adds moving shadows and passing light, draws figures, marks and effects over it and
 * turns the light into the final picture. Begin comes before all drawing: it picks the scene's
 * memory (_now), the shared surfaces (_work) and finds out whether the kept picture is out of
 * date. StillRows tells how far its renewal has come: nothing, shadows, then depth and a count of
 * rows. Draw finishes what a frame needs, while Prepare does the costly part in portions over
 * several calls.
 */
#include "platform/render/SceneRenderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <glm/gtc/matrix_transform.hpp>
#include <limits>

#include "platform/figures/Turns.h"
#include "platform/render/FigureMesh.h"
#include "platform/render/SceneLight.h"
#include "platform/render/StoneNoise.h"
#include "platform/window/GraphicsDevice.h"

namespace platform {

namespace {

constexpr int kStillShadowSize = 2048;   // kept.frag knows it, too

constexpr Batch::Input kCellInputs[] = {{2, 0}};
// Kind and Neighbours are read together as two integers, so they must stay side by side in
// TileMark.
constexpr Batch::Input kMarkInputs[] = {
    {2, offsetof(TileMark, Centre)}, {2, offsetof(TileMark, Kind), true}, {1, offsetof(TileMark, Size)}};
constexpr Batch::Input kGlowInputs[] = {{3, offsetof(Glow, Place)},
                                        {2, offsetof(Glow, Size)},
                                        {4, offsetof(Glow, Colour)},
                                        {1, offsetof(Glow, Kind), true},
                                        {1, offsetof(Glow, Turn)}};
constexpr Batch::Input kEffectInputs[] = {{3, offsetof(EffectVertex, Place)}, {2, offsetof(EffectVertex, Corner)},
                                          {1, offsetof(EffectVertex, Shape)}, {4, offsetof(EffectVertex, Colour)},
                                          {3, offsetof(EffectVertex, Core)},  {1, offsetof(EffectVertex, Number)}};

// Places in a shadow map go from 0 to 1, those in a picture from -1 to 1.
const glm::mat4 kClipToMap = Moved(glm::vec3(.5f)) * Scaled(glm::vec3(.5f));
// Undoes kClipToMap where a shadow map is drawn into: 0 becomes -1 and 1 stays 1.
const glm::mat4 kMapToClip = Moved(glm::vec3(-1)) * Scaled(glm::vec3(2));

/// Paint and light before solid things: they hide it, and it hides nothing.
class Overlay {
public:
    // The destructor sets fixed values and not those found here, so two of these must not overlap,
    // and one must live until its last draw. The first two factors are for colour, the others for
    // alpha, which holds the glow.
    Overlay(GLenum from, GLenum to, GLenum glowFrom, GLenum glowTo) {
        glEnable(GL_BLEND);
        glDepthMask(GL_FALSE);
        glDisable(GL_CULL_FACE);
        Blend(from, to, glowFrom, glowTo);
    }
    void Blend(GLenum from, GLenum to, GLenum glowFrom, GLenum glowTo) {
        glBlendFuncSeparate(from, to, glowFrom, glowTo);
    }
    ~Overlay() {
        glEnable(GL_CULL_FACE);
        glDepthMask(GL_TRUE);
        glDisable(GL_BLEND);
    }
    Overlay(const Overlay&) = delete;
};

}   // namespace

SceneRenderer::SceneRenderer(const GraphicsDevice& device) : _device(device), _outline(device, _shape, _blur) {
    constexpr Batch::Input kFootInputs[] = {{4, offsetof(Foot, Place)}, {1, offsetof(Foot, Strength)}};
    _cellBatch = Batch(Batch::Record::Quad, sizeof(glm::vec2), kCellInputs);
    _footBatch = Batch(Batch::Record::Quad, sizeof(Foot), kFootInputs);
    _markBatch = Batch(Batch::Record::Quad, sizeof(TileMark), kMarkInputs);
    _glowBatch = Batch(Batch::Record::Quad, sizeof(Glow), kGlowInputs);
    _effectBatch = Batch(Batch::Record::Corner, sizeof(EffectVertex), kEffectInputs);
    SetQuality(_quality);
}

// Makes one thing at each call, first the noise and then program after program, and returns false
// when nothing is left. So a caller can pause between two of them.
bool SceneRenderer::MakeTool() {
    struct Shader {
        Program SceneRenderer::*Tool;
        const char *Vertex, *Fragment;
        std::string_view Define = {};
    };
    static constexpr Shader kShaders[] = {{&SceneRenderer::_surface, "surface", "surface"},
                                          {&SceneRenderer::_stillSurface, "surface", "kept", "STILL"},
                                          {&SceneRenderer::_dissolving, "surface", "surface", "DISSOLVING"},
                                          {&SceneRenderer::_shape, "shape", "shape"},
                                          {&SceneRenderer::_dissolvingShape, "shape", "shape", "DISSOLVING"},
                                          {&SceneRenderer::_ground, "full", "ground"},
                                          {&SceneRenderer::_shadowed, "still", "still", "SHADOWED"},
                                          {&SceneRenderer::_lamp, "outline", "lamp"},
                                          {&SceneRenderer::_foot, "foot", "foot"},
                                          {&SceneRenderer::_mark, "mark", "mark"},
                                          {&SceneRenderer::_glow, "glow", "glow"},
                                          {&SceneRenderer::_effect, "effect", "effect"},
                                          {&SceneRenderer::_bright, "full", "bright"},
                                          {&SceneRenderer::_blur, "full", "blur"},
                                          {&SceneRenderer::_veil, "full", "veil"},
                                          {&SceneRenderer::_grade, "full", "grade"},
                                          {&SceneRenderer::_copy, "full", "still"}};   // for several samples only
    if (!_noise) {
        _noise = MakeStoneNoise();
        return true;
    }
    // The comparison counts as 1, so with one sample the list ends before _copy. If the quality
    // rises later, the next call loads it; for this _copy must stay the last entry.
    if (_shadersMade >= std::size(kShaders) - (_quality.Samples == 1)) return false;
    const Shader& next = kShaders[_shadersMade++];
    this->*next.Tool =
        _device.LoadProgram(next.Vertex, next.Fragment, std::span(&next.Define, next.Define.empty() ? 0 : 1));
    return true;
}

void SceneRenderer::UseQuality(const RenderQuality& quality) {
    // Zero ends the measuring, after which Judge can no longer replace the quality asked for here.
    _framesToJudge = 0;
    SetQuality(quality);
}

void SceneRenderer::SetQuality(const RenderQuality& quality) {
    _quality = quality;
    // Their surfaces were made for the old number of samples. Memory that callers own is replaced
    // in Fit once its samples differ.
    _targets = {};
    _movingShadows = RenderTarget(glm::ivec2(quality.ShadowSize), TextureFormat::Shadow);
}

// Kept pixels beyond each edge, from which a nudged picture is filled: a width of 800 gives 16 and
// a width of 300 the least, 8, both before Spare is added.
static glm::ivec2 MarginOf(const Camera& camera) { return std::max(8, camera.Size.x / 50) + camera.Spare; }

bool SceneRenderer::Targets::Fits(const Camera& camera, int samples) const {
    return Size == camera.Size && Margin == MarginOf(camera) && Samples == samples;
}

void SceneRenderer::Fit(const Camera& camera, Memory* own) {
    // The second place keeps the size used before. When sizes A, B, A follow each other, the
    // second A finds its picture again by this swap; a third size drives out the older of the two.
    if (!own && !Fits(_targets[0], camera)) std::swap(_targets[0], _targets[1]);
    Memory& memory = own ? *own : _targets[0];
    if (!Fits(memory, camera)) {
        memory.reset();   // first, so that no two take memory at once
        memory = std::make_unique<Targets>(Targets{camera.Size, MarginOf(camera), _quality.Samples});
        memory->Work = WorkshopFor(camera.Size);
    }
    // Plain pointers into memory that is owned elsewhere: they hold for this frame and are set
    // anew by the next Fit.
    _now = memory.get();
    _work = _now->Work.get();
}

// Scenes of equal size and samples share one workshop, since each frame fills its surfaces from
// the start. The list holds weak pointers only, so a workshop goes when the last Targets that uses
// it goes.
std::shared_ptr<SceneRenderer::Workshop> SceneRenderer::WorkshopFor(glm::ivec2 size) {
    // Must come first, because the result of lock() is used below without a check.
    std::erase_if(_workshops, [](const auto& each) { return each.expired(); });
    for (const auto& each : _workshops)
        if (auto known = each.lock(); known->Size == size && known->Samples == _quality.Samples) return known;
    auto made = std::make_shared<Workshop>(Workshop{size, _quality.Samples});
    _workshops.push_back(made);
    return made;
}

// Makes one missing surface at each call and returns false when all are there, so it can be paused
// like MakeTool.
bool SceneRenderer::MakeSurface() {
    // A picture of 800 by 600 with a margin of 16 is kept as 832 by 632 and has glow surfaces of
    // 200 by 150 and 66 by 50. The 1 keeps tiny pictures from having surfaces without a size.
    const glm::ivec2 size = _now->Size, kept = size + 2 * _now->Margin, quarter = glm::max(size / 4, 1),
                     twelfth = glm::max(size / 12, 1);
    const int samples = _now->Samples;
    const bool smooth = samples > 1;
    struct Surface {
        RenderTarget& Place;
        glm::ivec2 Size;
        TextureFormat Format;
        RenderTarget::Options Options = {};
    };
    const Surface all[] = {
        {_now->StillShadows, glm::ivec2(kStillShadowSize), TextureFormat::Shadow},
        {_now->Lit, kept, TextureFormat::Light},
        {_now->Shaded, kept, TextureFormat::Light},
        {_now->Depth, kept, TextureFormat::Depth},
        {_work->Picture, size, TextureFormat::Light, {.Depth = !smooth}},
        {_work->Near[0], quarter, TextureFormat::Light},
        {_work->Near[1], quarter, TextureFormat::Light},
        {_work->Far[0], twelfth, TextureFormat::Light},
        {_work->Far[1], twelfth, TextureFormat::Light},
        {_work->Veil, quarter, TextureFormat::Rgba},
        {_work->Smooth, size, TextureFormat::Light, {.Depth = true, .Samples = samples}},
    };
    // Smooth stands last so that it can be left out with one sample; Picture then has the depth
    // itself.
    for (const Surface& next : std::span(all).first(std::size(all) - !smooth)) {
        if (next.Place.Name()) continue;
        next.Place = RenderTarget(next.Size, next.Format, next.Options);
        return true;
    }
    return false;
}

SceneRenderer::Uniforms SceneRenderer::UniformsOf(const SceneFrame& frame, const Camera& camera) const {
    const SceneLight& light = *frame.Light;
    const glm::vec3 key = glm::normalize(light.KeyDirection);
    const float reach = light.ShadowReach;

    // Zeroed, since StillIsNew compares these bytes: places without a lamp must not hold chance
    // values.
    Uniforms u{};
    u.View = camera.Projection * camera.View;
    // The light looks at ShadowMiddle from 14 tiles away and holds depths from 2 to 28, which is
    // 12 tiles before the middle and 14 behind it. A reach of 6.6 makes the map 13.2 tiles wide.
    // As -z is up here, the key light must not shine straight along z.
    u.Shadow = kClipToMap * glm::ortho(-reach, reach, -reach, reach, 2.f, 28.f) *
               glm::lookAt(light.ShadowMiddle + key * 14.f, light.ShadowMiddle, glm::vec3(0, 0, -1));
    u.Eye = {camera.Eye, frame.Time};
    // glm stores columns, so these three are the first row of the view: the viewer's right in the
    // world. The next line takes the second row, his up.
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
    // At most seven, so that DrawFrame finds a free place for the newest effect. Further lamps in
    // the list are left out.
    const std::size_t lamps = std::min(light.Lamps.size(), kMostLamps - 1);
    for (std::size_t i = 0; i < lamps; i++) {
        u.Lamps[i] = {light.Lamps[i].Place, light.Lamps[i].Reach};
        u.LampColours[i] = {light.Lamps[i].Colour, 0};
    }
    // DrawFrame reads this count back and raises it by one for an effect's light.
    u.FogMore.w = float(lamps);
    return u;
}

// Replaces what all programs read at binding 0, so a changed view holds for every draw until the
// next call.
void SceneRenderer::Publish(const Uniforms& uniforms) {
    _uniforms.Stream(std::as_bytes(std::span(&uniforms, 1)));
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _uniforms.Name());
}

// Solids of one piece that follow each other share a call, with their places laid where a figure
// has its joints. Pieces 1, 1, 2, 1 take three calls, so a grouped list is cheaper. The program
// must already be in use.
template <class DrawCopies>
void SceneRenderer::DrawSolids(const SceneFrame& frame, const Program& program, DrawCopies draw) {
    // Each draw call takes as many neighbours of the same kind as there is room for joints.
    const auto& solids = frame.Effects.Solids;
    for (std::size_t next = 0; next < solids.size();) {
        const int piece = solids[next].Piece;
        JointRows places;
        for (; places.Count() < kMostJoints && next < solids.size() && solids[next].Piece == piece; next++)
            places.Add(solids[next].Place);
        program.Set("uJoints", places.Rows());
        const FigureMesh& mesh = frame.Pieces[std::size_t(piece)];
        draw(mesh, places.Count());
        _brush.Done.DrawCalls++;
        _brush.Done.Triangles += mesh.Triangles() * places.Count();
    }
}

void SceneRenderer::Draw(const SceneFrame& frame, const Camera& camera, const RenderTarget& to, Memory* own) {
    // When the measuring is over, no frame has to wait for the card any more.
    if (_framesToJudge == 0) return DrawFrame(frame, camera, to, own);
    // The card works on its own: only a finished frame tells what it cost.
    using Clock = std::chrono::steady_clock;
    glFinish();
    const Clock::time_point begin = Clock::now();
    DrawFrame(frame, camera, to, own);
    glFinish();
    // A frame that also drew a part of the still picture would look far too slow, so it does not
    // count. Judge may empty _targets and so must come after the drawing.
    if (!_brush.Done.StillDrawn) Judge(std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
}

void SceneRenderer::Judge(double milliseconds) {
    // The best frame counts, since others may have been held up by the game's start. Smooth edges cost up to three
    // times as much, and a frame of 60 a second has 16 ms for everything.
    constexpr double kPlenty = 3.5, kTooMuch = 10;
    _bestFrame = std::min(_bestFrame, milliseconds);
    if (--_framesToJudge > 0) return;
    const bool plain = _quality.Samples == 1;
    // Going up starts another round of measuring; going down does not, so the quality cannot swing
    // to and fro. A plain best of 3 ms leads to the fine quality, and if that then needs 11 ms,
    // plain is final.
    if (plain && _bestFrame < kPlenty) {
        SetQuality(kFineQuality);
        _framesToJudge = kFramesToJudge;
    } else if (!plain && _bestFrame > kTooMuch) {
        SetQuality(kPlainQuality);
    }
    _bestFrame = 1e9;
}

/// Lamps that flicker on the room, too, are kept at their weakest, and each frame adds what is missing.
static float KeptLight(const RenderQuality& quality) { return quality.Flicker ? 1 - kUnrest : 1; }

SceneRenderer::Uniforms SceneRenderer::Begin(const SceneFrame& frame, const Camera& camera, Memory* own) {
    _brush.Done = {};
    Fit(camera, own);
    Uniforms uniforms = UniformsOf(frame, camera);
    // With flicker each lamp is kept at 1 - .16 = .84. This must come before StillIsNew, whose key
    // holds these colours.
    for (glm::vec4& colour : uniforms.LampColours) colour *= KeptLight(_quality);
    glDisable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    // Starts the renewal at the shadows. The old rows stay in Lit until new ones are copied over
    // them.
    if (StillIsNew(frame, uniforms)) _now->StillRows = Targets::kNothing;
    return uniforms;
}

// Lets at most one scene in a frame do its costly work. One that is refused waits and has the next
// frame. If A and B both ask, A goes first and B waits; in the next frame B's turn is kept even
// when A asks earlier, and A then waits for the third. Only addresses are compared, so a scene
// that has gone does no harm beyond an idle frame.
bool SceneRenderer::TakesTurn(const Memory& scene, std::uint64_t frame, bool opens) {
    if (!_opensInSteps) return true;
    if (frame != _turn.Frame) _turn = {.Frame = frame, .Next = _turn.Waiting};
    const bool isNext = !_turn.Taken && (!_turn.Next || _turn.Next == &scene);
    if (opens || (!isNext && !_turn.Waiting)) _turn.Waiting = &scene;
    _turn.Taken |= isNext;
    return isNext;
}

bool SceneRenderer::Prepare(const SceneFrame& frame, const Camera& camera, Memory* own) {
    if (!_opensInSteps) return true;
    // A third of a frame of 60 a second. The card works on its own: only a finished part tells what it cost.
    constexpr std::chrono::milliseconds kMost(5);
    using Clock = std::chrono::steady_clock;
    const Clock::time_point begin = Clock::now();
    // The time is looked at between steps and never within one, so a call may run over by the
    // length of its last step.
    while (MakeTool()) {
        if (Clock::now() - begin > kMost) return false;
    }
    // Runs at every call: if the room or the view has changed since the last one, the still
    // picture begins again with its shadows.
    const Uniforms uniforms = Begin(frame, camera, own);
    while (MakeSurface()) {
        if (Clock::now() - begin > kMost) return false;
    }
    while (!_now->StillIsDrawn()) {
        const Clock::time_point start = Clock::now();
        if (start - begin > kMost) return false;
        // Shadows and depth do not depend on _partPixels, so their time tells nothing about it.
        const bool isRows = _now->StillRows >= 0;
        DrawStillPart(frame, uniforms, _partPixels);
        glFinish();
        const std::chrono::duration<double, std::milli> took = Clock::now() - start;
        if (isRows && !_now->StillIsDrawn()) FitParts(took.count());   // the last one is smaller
    }
    return true;
}

void SceneRenderer::FitParts(double milliseconds) {
    constexpr double kAim = 10;   // with the rest of a frame that leaves 30 of them a second
    // Fewer take longer in all: each part goes through all figures again.
    constexpr double kFewest = 40'000, kMost = 200'000;
    // From 100'000 pixels, 20 ms lead to 50'000 and 2 ms to 200'000. One step at most doubles the
    // size, even if the clock shows no time at all.
    _partPixels = int(std::clamp(_partPixels * std::min(kAim / milliseconds, 2.), kFewest, kMost));
}

void SceneRenderer::DrawFrame(const SceneFrame& frame, const Camera& camera, const RenderTarget& to, Memory* own) {
    MakeTools();
    Uniforms uniforms = Begin(frame, camera, own);
    while (MakeSurface()) {}
    // Without a finished picture from before there is nothing to show meanwhile, so the first one
    // is drawn whole.
    const bool follows = frame.StillFollows && _now->WasDrawn;
    // Even without a limit on pixels a strip has only so many rows, so this takes several rounds.
    // A picture that follows gets one part in each frame.
    while (!_now->StillIsDrawn()) {
        DrawStillPart(frame, uniforms, follows ? _partPixels : std::numeric_limits<int>::max());
        if (follows) break;
    }

    // A nudge moves the picture by whole pixels, so that it stays in step with the copy of what stands still.
    const glm::vec2 nudge = glm::vec2(camera.Nudge.x, -camera.Nudge.y) * 2.f / glm::vec2(camera.Size);
    // The picture is 2 wide here, so 10 pixels of 400 are .05. It comes after the still parts,
    // whose key would otherwise change with every nudge and have the room drawn anew.
    uniforms.View = Moved({nudge, 0}) * uniforms.View;
    // Must follow the nudge, for CopyStill goes back from the pixels on the screen to places in
    // the room.
    uniforms.FromPicture = glm::inverse(uniforms.View);

    const std::size_t lamps = std::size_t(uniforms.FogMore.w);
    // Divides out what Begin multiplied in and puts the present strength there. Scaling leaves the
    // relation of blue to red as it was, so Flicker still tells warm from cold.
    for (std::size_t i = 0; i < lamps; i++)
        uniforms.LampColours[i] *= Flicker(frame.Time, i, uniforms.LampColours[i]) / KeptLight(_quality);
    // Added only now, so that a light that passes gets neither into the kept picture nor into its
    // key.
    if (!frame.Effects.Lights.empty()) {
        const PointLight& newest = frame.Effects.Lights.back();
        uniforms.Lamps[lamps] = {newest.Place, newest.Reach};
        uniforms.LampColours[lamps] = {newest.Colour, 0};
        uniforms.FogMore.w += 1;
    }
    Publish(uniforms);
    // Binds its own target, so it must be done before the picture is bound.
    DrawMovingShadows(frame, uniforms.Shadow);

    const RenderTarget& picture = _quality.Samples > 1 ? _work->Smooth : _work->Picture;
    picture.Bind();
    CopyStill(frame, uniforms, camera);
    // Must come before the figures: it works from the kept depth, which knows nothing of them.
    if (!frame.Effects.Lights.empty()) LightStill(frame.Effects.Lights.back(), camera);
    for (std::size_t i = 0; _quality.Flicker && i < lamps; i++) {
        PointLight missing = frame.Light->Lamps[i];
        // What the kept picture lacks: Flicker goes from .84 to 1.16, so this adds 0 to .32 of the
        // lamp and is never meant to take light away.
        missing.Colour *= Flicker(frame.Time, i, missing.Colour) - KeptLight(_quality);
        LightStill(missing, camera);
    }
    // Flat figures first, then foot spots and marks on top of them, and at last the standing
    // figures, which hide all of these.
    DrawFigures(frame.Figures, true);
    DrawFeet(frame.Figures);
    DrawMarks(frame);
    DrawFigures(frame.Figures, false);
    _surface.Use();
    // The program still holds the values of the last figure drawn with it.
    _surface.Set("uFlash", glm::vec4(0));
    _surface.Set("uLift", 1.f);
    DrawSolids(frame, _surface, [](const FigureMesh& mesh, int copies) { mesh.Draw(copies); });
    DrawEffects(frame);
    // Brings the samples down to one, since Develop reads only Picture.
    if (_quality.Samples > 1) picture.CopyTo(_work->Picture);

    glDisable(GL_DEPTH_TEST);
    Develop(frame, camera, to);
    // Comes after Develop, straight onto the target, so that glow and vignette do not change the
    // line.
    _outline.Draw(_brush, frame, camera, uniforms.View, to);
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
    // The time differs in each frame and would have the room drawn anew each time.
    lasting.Eye.w = 0;
    add(lasting);
    add(frame.Light->Above);
    add(frame.Light->Below);
    for (const DrawnFigure& figure : frame.Still) {
        add(figure.Mesh->Number());
        add(figure.Place);
        add(figure.Lift);
        add(figure.FootRadius);
        for (int i = 0; figure.Joints && i < figure.Mesh->Joints(); i++) add((*figure.Joints)[std::size_t(i)]);
    }
    // The new key is stored at once and the old one is left in _newKey to compare with. So a
    // second call with the same frame returns false, and both lists keep their memory.
    std::swap(_now->StillKey, _newKey);
    return _now->StillKey != _newKey;
}

void SceneRenderer::DrawStillPart(const SceneFrame& frame, Uniforms uniforms, int mostPixels) {
    _brush.Done.StillDrawn = true;
    // The kept picture is larger than the screen, so the view shrinks by that share, 800 / 832 for
    // instance, and a tile stays as many pixels wide. The uniforms are a copy: the caller's view
    // is not touched.
    uniforms.View = Scaled({glm::vec2(_now->Size) / glm::vec2(_now->Lit.Size()), 1}) * uniforms.View;
    Publish(uniforms);
    if (_now->StillRows == Targets::kNothing) DrawStillShadows(frame, uniforms);
    else if (_now->StillRows == Targets::kShadows) DrawStillDepth(frame, uniforms);
    else DrawStillRows(frame, mostPixels);
}

void SceneRenderer::DrawStillShadows(const SceneFrame& frame, const Uniforms& uniforms) {
    _now->StillShadows.Bind();
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    // Pushes the stored depths back a little, or lit surfaces would cast shadows on themselves.
    glPolygonOffset(1.5f, 3);
    _shape.Use();
    _shape.Set("uTo", kMapToClip * uniforms.Shadow);
    for (const DrawnFigure& figure : frame.Still)
        if (figure.CastsShadow) {
            _brush.LayJoints(_shape, figure);
            figure.Mesh->DrawStanding();
        }
    glDisable(GL_POLYGON_OFFSET_FILL);
    _now->StillRows = Targets::kShadows;
}

void SceneRenderer::DrawStillDepth(const SceneFrame& frame, const Uniforms& uniforms) {
    _now->Depth.Bind();
    glClear(GL_DEPTH_BUFFER_BIT);
    _shape.Use();
    _shape.Set("uTo", uniforms.View);
    for (const DrawnFigure& figure : frame.Still) {
        _brush.LayJoints(_shape, figure);
        figure.Mesh->DrawShape();
    }
    // From here on the value counts finished rows, starting at the foot of the picture.
    _now->StillRows = 0;
}

/// Smooth edges need much memory, so the picture is made in strips: each is drawn aside and copied to its place.
/// However few pixels are asked for, all of it takes 24 of them at most, or a large picture would be long in coming.
void SceneRenderer::DrawStillRows(const SceneFrame& frame, int mostPixels) {
    const glm::ivec2 size = _now->Lit.Size();
    // The strip has `height` rows and this part fills `rows` of them. For 832 by 632 the strip
    // gets 100'000 / 832 = 120 rows; 40'000 pixels then fill 48 of them, so the picture takes 14
    // parts.
    const int height = std::min(size.y, std::max(100'000 / size.x, size.y / 12 + 1)), low = _now->StillRows,
              rows = std::min({std::max(mostPixels / size.x, size.y / 24 + 1), height, size.y - low});
    if (_strip.Size() != glm::ivec2(size.x, height)) {
        // Two colours, as one pass fills both kept pictures: the first goes to Lit, the second to
        // Shaded.
        _strip = RenderTarget({size.x, height}, TextureFormat::Light, {.Depth = true, .Samples = 4, .Colours = 2});
        _plainStrip = RenderTarget(_strip.Size(), TextureFormat::Light);
    }
    _strip.Bind();
    // Moves the whole picture down by the rows already done, so that the next ones fall on the
    // foot of the strip. The scissor cuts off what lies above them.
    glViewport(0, -low, size.x, size.y);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, size.x, rows);
    glClear(GL_DEPTH_BUFFER_BIT);
    // With the test off no depth is written either, so the ground stays behind every figure.
    glDisable(GL_DEPTH_TEST);
    const bool fogged = frame.Light->Above.x < 0;
    _ground.Use();
    _ground.Set("uAbove", fogged ? frame.Light->FogNear : frame.Light->Above);
    _ground.Set("uBelow", fogged ? frame.Light->FogNear : frame.Light->Below);
    _brush.DrawFull();
    glEnable(GL_DEPTH_TEST);
    _stillSurface.Use();
    _stillSurface.Set("uStillShadows", _now->StillShadows.Picture());
    _stillSurface.Set("uNoise", _noise);
    for (const DrawnFigure& figure : frame.Still) {
        _stillSurface.Set("uLift", figure.Lift);
        _brush.LayJoints(_stillSurface, figure);
        figure.Mesh->Draw();
    }
    DrawFeet(frame.Still);
    glDisable(GL_SCISSOR_TEST);
    // Goes by way of _plainStrip: first the samples become one, then the rows move to their place
    // in the picture.
    _strip.CopyTo(_plainStrip, 0, 0, rows);
    _plainStrip.CopyTo(_now->Lit, 0, low, rows);
    _strip.CopyTo(_plainStrip, 1, 0, rows);
    _plainStrip.CopyTo(_now->Shaded, 0, low, rows);
    _now->StillRows += rows;
    // The strips are kept from part to part and given up only with the last one.
    if (!_now->StillIsDrawn()) return;
    _strip = {};
    _plainStrip = {};
    glFinish();   // until then a driver may keep what was given up
    _stillPictures++;
    // From now on a renewal may follow in parts, with this picture showing meanwhile.
    _now->WasDrawn = true;
}

// ---- the frame

void SceneRenderer::DrawMovingShadows(const SceneFrame& frame, const glm::mat4& toMap) {
    _movingShadows.Bind();
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 3);
    // Takes the figures in two rounds, one for each program.
    for (const bool dissolving : {false, true}) {
        const Program& program = dissolving ? _dissolvingShape : _shape;
        program.Use();
        program.Set("uTo", kMapToClip * toMap);
        for (const DrawnFigure& figure : frame.Figures) {
            if (!figure.CastsShadow || figure.Dissolving != dissolving) continue;
            program.Set("uTop", figure.DissolveAt);
            _brush.LayJoints(program, figure);
            figure.Mesh->DrawStanding();
        }
    }
    // The loop ends with the dissolving program in use.
    _shape.Use();
    DrawSolids(frame, _shape, [](const FigureMesh& mesh, int copies) { mesh.DrawStanding(copies); });
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void SceneRenderer::CopyStill(const SceneFrame& frame, const Uniforms& uniforms, const Camera& camera) {
    // A nudge of 3 to the right copies from 3 pixels further left, at 13 for a margin of 16. The
    // sign of y differs because rows count from the foot and nudges from the top.
    const glm::ivec2 from = _now->Margin + glm::ivec2(-camera.Nudge.x, camera.Nudge.y);
    const auto prepare = [&](const Program& program) {
        program.Use();
        program.Set("uLit", _now->Lit.Picture());
        program.Set("uDepth", _now->Depth.Picture());
        program.Set("uFrom", from);
    };
    if (_quality.Samples > 1) {
        // Depth is written only while the test is on, so it stays on and lets everything pass.
        glDepthFunc(GL_ALWAYS);
        prepare(_copy);
        _brush.DrawFull();
        glDepthFunc(GL_LEQUAL);
    } else {
        // A plain copy is many times quicker, but no card can copy into several samples.
        _now->Lit.CopyWindow(_work->Picture, from);
        _now->Depth.CopyWindow(_work->Picture, from);
        _work->Picture.Bind();
    }

    // Looks for the cells of the screen that moving figures and solids may shade. Only these are
    // worked out again below; the rest stays as copied.
    _cells.Begin(camera, uniforms.KeyDirection);
    for (const DrawnFigure& figure : frame.Figures)
        if (figure.CastsShadow) _cells.Add(figure.Mesh->Low(), figure.Mesh->High(), figure.Place, .15f);
    for (const auto& solid : frame.Effects.Solids) {
        const FigureMesh& mesh = frame.Pieces[std::size_t(solid.Piece)];
        _cells.Add(mesh.Low(), mesh.High(), solid.Place, 0);
    }
    glDisable(GL_DEPTH_TEST);
    prepare(_shadowed);
    _shadowed.Set("uShaded", _now->Shaded.Picture());
    _shadowed.Set("uMovingShadows", _movingShadows.Picture());
    const glm::mat4 fromPixel = Moved(glm::vec3(-1)) * Scaled({2.f / glm::vec2(_now->Size), 2});
    // Read from the right: pixel and depth become a place in the picture, then one in the room,
    // then one in the shadow map. In a picture 800 wide, pixel 400 becomes 0 in the first step.
    _shadowed.Set("uToMap", uniforms.Shadow * uniforms.FromPicture * fromPixel);
    _shadowed.Set("uCell", float(ShadowCells::kSide) / glm::vec2(_now->Size));
    _cellBatch.Draw(_cells.Found());
    _brush.Done.DrawCalls++;
    glEnable(GL_DEPTH_TEST);
}

void SceneRenderer::LightStill(const PointLight& light, const Camera& camera) {
    // The reach in pixels: with a tile 50 wide and a reach of 3, the lit square goes 150 pixels to
    // each side.
    const glm::vec2 middle = camera.ToPixel(light.Place), reach(camera.TileWidth(light.Place) * light.Reach);
    const glm::vec2 low = (middle - reach) / glm::vec2(_now->Size), high = (middle + reach) / glm::vec2(_now->Size);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    // Adds to the colour and leaves alpha alone, so a lamp brightens the room without making it
    // glow.
    glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    _lamp.Use();
    // ToPixel counts from the top and the picture from its foot, hence 1 - y and the exchange of
    // high and low.
    _lamp.Set("uPart", glm::vec4(low.x, 1 - high.y, high.x, 1 - low.y));
    _lamp.Set("uDepth", _now->Depth.Picture());
    _lamp.Set("uShaded", _now->Shaded.Picture());
    _lamp.Set("uPixel", 1.f / glm::vec2(_now->Size));
    _lamp.Set("uFrom", _now->Margin + glm::ivec2(-camera.Nudge.x, camera.Nudge.y));
    _lamp.Set("uLamp", glm::vec4(light.Place, light.Reach));
    _lamp.Set("uColour", light.Colour);
    _brush.DrawPart();
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
}

void SceneRenderer::DrawFeet(std::span<const DrawnFigure> figures) {
    _feet.clear();
    for (const DrawnFigure& figure : figures)
        if (figure.FootRadius > 0) {
            // A leap takes the figure away from its spot, which grows faint.
            const glm::vec3 place = figure.Place[3];
            // Half a tile above its floor a figure's spot has half its strength: .62 / (1 + 1) =
            // .31. Below the floor it gets no stronger.
            const float strength = figure.FootStrength / (1 + 2 * std::max(0.f, place.y - figure.Floor));
            // Lies slightly above the floor, or the two would share a depth and flicker.
            _feet.push_back({{place.x + .03f, figure.Floor + .028f, place.z + .02f, figure.FootRadius}, strength});
        }
    const Overlay paint(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);   // it leaves the floor's glow
    _foot.Use();
    _footBatch.Draw(_feet);
    _brush.Done.DrawCalls++;
}

void SceneRenderer::DrawMarks(const SceneFrame& frame) {
    const Overlay paint(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    _mark.Use();
    // Drawn in the order of the list, with later marks over earlier ones; MarkPath relies on this
    // for its ring.
    _markBatch.Draw(frame.Marks);
    _brush.Done.DrawCalls++;
}

void SceneRenderer::DrawFigures(std::span<const DrawnFigure> figures, bool areFlat) {
    // As for the shadows, each program takes its own figures in one round. A call draws either the
    // flat ones or the others, so DrawFrame can put marks between them.
    for (const bool dissolving : {false, true}) {
        const Program& program = dissolving ? _dissolving : _surface;
        program.Use();
        program.Set("uStillShadows", _now->StillShadows.Picture());
        program.Set("uMovingShadows", _movingShadows.Picture());
        program.Set("uNoise", _noise);
        if (dissolving) glDisable(GL_CULL_FACE);   // one sees into what has burnt open
        for (const DrawnFigure& figure : figures) {
            if (figure.Dissolving != dissolving || figure.IsFlat != areFlat) continue;
            program.Set("uFlash", figure.Flash);
            program.Set("uLift", figure.Lift);
            program.Set("uDissolve", glm::vec3(figure.DissolveAt, figure.DissolveNoise, figure.DissolveEdge));
            _brush.LayJoints(program, figure);
            figure.Mesh->Draw();
        }
    }
    // Culling must be back on for the solids, which are drawn next.
    glEnable(GL_CULL_FACE);
}

void SceneRenderer::DrawEffects(const SceneFrame& frame) {
    // Smoke hides the glow behind it. What shines gives a third of its strength to the glow: more bleaches it.
    Overlay light(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
    _effect.Use();
    _effectBatch.Draw(frame.Effects.Smoke);
    // The alpha that GL_CONSTANT_ALPHA stands for in the next blend, so it is set before the
    // bright effects are drawn.
    glBlendColor(0, 0, 0, .34f);
    light.Blend(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_CONSTANT_ALPHA, GL_ONE);
    _effectBatch.Draw(frame.Effects.Bright);

    // The frame is not to be changed, so its glows are copied to a list of the renderer's own,
    // where those of the light join them.
    _glows.assign(frame.Glows.begin(), frame.Glows.end());
    AddGlows(*frame.Light, frame.Time, _glows);
    light.Blend(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE);
    _glow.Use();
    _glowBatch.Draw(_glows);
    _brush.Done.DrawCalls += 1 + !frame.Effects.Smoke.empty() + !frame.Effects.Bright.empty();
}

// ---- from light to a picture

void SceneRenderer::Develop(const SceneFrame& frame, const Camera& camera, const RenderTarget& to) {
    const glm::vec2 near = 1.f / glm::vec2(_work->Near[0].Size()), far = 1.f / glm::vec2(_work->Far[0].Size());
    // Bright parts go to a quarter of the size and are blurred across, then down. Each step writes
    // to the other surface of its pair, as none can be read while it is drawn to.
    _brush.Blit(_bright, _work->Picture.Picture(), _work->Near[0], 1.f / glm::vec2(_now->Size));
    _brush.Blit(_blur, _work->Near[0].Picture(), _work->Near[1], {near.x, 0});
    _brush.Blit(_blur, _work->Near[1].Picture(), _work->Near[0], {0, near.y});
    // Also shrinks the glow to a twelfth of the picture. After two rounds the wide glow ends in
    // Far[0], as the narrow one did in Near[0], and the veil reads both there.
    _brush.Blit(_blur, _work->Near[0].Picture(), _work->Far[1], {far.x, 0});
    _brush.Blit(_blur, _work->Far[1].Picture(), _work->Far[0], {0, far.y});
    _brush.Blit(_blur, _work->Far[0].Picture(), _work->Far[1], {far.x, 0});
    _brush.Blit(_blur, _work->Far[1].Picture(), _work->Far[0], {0, far.y});

    _work->Veil.Bind();
    _veil.Use();
    _veil.Set("uNearGlow", _work->Near[0].Picture());
    _veil.Set("uFarGlow", _work->Far[0].Picture());
    _veil.Set("uBloom", frame.Light->Bloom);
    _veil.Set("uVignette", frame.Light->Vignette);
    const glm::vec2 size(_now->Size), spot = camera.ToPixel(frame.Spot.Place) / size;
    // Given as a share of the width; uHeight, .5 for a picture of 800 by 400, lets heights be
    // measured in widths as well.
    const float reach = camera.TileWidth(frame.Spot.Place) * frame.Spot.Reach / size.x;
    _veil.Set("uSpot", glm::vec4(spot.x, 1 - spot.y, reach, frame.Spot.Darkness));
    _veil.Set("uHeight", size.y / size.x);
    _brush.DrawFull();

    to.Bind();
    _grade.Use();
    _grade.Set("uPicture", _work->Picture.Picture());
    _grade.Set("uVeil", _work->Veil.Picture());
    _brush.DrawFull();
}

}   // namespace platform
