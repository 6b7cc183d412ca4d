/*
 * Finds sprites, sounds and templates by path and delivers them without waiting. LoadResource
 * picks the source by the requested type, and the base class adds caching and instances around it.
 * The asynchronous entry points run the same synchronous Load with the failure action set to
 * Callback, then decide for themselves what a missing asset means: none, an exception or a call of
 * actionOnFailed.
 */
#include "engine/assets/ResourcesProvider.h"

#include <array>
#include <fstream>
#include <optional>

#include "engine/assets/Assets.h"
#include "platform/audio/Audio.h"
#include "platform/templates/Templates.h"
#include "platform/ui/ModelPictures.h"
#include "platform/ui/StyleSheet.h"

namespace engine {
namespace {

/// None: there is no such file. Only a PNG has a size of its own, which stands behind its mark.
std::optional<SpriteBounds> BoundsOf(const std::filesystem::path& picture) {
    std::ifstream file(picture, std::ios::binary);
    if (!file) return std::nullopt;
    if (picture.extension() != ".png") return SpriteBounds();
    // The first 24 bytes of a PNG reach to the end of its width, at offset 16, and its height, at
    // offset 20.
    std::array<unsigned char, 24> head{};
    file.read(reinterpret_cast<char*>(head.data()), head.size());
    const auto number = [&](int at) {
        // The highest byte comes first: 0, 0, 1, 44 gives 1 * 256 + 44 = 300.
        return static_cast<float>(head[at] << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3]);
    };
    // 200 is 100 pixels per unit, times two for the half: 300 x 200 pixels give half = (1.5, 1),
    // so the bounds run from (-1.5, -1) to (1.5, 1).
    const glm::vec2 half = glm::vec2(number(16), number(20)) / 200.0f;
    return SpriteBounds{-half, half};
}

}   // namespace

Ref<Object> ResourcesProvider::LoadResource(const std::type_info& type, const std::string& path) {
    if (type == typeid(Sprite)) return FindSprite(path);
    if (type == typeid(Sound)) {
        const platform::SoundInstance sound = _audio.Create(path);
        return sound.IsValid() ? Ref<Object>(New<Sound>(sound)) : nullptr;
    }
    // Asset admits three types, so what is left here is a scene object.
    return _templates.Exists(path) ? Ref<Object>(_templates.Load(path)) : nullptr;
}

Ref<Object> ResourcesProvider::FindSprite(const std::string& name) const {
    // The style sheet may map a name to another picture; a name it does not know is taken as the
    // picture itself. The Sprite carries the name that was asked for in either case, since images
    // show it by that.
    const platform::StyleSheet::Sprite* known = _styles.FindSprite(name);
    const std::string& picture = known ? known->Picture : name;
    // What is drawn from a model is drawn when it is first seen, in the size in which it is seen.
    if (picture.find(':') != picture.npos) return platform::ModelOf(picture).empty() ? nullptr : New<Sprite>(name);
    // "sword" becomes icons/sword.svg, while "ui/frame.png" is used as it stands. A dot anywhere
    // in the path, even in a folder name, makes it a file.
    const bool isIcon = picture.find('.') == picture.npos;
    const auto bounds = BoundsOf(_paths.Content / (isIcon ? "icons/" + picture + ".svg" : picture));
    return bounds ? Ref<Object>(New<Sprite>(name, *bounds)) : nullptr;
}

// The copy starts beside its template, and ProcessTemplate moves it out once its active flag is
// set.
platform::SceneObject& ResourcesProvider::Instantiate(platform::SceneObject& original) {
    return _templates.Copy(original, original.Parent());   // among the templates nothing is active
}

Task<Ref<Object>> ResourcesProvider::LoadAsync(const std::type_info& type, std::string path, LoadingParams loading) {
    loading.FailActionType = FailActionType::Callback;
    Ref<Object> asset = Load(type, path, loading);
    // Cache throws for a null asset, and that is how a missing one that should have been kept
    // becomes an error.
    if (!asset && loading.Caching) Cache(path, asset);   // says that there is nothing to keep
    co_return asset;
}

Task<platform::SceneObject*> ResourcesProvider::LoadSceneObjectAsync(std::string path, LoadingParams loading,
                                                                     SceneObjectLoadingParams object) {
    const Ref<Object> original = co_await LoadAsync(typeid(platform::SceneObject), std::move(path), loading);
    // LoadAsync changed only its own copy of the params, so the caller's failure action still
    // decides here whether a missing template gives none or an error.
    co_return ProcessTemplate(original, loading, object);
}

void ResourcesProvider::StartLoading(const std::type_info& type, const std::string& path, const LoadingParams& loading,
                                     int /*priority: nothing ever waits*/,
                                     std::function<void(const Ref<Object>&)> actionOnLoaded,
                                     std::function<void(const std::string&)> actionOnFailed, CancellationToken token) {
    // One look at the token is enough, because the load and the callback both finish before this
    // returns.
    if (token.IsCancelled()) return;
    LoadingParams quiet = loading;
    quiet.FailActionType = FailActionType::Callback;
    // Only a missing asset reaches actionOnFailed. What Load throws, for an empty path for
    // instance, goes to the caller.
    if (const Ref<Object> asset = Load(type, path, quiet)) actionOnLoaded(asset);
    else if (actionOnFailed) actionOnFailed("Resource loading failed. Path: " + path);
}

}   // namespace engine
