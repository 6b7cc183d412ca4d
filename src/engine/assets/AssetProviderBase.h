#pragma once
#include "base/Clock.h"
#include "base/Collections.h"
#include "engine/assets/IAssetProvider.h"

namespace base {
class Frames;
}

namespace engine {

/// What providers have in common: they look into their cache before they load, and make instances of templates. A
/// provider itself only knows where assets come from.
class AssetProviderBase : public IAssetProvider {
public:
    static constexpr int CacheTime = 10;                  // seconds, without the one under way
    static constexpr float CacheCleanerInterval = 1.0f;   // seconds

    explicit AssetProviderBase(const Clock& clock) : _clock(clock) {}

    using IAssetProvider::LoadSceneObject;
    platform::SceneObject* LoadSceneObject(const std::string& path, const LoadingParams& loading,
                                           const SceneObjectLoadingParams& object) override;
    void ClearCache() override { CachedAssets.Clear(); }

    /// Forgets, each second, what nobody has asked for of late. Whoever wants that runs it, on a `RoutineRunner` for
    /// instance; without it the cache only grows.
    Task<> CacheCleaner(Frames& frames, CancellationToken token);

protected:
    struct CachedAsset {
        Ref<Object> Object;
        DateTime LastUsageTime;   // local
    };
    ZKDictionary<std::string, CachedAsset> CachedAssets;

    /// Where the asset comes from. None: it is missing. What is there and faulty is an error.
    virtual Ref<Object> LoadResource(const std::type_info& type, const std::string& path) = 0;
    /// A new instance of a template, where nothing in it wakes yet.
    virtual platform::SceneObject& Instantiate(platform::SceneObject& original) = 0;

    Ref<Object> Load(const std::type_info& type, const std::string& path, const LoadingParams& loading) override;

    Ref<Object> TryGetFromCache(const std::type_info& type, const std::string& path) const;
    /// A path that is there already keeps its first object.
    void Cache(const std::string& path, const Ref<Object>& obj);
    platform::SceneObject* ProcessTemplate(const Ref<Object>& original, const LoadingParams& loading,
                                           const SceneObjectLoadingParams& object);
    void Log(const std::string& message) const;

private:
    const Clock& _clock;
};

}   // namespace engine
