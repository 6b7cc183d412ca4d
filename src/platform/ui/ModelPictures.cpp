/*
 * Lets the atlas get pictures of models and scenes by name. A name such as "card:FireBall" has a
 * kind before the colon, and kKinds gives the folder and the studio's method for it.
 * AddModelPictures registers one source for each kind, and ModelOf finds the path of the model by
 * the same table, so a new kind needs only an entry there.
 */
#include "platform/ui/ModelPictures.h"

#include "platform/render/PictureStudio.h"
#include "platform/ui/Atlas.h"

namespace platform {

namespace {

using Maker = Bitmap (*)(PictureStudio& studio, std::string_view model, glm::ivec2 pixels);
struct Kind {
    std::string_view Name, Folder;
    Maker Make;
};
constexpr Kind kKinds[] = {
    {"card", "cards/",
     [](PictureStudio& from, std::string_view model, glm::ivec2 px) { return from.MakeCard(model, px); }},
    {"item", "items/",
     [](PictureStudio& from, std::string_view model, glm::ivec2 px) { return from.MakeCutOut(model, px); }},
    {"portrait", "",
     [](PictureStudio& from, std::string_view model, glm::ivec2 px) { return from.MakePortrait(model, px); }},
    {"scene", "", [](PictureStudio& from, std::string_view scene, glm::ivec2 px) { return from.MakeScene(scene, px); }},
    {"sketch", "",
     [](PictureStudio& from, std::string_view scene, glm::ivec2 px) { return from.MakeSketch(scene, px); }},
};

class ModelPictures final : public IPictureSource {
public:
    ModelPictures(PictureStudio& studio, const Kind& kind) : _studio(studio), _kind(kind) {}
    Bitmap MakePicture(std::string_view name, glm::ivec2 pixels) override {
        return _kind.Make(_studio, std::string(_kind.Folder) + std::string(name), pixels);
    }

private:
    PictureStudio& _studio;
    // Refers to an entry of kKinds, which lasts as long as the program. The studio must outlive
    // this source.
    const Kind& _kind;
};

}   // namespace

std::string ModelOf(std::string_view picture) {
    // "item:Sword" becomes "items/Sword", and "portrait:Sword" becomes "Sword", as its kind has no
    // folder. An unknown kind gives an empty string.
    const std::size_t colon = picture.find(':');
    for (const Kind& kind : kKinds)
        if (picture.substr(0, colon) == kind.Name)
            return std::string(kind.Folder) + std::string(picture.substr(colon + 1));
    return {};
}

void AddModelPictures(Atlas& atlas, PictureStudio& studio) {
    for (const Kind& kind : kKinds) atlas.AddSource(std::string(kind.Name), base::New<ModelPictures>(studio, kind));
}

}   // namespace platform
