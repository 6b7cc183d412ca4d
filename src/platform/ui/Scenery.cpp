#include "platform/ui/Scenery.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "platform/render/PictureStudio.h"
#include "platform/ui/Painter.h"
#include "platform/ui/UserInterface.h"

namespace platform {

namespace {

constexpr float kLongestStep = .1f;   // after a pause it goes on where it was
/// Flames and idle figures look alive with half of a display's pictures, which spares the battery. What a finger moves
/// gets them all.
constexpr float kLeastStep = .03f;
constexpr float kRestsAfter = 1;   // seconds out of sight: long enough for somebody who only looks back

/// The same view through a window in the middle of the picture, which may be moved over all of it.
Camera Cropped(Camera camera, glm::ivec2 window) {
    const glm::vec2 larger = glm::vec2(camera.Size) / glm::vec2(window);
    for (int i = 0; i < 4; i++) {
        camera.Projection[i].x *= larger.x;
        camera.Projection[i].y *= larger.y;
    }
    camera.Spare = (camera.Size - window + 1) / 2;
    camera.Size = window;
    return camera;
}

/// Where another picture of the same scene must lie in the next one, so that both show the same there.
struct Fit {
    glm::vec2 From;   // pixels of the next one
    float Scale;
};
Fit FitInto(const Camera& next, const Camera& other, const glm::vec3& look) {
    const float scale = next.TileWidth(look) / other.TileWidth(look);
    return {next.ToPixel(look) - other.ToPixel(look) * scale, scale};
}

}   // namespace

void Scenery::SetScene(std::string scene) {
    if (_scene == scene) return;
    if (_picture.Picture()) {
        _partBefore = SeenPart();
        _before = std::move(_picture);
        _sinceChange = 0;
    }
    _scene = std::move(scene);
    _text.reset();
    _joints.clear();
    _stage.reset();
    _picture = {};
    _opens = true;
}

const ScenePicture& Scenery::Picture() const {
    if (!_text) {
        _text = ReadScene(_paths, _scene);
        _text->Viewport = _viewport;
    }
    return *_text;
}

void Scenery::SetFigure(std::string_view role, std::string figure) {
    _roles[std::string(role)].Figure = std::move(figure);
    if (_stage) _stage->SetRoles(_roles);
    _isStale = true;
}
void Scenery::SetTurn(std::string_view role, float degrees) {
    _roles[std::string(role)].Turn = degrees;
    if (_stage) _stage->SetRoles(_roles);
    _isStale = true;
}
void Scenery::SetSize(std::string_view role, float times) {
    _roles[std::string(role)].Size = times;
    if (_stage) _stage->SetRoles(_roles);
    _isStale = true;
}

glm::vec2 Scenery::PointOf(std::string_view joint, const glm::vec3& shift) const {
    if (_joints.empty()) _joints = FigureLibrary(_paths).Load(Picture().Place).Joints;
    const auto found = std::ranges::find(_joints, joint, &Joint::Name);
    if (found == _joints.end())
        throw std::invalid_argument(fmt::format("{}: {} has no joint {}", _scene, Picture().Place, joint));
    const RectArea area = Area();
    const glm::vec2 at = Picture().CameraFor(glm::max(glm::ivec2(area.Size()), 1), 1).ToPixel(found->Place + shift);
    return {area.Min.x + at.x, area.Max.y - at.y};
}

void Scenery::Forget() {
    _stage.reset();
    _models.reset();
    Rest();
    _picture = {};
    _before = {};
    _sinceChange = 0;
    _isSketched = false;
}

/// The last picture stays, and is seen until what stands still has been drawn again.
void Scenery::Rest() {
    _memory.reset();
    _opens = true;
}

void Scenery::OnTick() {
    if (_memory && _frames.Time(base::TimeKind::Unscaled) - _drawnAt > kRestsAfter) Rest();
}

void Scenery::OnDisable() {
    Forget();
    Graphic::OnDisable();
}

void Scenery::OnRestored() {
    Forget();
    _viewport = {};
    _roles.clear();
    _text.reset();
    _joints.clear();
}

bool Scenery::CoversScreen() const {
    if ((!_picture.Picture() && !_before.Picture() && !_isSketched) || _radius > 0 || _fadeFoot > 0) return false;
    const RectArea area = Area(), screen = _ui.Root().Rect()->Area();
    constexpr float kRounding = .5f;
    const glm::vec2 low = Owner().Place().PointToWorld({area.Min, 0}),
                    high = Owner().Place().PointToWorld({area.Max, 0});
    return low.x <= screen.Min.x + kRounding && low.y <= screen.Min.y + kRounding &&
           high.x >= screen.Max.x - kRounding && high.y >= screen.Max.y - kRounding;
}

Scenery::Window Scenery::WindowOf(const Painter& painter) {
    const RectArea area = Area();
    const glm::ivec2 screen = _ui.ScreenPixels();
    if (std::exchange(_screen, screen) != screen) _scale = {};   // the last one would be too large for a smaller window
    const float scale = _scale.Take(painter.Scale());
    const glm::ivec2 whole = glm::max(glm::ivec2(glm::round(area.Size() * scale)), 1), seen = glm::min(whole, screen);
    Window window{seen, Cropped(Picture().CameraFor(whole, scale), seen), area};
    // Beyond its end a scrolled picture stays where it is, so that no gap opens.
    const glm::vec2 middle = glm::vec2(screen) * .5f, offset = painter.ToPixel(area.Middle()) - middle;
    for (int axis = 0; axis < 2; axis++) {
        if (whole[axis] == seen[axis]) continue;
        const int most = window.View.Spare[axis];
        window.View.Nudge[axis] = std::clamp(int(std::lround(offset[axis])), -most, most);
        const float half = float(seen[axis]) * .5f / scale, up = axis == 1 ? -1.f : 1.f;
        const float at = area.Middle()[axis] - up * offset[axis] / scale;
        window.Area.Min[axis] = at - half;
        window.Area.Max[axis] = at + half;
    }
    return window;
}

void Scenery::DrawStage(SceneRenderer& renderer, const Camera& camera) {
    const double now = _frames.Time(base::TimeKind::Unscaled);
    if (_memory && !renderer.Fits(_memory, camera)) _opens = true;
    const bool isCurrent = !_isStale && _stage && _picture.Size() == camera.Size && _view.Nudge == camera.Nudge;
    if (isCurrent && !_opens && !_before.Picture() && _stage->Picture().Grows == 1 && now - _drawnAt < kLeastStep)
        return;
    // What a finger moves does not wait.
    if ((isCurrent || _opens) && !renderer.TakesTurn(_memory, _frames.FrameNumber(), _opens)) return;
    const float seconds = std::min(float(now - _drawnAt), kLongestStep);
    _drawnAt = now;
    if (!_stage) {
        if (!_models) _models = std::make_unique<ModelStore>(_paths);
        _stage = std::make_unique<SceneStage>(*_models, Picture(), _roles);
        if (renderer.OpensInSteps()) return;
    } else if (seconds > 0 && !_opens) {
        _stage->Advance(seconds);
        _sinceChange += seconds;
    }
    const SceneFrame& frame = _stage->FrameFor(camera);
    const bool mayBeNew = _opens || _isStale || _picture.Size() != camera.Size;
    if (mayBeNew && !renderer.Prepare(frame, camera, &_memory)) return;
    if (std::exchange(_opens, false) && renderer.OpensInSteps()) return;   // its last step has taken this frame
    _isStale = false;
    _view = camera;
    if (_picture.Size() != camera.Size) _picture = RenderTarget(camera.Size, TextureFormat::Rgba);
    renderer.Draw(frame, camera, _picture, &_memory);
}

/// The whole of it as it was when the game was built, in a few pixels.
void Scenery::DrawSketch(Painter& painter) {
    constexpr float kPhone = 1150;   // units across; up to here the upright picture serves, which is sharper
    const ScenePicture& picture = Picture();
    const RectArea area = Area();
    const glm::vec2 size = area.Size(),
                    own = BakedPictureSize(size.x > kPhone ? PictureKind::WideSketch : PictureKind::Sketch),
                    most = own / 8.f;
    // It lies where the finished picture will show the same.
    const Camera next = picture.CameraFor(glm::max(glm::ivec2(size), 1), 1);
    const auto [from, scale] = FitInto(next, picture.SketchCamera(own), picture.Look);

    Atlas& atlas = painter.GetAtlas();
    std::string name = "sketch:" + _scene;
    if (const auto hero = _roles.find("hero"); hero != _roles.end()) name += " " + hero->second.Figure;
    // It covers what lies behind, so it must be there at once.
    Atlas::Picture sketch = atlas.FindPicture(atlas.NumberOf(name), own, false);
    if (!sketch.Exists) return;
    // Where that shows more, the edges go on, mirrored and drawn out: nine parts, most of them empty.
    const glm::vec2 low = glm::max(from, 0.f), high = glm::min(from + own * scale, size);
    const glm::vec2 places[] = {glm::vec2(0), low, high, size},
                    pixels[] = {glm::min(low / scale, most), (low - from) / scale, (high - from) / scale,
                                own - glm::min((size - high) / scale, most)};
    const glm::vec2 corner(sketch.Part), pixel = (glm::vec2(sketch.Part.z, sketch.Part.w) - corner) / own;
    const auto at = [](const glm::vec2* stops, int column, int row) {
        return glm::vec2(stops[column].x, stops[row].y);
    };
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++) {
            const glm::vec2 begin = at(places, column, row), end = at(places, column + 1, row + 1);
            sketch.Part = {corner + at(pixels, column, row) * pixel, corner + at(pixels, column + 1, row + 1) * pixel};
            painter.Picture({{area.Min.x + begin.x, area.Max.y - end.y}, {area.Min.x + end.x, area.Max.y - begin.y}},
                            sketch, Colour(0xFFFFFF), {_radius > 0 ? _radius : -1, 0, _fadeFoot});
        }
}

