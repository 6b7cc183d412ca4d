#include "platform/render/PictureStudio.h"

#include <algorithm>
#include <cmath>

#include "platform/figures/Posing.h"
#include "platform/figures/Turns.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneLight.h"
#include "platform/window/GraphicsDevice.h"

namespace platform {

namespace {

constexpr int kOversize = 2;   // pictures are drawn larger and shrunk: small ones need very smooth edges

/// A model alone. As it never moves, it gets the fine light of what stands still.
struct Sitting {
    Sitting(const Model& model, std::string_view pose, float turn)
        : Light(LightOfPicture(model.Shape)), Joints(JointsOf(model.Shape, pose)) {
        Frame.Light = &Light;
        Frame.Still.push_back({.Mesh = &model.Mesh, .Place = TurnedY(turn), .Joints = &Joints});
    }
    Sitting(const Sitting&) = delete;

    SceneLight Light;
    JointMatrices Joints;
    SceneFrame Frame;
};

Bitmap Shrunk(const Bitmap& large) {
    Bitmap small{large.Width / kOversize, large.Height / kOversize, {}};
    for (int y = 0; y < small.Height; y++)
        for (int x = 0; x < small.Width; x++)
            for (int channel = 0; channel < 4; channel++) {
                int sum = 0;
                for (int j = 0; j < kOversize; j++)
                    for (int i = 0; i < kOversize; i++) sum += large.At(x * kOversize + i, y * kOversize + j)[channel];
                small.Pixels.push_back(std::uint8_t((sum + kOversize * kOversize / 2) / (kOversize * kOversize)));
            }
    return small;
}

}   // namespace

Bitmap PictureStudio::Shoot(const SceneFrame& frame, const Camera& camera) {
    const RenderTarget target(camera.Size, TextureFormat::Rgba);
    _renderer.Draw(frame, camera, target);
    return ReadPixels(target);
}

Bitmap PictureStudio::MakeCard(std::string_view model, glm::ivec2 size) {
    Sitting sitting(_models.Get(model), "idle", 0);
    sitting.Light.Glows.push_back({{0, .05f, -.9f}, glm::vec2(1.5f), {1, .85f, .6f, .20f}});
    // Broad pictures show more at the sides, tall ones more above and below: the square in the middle is always whole.
    const float aspect = float(size.x) / float(size.y), width = 1.847f * std::max(1.f, aspect);
    const Camera camera = LookAt(size * kOversize, glm::vec3(0), 1.43f, width, 6);
    return Shrunk(Shoot(sitting.Frame, camera));
}

Bitmap PictureStudio::MakePortrait(std::string_view hero, glm::ivec2 size) {
    const Model& model = _models.Get(hero);
    Sitting sitting(model, "idle", 22);
    sitting.Light.Above = Linear({.31f, .498f, .753f});
    sitting.Light.Below = Linear({.102f, .137f, .314f});
    sitting.Light.ShadowMiddle = {0, .6f, 0};
    const int head = std::max(0, model.Shape.JointIndex("head"));
    const glm::vec3 at = glm::vec3(sitting.Joints[std::size_t(head)][3]) * glm::vec3(.3f, 1, 1) + glm::vec3(0, .08f, 0);
    const float aspect = float(size.x) / float(size.y);
    return Shrunk(Shoot(sitting.Frame, LookAt(size * kOversize, at, 12.1f, .94f * aspect, 4.295f)));
}

Bitmap PictureStudio::MakeCutOut(std::string_view name, glm::ivec2 size, const PictureView& view) {
    Sitting sitting(_models.Get(name), view.Pose, view.Turn);
    SceneLight& light = sitting.Light;
    light.Glows.clear();
    light.Dust.Count = 0;
    light.Vignette = 0;
    light.ShadowReach = std::max(2.2f, view.Height * 1.6f);
    if (view.Cold) {
        light.Key = {.7f, .95f, 1.5f};
        light.Rim = {.5f, .7f, 1.2f};
    }
    const float aspect = float(size.x) / float(size.y);
    const Camera camera = LookAt(size * kOversize, {0, view.Middle, 0}, view.Pitch, view.Height * aspect, 14);

    // Drawn over black and over white: what differs shines through.
    light.Above = light.Below = glm::vec3(0);
    Bitmap picture = Shoot(sitting.Frame, camera);
    light.Above = light.Below = glm::vec3(.62f);
    const Bitmap bright = Shoot(sitting.Frame, camera);
    const auto through = [&](std::size_t pixel) {
        int most = 0;
        for (std::size_t i = 0; i < 3; i++) most = std::max(most, bright.Pixels[pixel + i] - picture.Pixels[pixel + i]);
        return most;
    };
    const int empty = std::max(1, through(0));   // the corner shows the ground alone
    for (std::size_t pixel = 0; pixel < picture.Pixels.size(); pixel += 4)
        picture.Pixels[pixel + 3] = std::uint8_t(255 - 255 * std::min(through(pixel), empty) / empty);
    return Shrunk(picture);
}

}   // namespace platform
