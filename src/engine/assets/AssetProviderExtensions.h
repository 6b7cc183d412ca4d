#pragma once
#include <functional>
#include <string>
#include <unordered_map>

#include "base/tasks/Cancellation.h"
#include "engine/assets/IAssetProvider.h"

namespace platform {
class Image;
}

namespace engine {

/// The usual ways to load something.
struct AssetProviderExtensions {
    template <Asset T>
    static Task<Ref<T>> LoadAssetAsync(IAssetProvider& provider, std::string path) {
        return provider.LoadAssetAsync<T>(std::move(path), LoadingParams::Default);
    }
    static Task<platform::SceneObject*> LoadSceneObjectAsync(IAssetProvider& provider, std::string path) {
        return provider.LoadSceneObjectAsync(std::move(path), LoadingParams::Default,
                                             SceneObjectLoadingParams::Default);
    }
    template <class T>
    static Task<T*> LoadSceneObjectAsync(IAssetProvider& provider, std::string path) {
        return provider.LoadSceneObjectAsync<T>(std::move(path), LoadingParams::Default,
                                                SceneObjectLoadingParams::Default);
    }

    static Ref<Sprite> LoadSprite(IAssetProvider& provider, const std::string& path, FailActionType failActionType);
    /// It will be there at once when it is needed soon: the provider keeps it.
    template <Asset T>
    static void Preload(IAssetProvider& provider, const std::string& path) {
        provider.LoadAsset<T>(path, LoadingParams::DefaultCached);
    }

    /// Shows another picture as soon as it is there, and nothing until then; a newer call for the same image wins. The
    /// game's own pictures are there before this returns. An image whose picture is missing is off, and the log says
    /// which one it is. `onLoadCallback` only hears of success. With a provider that takes its time, the token ends
    /// with the image: a picture for one that is gone is an error.
    static void SetSpriteAsync(platform::Image& image, const std::string& assetPath,
                               const CancellationToken& cancellationToken = {},
                               std::function<void()> onLoadCallback = {});

private:
    /// Who waits for a picture now, and how to stop that.
    static std::unordered_map<const platform::Image*, CancellationSource> ObjectIDCancellationTokenPairs;
};

/// Shows a picture that must not come later. A missing one clears the image.
struct ResourceLoader {
    static void SetSprite(platform::Image& image, const std::string& spritePath);
};

}   // namespace engine