/// A comic's picture grows: the finished one is magnified, because a moved camera would draw all that stands still
/// anew.
glm::vec4 Scenery::SeenPart() const {
    const ScenePicture& picture = _stage->Picture();
    const float by = glm::mix(1.f, picture.Grows, std::min(_stage->Time() / picture.Seconds, 1.f));
    const glm::vec2 from = picture.Stays * (1 - 1 / by), to = from + 1 / by;
    return {from.x, 1 - from.y, to.x, 1 - to.y};   // it lies upside down
}

void Scenery::Draw(Painter& painter, const Colour&) {
    SceneRenderer* const renderer = painter.Renderer();
    if (!renderer || _scene.empty() || Area().Size().x <= 0 || Area().Size().y <= 0) return;
    const bool begins = renderer->OpensInSteps() && !_picture.Picture() && !_before.Picture();
    if (begins && !std::exchange(_isSketched, true)) {
        DrawSketch(painter);
        return DrawShades(painter, Area());
    }
    const Window window = WindowOf(painter);
    DrawStage(*renderer, window.View);

    const Painter::PictureLook look{_radius > 0 ? _radius : -1, 0, _fadeFoot};
    Colour colour(0xFFFFFF);
    const bool isReady = bool(_picture.Picture());
    if (_before.Picture() && _before.Size() != window.View.Size) {   // it would be drawn out
        _before = {};
        _isSketched = true;
    }
    if (_before.Picture() || _isSketched) {
        if (!isReady || _sinceChange < _fade) {
            if (_before.Picture()) painter.Picture(window.Area, _before.Picture(), _partBefore, colour, look);
            else DrawSketch(painter);
            colour.a = _sinceChange / _fade;
        } else {
            _before = {};
            _isSketched = false;
        }
    }
    if (isReady && _view.Size == window.View.Size && _view.Nudge == window.View.Nudge) {
        painter.Picture(window.Area, _picture.Picture(), SeenPart(), colour, look);
    } else if (isReady) {      // the last picture goes with the finger and with the window's size
        DrawSketch(painter);   // what it has not shown
        const auto [from, scale] = FitInto(window.View, _view, Picture().Look);
        const glm::vec2 unit = window.Area.Size() / glm::vec2(window.View.Size),
                        size = glm::vec2(_view.Size) * scale * unit;
        const glm::vec2 low(window.Area.Min.x + from.x * unit.x, window.Area.Max.y - from.y * unit.y - size.y);
        painter.PushMask(window.Area);
        painter.Picture({low, low + size}, _picture.Picture(), SeenPart(), colour, look);
        painter.PopMask();
    }
    DrawShades(painter, window.Area);
}

