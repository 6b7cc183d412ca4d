// Pictures of content/scenes: behind pages, in panels, of comics.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Kinds.h"
#include "platform/render/Canvas2D.h"
#include "platform/scenery/SceneStage.h"

namespace view {

using namespace platform;

namespace {

/// What the picture costs, and where the joints of its place are seen: on a map those are the dungeons.
void Tell(const SceneFrame& frame, const Camera& camera, const platform::Figure& place) {
    const auto triangles = [](std::span<const DrawnFigure> figures) {
        int sum = 0;
        for (const DrawnFigure& figure : figures) sum += figure.Mesh->Triangles();
        return sum;
    };
    fmt::print("{} triangles stand still, {} live\n", triangles(frame.Still), triangles(frame.Figures));
    for (const Joint& joint : place.Joints) {
        // Only joints directly below joint 0 are told; those deeper down belong to them.
        if (joint.Parent != 0) continue;
        const glm::vec2 pixel = camera.ToPixel(joint.Place);
        fmt::print("{} at {:.0f} {:.0f}\n", joint.Name, pixel.x, pixel.y);
    }
}

// Each call builds a new stage and runs it from its beginning, so no picture depends on the one
// before.
void Shoot(const Desk& desk, ScenePicture picture, const RenderTarget& to, const SceneRoles& roles, float seconds,
           bool tells) {
    SceneStage stage(desk.Models, std::move(picture), roles);
    constexpr float kStep = 1 / 60.f;   // capes need the way there, not only the time
    while (stage.Time() < seconds) stage.Advance(std::min(kStep, seconds - stage.Time() + 1e-4f));
    const glm::vec2 size(to.Size());
    // The scale is 1 at 1080 by 1920, and the tighter side decides: 540 by 1920 gives .5.
    const Camera camera = stage.Picture().CameraFor(to.Size(), std::min(size.x / 1080, size.y / 1920));
    desk.Renderer.Draw(stage.FrameFor(camera), camera, to);
    if (tells) Tell(stage.FrameFor(camera), camera, desk.Models.Get(stage.Picture().Place).Shape);
}

/// All pictures of a file beside each other.
void Sheet(const Desk& desk, const std::vector<ScenePicture>& pictures) {
    // At most five stand in a row, and the rows are rounded up: seven pictures take five columns
    // and (7 + 4) / 5 = 2 rows.
    const int columns = std::min(int(pictures.size()), 5), rows = (int(pictures.size()) + columns - 1) / columns;
    // The size of one cell must be read before Resize, which makes the screen large enough for all
    // of them.
    const glm::ivec2 cell = desk.Device.Size();
    desk.Device.Resize(cell * glm::ivec2(columns, rows));
    const RenderTarget target(cell, TextureFormat::Rgba);
    Canvas2D canvas(desk.Device);
    const glm::vec2 half = glm::vec2(cell) * .5f;
    for (int i = 0; i < int(pictures.size()); i++) {
        // One target serves all pictures, so each is copied to the screen before the next is shot
        // into it. Every picture shows the middle of its scene. With five columns, index 6 lands
        // in column 1 of row 1, counted from zero.
        Shoot(desk, pictures[std::size_t(i)], target, {}, pictures[std::size_t(i)].Seconds / 2, false);
        canvas.Begin(desk.Device.Screen());
        canvas.Use(target.Picture(), {});
        canvas.Draw({.Centre = half + glm::vec2(cell * glm::ivec2(i % columns, i / columns)),
                     .Right = {half.x, 0},
                     .Down = {0, half.y},
                     .Half = half,
                     .Shape = {4, -1, 0, 0},
                     .Part = RenderTarget::kWhole});
        canvas.End();
    }
}

}   // namespace

void ScenePictures(const Desk& desk) {
    const std::string& name = desk.Word(0, "a scene");
    // A name without a slash stands for a whole file and gives the sheet; further words are not
    // read then.
    if (name.find('/') == name.npos) return Sheet(desk, ReadScenes(desk.Models.Paths(), name));
    ScenePicture picture = ReadScene(desk.Models.Paths(), name);
    SceneRoles roles;
    // Half the scene's length is the default, and it is taken before the picture is moved away
    // below.
    float seconds = picture.Seconds / 2;
    for (const std::string& word : desk.Words.subspan(1)) {
        const std::size_t sign = word.find('=');
        // A word without "=" is a time in milliseconds, so "1500" is 1.5 seconds, and the last one
        // given counts. The others have the form role=figure.
        if (sign == word.npos) seconds = std::stof(word) / 1000;
        else roles[word.substr(0, sign)].Figure = word.substr(sign + 1);
    }
    Shoot(desk, std::move(picture), desk.Device.Screen(), roles, seconds, true);
}

}   // namespace view
