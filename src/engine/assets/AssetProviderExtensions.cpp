/*
 * Puts pictures on images through the program-wide AssetProvider, either at once or whenever the
 * load ends. SetSpriteAsync keeps one cancellation source per waiting image in a shared map; a
 * newer call cancels the older one, and the callbacks remove the entry when the load ends. An
 * entry that is still there after the start therefore means that the picture has yet to come.
 */
#include "engine/assets/AssetProviderExtensions.h"

#include <stdexcept>

#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"
#include "engine/assets/AssetProvider.h"
#include "engine/assets/Assets.h"
#include "platform/scene/Handle.h"
#include "platform/ui/Image.h"

namespace engine {

// The address serves as a key only and is not dereferenced, so it does no harm if the image goes
// first.
std::unordered_map<const platform::Image*, CancellationSource> AssetProviderExtensions::ObjectIDCancellationTokenPairs;

Ref<Sprite> AssetProviderExtensions::LoadSprite(IAssetProvider& provider, const std::string& path,
                                                FailActionType failActionType) {
    return provider.LoadAsset<Sprite>(path, {.Caching = true, .FailActionType = failActionType});
}

void AssetProviderExtensions::SetSpriteAsync(platform::Image& image, const std::string& assetPath,
                                             const CancellationToken& cancellationToken,
                                             std::function<void()> onLoadCallback) {
    StringGuard::ShouldNotBeEmpty(assetPath, "assetPath");
    static auto& pairs = ObjectIDCancellationTokenPairs;
    // This comes before the shortcut below, since an older load still under way would otherwise
    // replace the picture that is already right.
    if (auto older = pairs.extract(&image)) older.mapped().Cancel();
    if (image.IsEnabled() && image.Sprite() == assetPath) {   // lists show themselves again and again
        if (onLoadCallback && !cancellationToken.IsCancelled()) onLoadCallback();
        return;
    }
    CancellationToken token = pairs.insert_or_assign(&image, CancellationSource()).first->second.Token();

    const auto clear = [target = platform::Handle(image)] {
        if (!target) return;
        target->SetSprite("");
        target->SetEnabled(false);
    };
    // The entry goes first, so onLoaded may itself call SetSpriteAsync for the same image. The
    // caller's token is looked at only here, once the load has ended: if cancelled, the image is
    // emptied and a destroyed one is no error.
    const auto show = [key = &image, target = platform::Handle(image), clear, cancellationToken,
                       onLoaded = std::move(onLoadCallback)](const Ref<Sprite>& sprite) {
        pairs.erase(key);
        if (cancellationToken.IsCancelled()) return clear();
        if (!target) throw std::runtime_error("Object is already destroyed! " + sprite->Name);
        target->SetSprite(sprite->Name);
        target->SetEnabled(true);
        if (onLoaded) onLoaded();
    };
    const auto tell = [key = &image, clear](const std::string& why) {
        pairs.erase(key);
        clear();
        EngineLog::Warning(why);
    };
    constexpr int kPriority = 2;
    // Either callback may run inside this call, so the map entry and both lambdas must be complete
    // before it. The params answer a missing picture with `tell` instead of an error.
    AssetProvider::Instance()->StartAssetLoading<Sprite>(assetPath, LoadingParams::DefaultCachedUnimportant, kPriority,
                                                         show, tell, std::move(token));
    if (pairs.contains(&image)) clear();   // it takes a while. Otherwise nobody sees an empty image, nor pays for it
}

// Unlike SetSpriteAsync, this leaves the image switched on or off as it was.
void ResourceLoader::SetSprite(platform::Image& image, const std::string& spritePath) {
    const Ref<Sprite> sprite =
        AssetProviderExtensions::LoadSprite(*AssetProvider::Instance(), spritePath, FailActionType::Callback);
    image.SetSprite(sprite ? sprite->Name : "");
}

}   // namespace engine
