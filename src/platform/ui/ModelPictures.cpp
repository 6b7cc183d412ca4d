#include "platform/ui/ModelPictures.h"

#include "platform/render/PictureStudio.h"
#include "platform/ui/Atlas.h"

namespace platform {

namespace {

class ModelPictures final : public IPictureSource {
public:
    using Maker = Bitmap (*)(PictureStudio& studio, std::string_view name, glm::ivec2 pixels);
    ModelPictures(PictureStudio& studio, Maker make) : _studio(studio), _make(make) {}
    Bitmap MakePicture(std::string_view name, glm::ivec2 pixels) override { return _make(_studio, name, pixels); }

private:
    PictureStudio& _studio;
    Maker _make;
};

}   // namespace

void AddModelPictures(Atlas& atlas, PictureStudio& studio) {
    const auto add = [&](const char* kind, ModelPictures::Maker make) {
        atlas.AddSource(kind, base::New<ModelPictures>(studio, make));
    };
    add("card", [](PictureStudio& from, std::string_view name, glm::ivec2 pixels) {
        return from.MakeCard("cards/" + std::string(name), pixels);
    });
    add("item", [](PictureStudio& from, std::string_view name, glm::ivec2 pixels) {
        return from.MakeCutOut("items/" + std::string(name), pixels);
    });
    add("portrait",
        [](PictureStudio& from, std::string_view name, glm::ivec2 pixels) { return from.MakePortrait(name, pixels); });
}

}   // namespace platform
