/*
 * Lists the pictures to bake and draws them. Figures get kinds of pictures by their names and
 * folders, scene files one Scene or two sketches for each scene. All works share one studio, which
 * draws one picture at a time under a lock, while finding the sources and saving run side by side
 * on the threads of the bake.
 */
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <mutex>
#include <set>

#include "Kinds.h"
#include "platform/assets/BakedFile.h"
#include "platform/figures/FigureReader.h"
#include "platform/render/ModelStore.h"
#include "platform/render/PackedBitmap.h"
#include "platform/render/PictureStudio.h"
#include "platform/scenery/ScenePicture.h"
#include "platform/window/GraphicsDevice.h"

using namespace platform;

namespace {

constexpr std::string_view kHeroes[] = {"Knight", "Angel", "Mage"};

/// One graphics device for all threads. It is opened with the first picture, so that a bake without any needs none.
class SharedStudio {
public:
    explicit SharedStudio(const ContentPaths& paths) : _paths(paths) {}
    // The room is destroyed after this body, on whichever thread lets go of the last work, and the
    // last Draw has left the device. So this thread takes it first.
    ~SharedStudio() {
        if (_room) _room->Device.TakeToThisThread();
    }

    // Draws on whatever thread calls. The device passes from thread to thread: each call takes it,
    // or opens it if it is the first, and leaves it at the end. If opening throws, _room stays
    // empty and the next call tries again.
    std::string Draw(PictureKind kind, std::string_view model) {
        const std::lock_guard alone(_mutex);
        if (_room) _room->Device.TakeToThisThread();
        else _room = std::make_unique<Room>(_paths);
        // Declared after the lock and so destroyed before it: the device is free before the next
        // thread gets in to take it.
        const Leave leave{*_room};   // also when the model cannot be drawn
        return Pack(_room->Studio.Draw(kind, model, BakedPictureSize(kind, model)));
    }

private:
    struct Room {
        explicit Room(const ContentPaths& paths)
            : Device({.Size = {64, 64}, .Offscreen = true, .ShaderFolder = (paths.Content / "shaders").string()}),
              Renderer(Device),
              Models(paths),
              Studio(Renderer, Models) {
            Renderer.UseQuality(kPlainQuality);
        }
        // The order matters: each member is built from those above it, and they are destroyed from
        // the last to the first, so the device goes last.
        GraphicsDevice Device;
        SceneRenderer Renderer;
        ModelStore Models;
        PictureStudio Studio;
    };
    struct Leave {
        Room& From;
        ~Leave() { From.Device.LeaveThisThread(); }
    };

    ContentPaths _paths;
    std::mutex _mutex;
    std::unique_ptr<Room> _room;
};

/// What a picture is made from: the models' texts, and the shaders that light what stands still.
std::vector<std::string> SourcesOf(const ContentPaths& paths, PictureKind kind, const std::string& name) {
    FigureReader reader(paths);
    std::vector<std::string> sources;
    // Relies on the order of the enum: Scene, Sketch and WideSketch are given names of scenes, the
    // kinds before them names of figures. "Pages/Hero Knight" has its source in
    // "scenes/Pages.scene".
    if (kind >= PictureKind::Scene) {
        sources.push_back("scenes/" + name.substr(0, name.find('/')) + ".scene");
        const ScenePicture scene = ReadScene(paths, name);
        reader.Read(scene.Place);
        for (const ScenePicture::Actor& actor : scene.Actors) reader.Read(actor.Figure);
    } else {
        reader.Read(name);
    }
    // Only now, since the reader's list grows with each Read above.
    sources.insert(sources.end(), reader.FilesRead().begin(), reader.FilesRead().end());
    for (const char* shader :
         {"surface.vert", "kept.frag", "light.glsl", "scene.glsl", "glow.frag", "veil.frag", "grade.frag"})
        sources.push_back(std::string("shaders/") + shader);
    return sources;
}

}   // namespace

std::vector<bake::Work> bake::Pictures(const ContentPaths& paths) {
    // Each work holds a share of the studio, so it lives until the last of them is gone.
    const auto studio = std::make_shared<SharedStudio>(paths);
    std::vector<Work> works;
    const auto add = [&](PictureKind kind, const std::string& model) {
        const std::string name = BakedPictureName(kind, model);
        // Copies everything it needs, because it runs long after this function has returned.
        works.push_back(
            {name, kBakedPictureVersion, [=] {
                 const std::string packed = studio->Draw(kind, model);
                 BakedFile(kBakedPictureVersion, SourcesOf(paths, kind, model), packed, paths).Save(paths, name);
             }});
    };
    const auto addSketches = [&](const std::string& scene) {
        add(PictureKind::Sketch, scene), add(PictureKind::WideSketch, scene);
    };
    for (const std::string& model : AllFigureNames(paths)) {
        if (model.starts_with("cards/")) add(PictureKind::Card, model), add(PictureKind::Slot, model);
        if (model.starts_with("items/")) add(PictureKind::CutOut, model);
        // "Knight Gold" gives "Knight"; a name without a space stays whole.
        const std::string who = model.substr(0, model.find(' '));   // in any form
        if (std::filesystem::exists(paths.Content / "figures" / (who + ".txt"))) add(PictureKind::Portrait, model);
        if (std::ranges::count(kHeroes, who) == 0) continue;
        // Six pictures for each form of a hero: three pages, each as a sketch and as a wide one.
        for (const char* page : {"Hero", "Won", "Lost"})   // on maps he is too small to be known
            addSketches(fmt::format("Pages/{} {}", page, model));
    }
    for (const auto& file : std::filesystem::directory_iterator(paths.Content / "scenes")) {
        if (file.path().extension() != ".scene") continue;
        const std::string name = file.path().stem().string();
        const bool isForPanels = name == "Dungeons" || name == "Panels";   // which show them as they are
        for (const ScenePicture& scene : ReadScenes(paths, name)) {
            const std::string picture = name + "/" + scene.Name;
            if (isForPanels) add(PictureKind::Scene, picture);
            else addSketches(picture);
        }
    }
    return works;
}
