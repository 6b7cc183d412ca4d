#include "platform/render/PictureStudio.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "platform/assets/BakedFile.h"
#include "platform/figures/Posing.h"
#include "platform/figures/Turns.h"
#include "platform/render/ModelStore.h"
#include "platform/render/PackedBitmap.h"
#include "platform/render/SceneLight.h"
#include "platform/scenery/SceneStage.h"
#include "platform/window/GraphicsDevice.h"

namespace platform {

namespace {

constexpr int kOversize = 2;   // pictures are drawn larger and shrunk: small ones need very smooth edges

/// A model alone. As it never moves, it gets the fine light of what stands still.
struct Sitting {
    Sitting(const Model& model, float turn)
        : Light(LightOfPicture(model.Shape)), Joints(JointsOf(model.Shape, "idle")) {
        Frame.Light = &Light;
        Frame.Still.push_back({.Mesh = &model.Mesh, .Place = TurnedY(turn), .Joints = &Joints});
    }
    Sitting(const Sitting&) = delete;

    SceneLight Light;
    JointMatrices Joints;
    SceneFrame Frame;
};

void PoseAsCard(Sitting& sitting) {
    sitting.Light.Glows.push_back({{0, .05f, -.9f}, glm::vec2(1.5f), {1, .85f, .6f, .20f}});
}
Camera CardCamera(glm::ivec2 size) {
    // Broad pictures show more at the sides, tall ones more above and below: the square in the middle is always whole.
    return LookAt(size, glm::vec3(0), 1.43f, 1.847f * std::max(1.f, float(size.x) / float(size.y)), 6);
}

/// Head and shoulders; what has no head, a barrel or a chest, is seen whole.
Camera PoseForPortrait(Sitting& sitting, int head, const PictureView& whole, glm::ivec2 size) {
    if (sitting.Light.Above.x < 0) {   // heroes say in their texts that they stand before blue
        sitting.Light.Above = Linear({.49f, .36f, .76f});
        sitting.Light.Below = Linear({.16f, .09f, .32f});
    }
    sitting.Light.ShadowMiddle = {0, .6f, 0};
    const float shape = float(size.x) / float(size.y);
    if (head < 0) return LookAt(size, {0, whole.Middle, 0}, 12.1f, whole.Height * shape, 4.295f);
    const glm::vec3 at = glm::vec3(sitting.Joints[std::size_t(head)][3]) * glm::vec3(.3f, 1, 1) + glm::vec3(0, .08f, 0);
    return LookAt(size, at, 12.1f, .94f * shape, 4.295f);
}

Camera PoseForCutOut(Sitting& sitting, const PictureView& view, glm::ivec2 size) {
    SceneLight& light = sitting.Light;
    light.Glows.clear();
    light.Dust.Count = 0;
    light.Vignette = 0;
    light.ShadowReach = std::max(2.2f, view.Height * 1.6f);
    return LookAt(size, {0, view.Middle, 0}, view.Pitch, view.Height * float(size.x) / float(size.y), 14);
}

/// Finds what is empty in a picture that was taken over black and over white: there the ground shines through.
void CutOut(Bitmap& overBlack, const Bitmap& overWhite) {
    const auto through = [&](std::size_t pixel) {
        int most = 0;
        for (std::size_t i = 0; i < 3; i++)
            most = std::max(most, overWhite.Pixels[pixel + i] - overBlack.Pixels[pixel + i]);
        return most;
    };
    const int empty = std::max(1, through(0));   // the corner shows the ground alone
    for (std::size_t pixel = 0; pixel < overBlack.Pixels.size(); pixel += 4)
        overBlack.Pixels[pixel + 3] = std::uint8_t(255 - 255 * std::min(through(pixel), empty) / empty);
}

/// What shines has a halo that is larger than its picture: it fades out before the edge.
void SoftenEdges(Bitmap& picture) {
    const float rim = .04f * float(std::min(picture.Width, picture.Height));
    for (int y = 0; y < picture.Height; y++)
        for (int x = 0; x < picture.Width; x++) {
            const int edge = std::min({x, y, picture.Width - 1 - x, picture.Height - 1 - y});
            if (float(edge) >= rim) continue;
            std::uint8_t* pixel = &picture.Pixels[std::size_t(y * picture.Width + x) * 4];
            for (int i = 0; i < 4; i++) pixel[i] = std::uint8_t(float(pixel[i] * edge) / rim);
        }
}

}   // namespace

Bitmap PictureStudio::Shoot(const SceneFrame& frame, const Camera& camera) {
    const RenderTarget target(camera.Size, TextureFormat::Rgba);
    _renderer.Draw(frame, camera, target);
    return ReadPixels(target);
}

/// A view that shows all of the model and little around it: found by looking at it from further away.
PictureView PictureStudio::ViewOfAll(const Model& model) {
    constexpr int kPixels = 256;   // the tip of a flame is thin
    constexpr float kAir = 1.08f;
    PictureView view{.Height = 3, .Middle = 1};
    Sitting sitting(model, view.Turn);
    const Camera camera = PoseForCutOut(sitting, view, glm::ivec2(kPixels));
    sitting.Light.Above = sitting.Light.Below = glm::vec3(0);
    Bitmap picture = Shoot(sitting.Frame, camera);
    sitting.Light.Above = sitting.Light.Below = glm::vec3(.62f);
    CutOut(picture, Shoot(sitting.Frame, camera));

    int top = kPixels, bottom = 0, aside = 0;   // of what is more than a shimmer
    for (int y = 0; y < kPixels; y++)
        for (int x = 0; x < kPixels; x++) {
            if (picture.Pixels[std::size_t(y * kPixels + x) * 4 + 3] < 100) continue;
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
            aside = std::max(aside, std::max(kPixels / 2 - x, x + 1 - kPixels / 2));
        }
    if (bottom <= top) return {};
    const float tiles = view.Height / kPixels, above = (float(kPixels - top - bottom) / 2) * tiles;
    view.Middle += above / std::cos(glm::radians(view.Pitch));
    view.Height = float(std::max(bottom - top, 2 * aside)) * tiles * kAir;
    return view;
}

Bitmap PictureStudio::Draw(PictureKind kind, std::string_view name, glm::ivec2 size) {
    if (kind >= PictureKind::Scene) return DrawScene(kind, name, size);
    const Model& model = _models.Get(name);
    const glm::ivec2 large = size * kOversize;
    if (kind == PictureKind::Card || kind == PictureKind::Slot) {
        Sitting sitting(model, 0);
        PoseAsCard(sitting);
        return Resized(Shoot(sitting.Frame, CardCamera(large)), size);
    }
    if (kind == PictureKind::Portrait) {
        const int head = model.Shape.JointIndex("head");
        const PictureView whole = head < 0 ? ViewOfAll(model) : PictureView();
        Sitting sitting(model, 22);
        const Camera camera = PoseForPortrait(sitting, head, whole, large);
        return Resized(Shoot(sitting.Frame, camera), size);
    }
    const PictureView view = ViewOfAll(model);
    Sitting sitting(model, view.Turn);
    const Camera camera = PoseForCutOut(sitting, view, large);
    sitting.Light.Above = sitting.Light.Below = glm::vec3(0);
    Bitmap picture = Shoot(sitting.Frame, camera);
    sitting.Light.Above = sitting.Light.Below = glm::vec3(.62f);
    CutOut(picture, Shoot(sitting.Frame, camera));
    SoftenEdges(picture);
    return Resized(picture, size);
}

Bitmap PictureStudio::DrawScene(PictureKind kind, std::string_view scene, glm::ivec2 size) {
    const bool isSketch = kind != PictureKind::Scene;
    ModelStore models(_models.Paths());
    SceneStage stage(models, ReadScene(_models.Paths(), scene));
    constexpr float kStep = 1 / 30.f;   // capes need the way there, not only the time
    while (!isSketch && stage.Time() < stage.Picture().Seconds / 2) stage.Advance(kStep);
    stage.Freeze();
    const Camera camera =
        isSketch ? stage.Picture().SketchCamera(size) : stage.Picture().CameraFor(size, float(size.x) / 1080);
    return Shoot(stage.FrameFor(camera), camera);
}

Bitmap PictureStudio::MakeSketch(std::string_view scene, glm::ivec2 size) {
    const PictureKind kind = size.x > size.y ? PictureKind::WideSketch : PictureKind::Sketch;
    if (!std::filesystem::exists(_models.Paths().Baked / BakedPictureName(kind, scene)))
        scene = scene.substr(0, scene.find(' '));
    return Make(kind, scene, size);
}

Bitmap PictureStudio::Make(PictureKind kind, std::string_view model, glm::ivec2 size) {
    const glm::vec2 baked(BakedPictureSize(kind, model)), scale = glm::vec2(size) / baked;
    const bool sameShape = std::abs(scale.x / scale.y - 1) < .03f;
    if (sameShape && scale.x <= 1.25f)
        if (const auto file = BakedFile::Load(_models.Paths(), BakedPictureName(kind, model), kBakedPictureVersion))
            return Resized(Unpack(file->Bytes()), size);
    return Draw(kind, model, size);
}

std::string BakedPictureName(PictureKind kind, std::string_view model) {
    constexpr std::string_view kEnds[] = {"", ".slot", "", ".portrait", ".scene", ".sketch", ".wide"};
    std::string file = fmt::format("pictures/{}{}.picture", model, kEnds[std::size_t(kind)]);
    std::ranges::replace(file, ' ', '.');
    return file;
}

glm::ivec2 BakedPictureSize(PictureKind kind, std::string_view model) {
    // As large as the screens show them on a phone 1080 pixels wide.
    switch (kind) {
        case PictureKind::Card:
            return {480, 464};
        case PictureKind::Slot:
            return {182, 251};
        case PictureKind::CutOut:
            return {420, 420};
        case PictureKind::Portrait:
            return {232, 232};
        case PictureKind::Scene:   // in the upper part of a panel
            return {888, model.starts_with("Dungeons/") ? 460 : 588};
        case PictureKind::Sketch:
            return {108, 234};
        case PictureKind::WideSketch:
            return {310, 156};   // up to windows of 21:9, and a little less sharp
    }
    throw std::invalid_argument("unknown kind of picture");
}

}   // namespace platform
