#pragma once
#include <string>
#include <string_view>

#include "platform/render/Bitmap.h"
#include "platform/render/SceneRenderer.h"

namespace platform {

class ModelStore;
struct Model;

/// How a model stands in its picture.
struct PictureView {
    float Turn = 20, Pitch = 18;         // degrees: of the model; how far one looks down on it
    float Height = 1.1f, Middle = .5f;   // tiles that fill the picture's height, and the height that lies in its middle
};

/// Where tools/bake keeps a picture, and in which size. Slot: a card among those of a deck. From Scene on they show
/// scenes; WideSketch: for windows that are wider than a phone.
enum class PictureKind { Card, Slot, CutOut, Portrait, Scene, Sketch, WideSketch };
std::string BakedPictureName(PictureKind kind, std::string_view model);
glm::ivec2 BakedPictureSize(PictureKind kind, std::string_view model = {});
inline constexpr std::uint32_t kBakedPictureVersion = 6;

/// Makes the small pictures of the screens from models: cards, wares, heroes. What tools/bake has drawn is only brought
/// to size; other pictures take some milliseconds on a good device and some tens on a slow one, so keep what you get.
class PictureStudio {
public:
    PictureStudio(SceneRenderer& renderer, ModelStore& models) : _renderer(renderer), _models(models) {}

    /// A card's model ("cards/FireBall") over its own two colours, filling the picture.
    Bitmap MakeCard(std::string_view model, glm::ivec2 size) {
        return Make(size.y > size.x ? PictureKind::Slot : PictureKind::Card, model, size);
    }
    /// All of a model with nothing behind it. Colours are multiplied by alpha.
    Bitmap MakeCutOut(std::string_view model, glm::ivec2 size) { return Make(PictureKind::CutOut, model, size); }
    /// Head and shoulders: heroes before blue, all others before violet.
    Bitmap MakePortrait(std::string_view hero, glm::ivec2 size) { return Make(PictureKind::Portrait, hero, size); }

    /// A picture of content/scenes ("Panels/Trap"), in the middle of its time. Its models are not kept.
    Bitmap MakeScene(std::string_view scene, glm::ivec2 size) { return Make(PictureKind::Scene, scene, size); }
    /// The same at its beginning and very small: what is seen in its place until it can be drawn. "Pages/Won Mage"
    /// shows him only if tools/bake has drawn that.
    Bitmap MakeSketch(std::string_view scene, glm::ivec2 size);

    /// Always draws it anew.
    Bitmap Draw(PictureKind kind, std::string_view model, glm::ivec2 size);

private:
    Bitmap Make(PictureKind kind, std::string_view model, glm::ivec2 size);
    Bitmap DrawScene(PictureKind kind, std::string_view scene, glm::ivec2 size);
    PictureView ViewOfAll(const Model& model);
    Bitmap Shoot(const SceneFrame& frame, const Camera& camera);

    SceneRenderer& _renderer;
    ModelStore& _models;
};

}   // namespace platform