void Scenery::DrawShades(Painter& painter, const RectArea& area) const {
    if (!_shaded || !Picture().IsPage) return;
    // Gone where the page is free, and soon dark enough for words in cream.
    constexpr std::uint32_t kInk = 0x070B1C;
    constexpr float kHead = .6f, kFading = .45f, kDarker = .1f;
    const ScenePicture& picture = Picture();
    const Colour clear(kInk, 0), dark(kInk, picture.Dark), darkest(kInk, std::min(picture.Dark + kDarker, 1.f));
    if (picture.Head > 0)
        painter.Fill({{area.Min.x, area.Max.y - picture.Head}, area.Max}, 0, {Colour(kInk, kHead), clear});
    if (picture.Foot > 0) {
        float edge = area.Min.y + picture.Foot * (1 - kFading);
        const float pixel = painter.ToPixel({0, edge}).y;
        edge += (pixel - std::round(pixel)) / painter.Scale();   // on whole pixels the two join without a seam
        painter.Fill({{area.Min.x, edge}, {area.Max.x, area.Min.y + picture.Foot}}, 0, {clear, dark});
        painter.Fill({area.Min, {area.Max.x, edge}}, 0, {dark, darkest});
    }
}

void OnScenery::OnEnable() { _ui.Changed(); }
void OnScenery::OnDisable() { _ui.Changed(); }

void OnScenery::SetPlace(std::string joint, const glm::vec3& shift) {
    _place = std::move(joint);
    _shift = shift;
    Arrange();
}

bool OnScenery::Arrange() {
    RectTransform* rect = Owner().Rect();
    if (!rect || _place.empty()) return false;
    const Scenery* scenery = Owner().GetInParents<Scenery>();
    if (!scenery || scenery->Scene().empty()) return false;
    const glm::vec3 world = scenery->Owner().Place().PointToWorld({scenery->PointOf(_place, _shift), 0});
    if (glm::distance(world, rect->Position()) < .05f) return false;
    rect->SetPosition(world);
    return true;
}

}   // namespace platform
