/*
 * Answers a request for an asset from the cache if a living one is kept there, and otherwise from
 * LoadResource, which the derived provider supplies. LoadSceneObject sends what Load finds through
 * ProcessTemplate, which hands out the template or an instance of it. Cache stamps the entry with
 * the time, and CacheCleaner, a separate endless routine, drops entries whose stamp has grown old.
 * Both work on CachedAssets.
 */
#include "engine/assets/AssetProviderBase.h"

#include <stdexcept>

#include "base/checks/AssertBuild.h"
#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"
#include "base/tasks/Frames.h"
#include "platform/scene/SceneObject.h"

namespace engine {
namespace {

// A template can be destroyed while a Ref still holds it, so a non-null reference is not enough
// for scene objects. Other assets count as alive as long as there is one.
bool IsAlive(const Ref<Object>& asset) {
    const auto* object = dynamic_cast<const platform::SceneObject*>(asset.Get());
    return asset && !(object && object->IsDestroyed());
}

/// With the code of each character, since a path may hold some that nobody sees.
[[noreturn]] void FailWithout(const std::string& path) {
    std::string message = "Resource loading failed. Path: " + path + "\n";
    // The codes are decimal and follow one another without a gap: "a/b" adds 974798.
    for (const unsigned char character : path) message += std::to_string(character);
    throw std::runtime_error(message);
}

}   // namespace

Ref<Object> AssetProviderBase::Load(const std::type_info& type, const std::string& path, const LoadingParams& loading) {
    StringGuard::ShouldNotBeEmpty(path, "path");
    Ref<Object> asset = TryGetFromCache(type, path);
    if (!IsAlive(asset)) {
        asset = LoadResource(type, path);
        if (!asset && loading.FailActionType != FailActionType::Callback) FailWithout(path);
    }
    // This also runs after a cache hit, where it renews the time of use. A hit without Caching
    // leaves the old time, so such requests do not keep an entry from expiring.
    if (asset && loading.Caching) Cache(path, asset);
    return asset;
}

platform::SceneObject* AssetProviderBase::LoadSceneObject(const std::string& path, const LoadingParams& loading,
                                                          const SceneObjectLoadingParams& object) {
    return ProcessTemplate(Load(typeid(platform::SceneObject), path, loading), loading, object);
}

Ref<Object> AssetProviderBase::TryGetFromCache(const std::type_info& type, const std::string& path) const {
    const CachedAsset* cached = CachedAssets.Find(path);
    if (!cached) return nullptr;
    const Object& asset = *cached->Object;
    // The dereference relies on Cache, which refuses null. Through the reference, typeid gives the
    // dynamic type, and the comparison is exact: an object of a derived class does not pass for
    // its base.
    const std::type_info& known = typeid(asset);
    if (known != type) {
        Guard::FailValue(ShownValue::Null<Object*>(), "asset", "not be null",
                         "Object of " + TypeNameOf(known) + " can not be casted to " + TypeNameOf(type));
    }
    return cached->Object;
}

void AssetProviderBase::Cache(const std::string& path, const Ref<Object>& obj) {
    if (!IsAlive(obj)) throw std::invalid_argument("obj: there is nothing to keep for the path \"" + path + "\"");
    if (path.empty()) throw std::invalid_argument("path: it is needed to find again what is kept");
    CachedAsset* known = CachedAssets.Find(path);
    if (!known) known = &CachedAssets.Add(path, {obj, {}});
    known->LastUsageTime = _clock.Now();
}

platform::SceneObject* AssetProviderBase::ProcessTemplate(const Ref<Object>& original, const LoadingParams& loading,
                                                          const SceneObjectLoadingParams& object) {
    auto* known = dynamic_cast<platform::SceneObject*>(original.Get());
    // Load has already raised the error for a missing asset unless it was told to be quiet. A
    // caller that loads quietly but passes its own stricter params here gets the error below, if
    // it wants an instance.
    if (!known && loading.FailActionType == FailActionType::Callback) return nullptr;
    if (!object.CreateInstance) return known;
    ReferenceTypeGuard::ShouldNotBeNull(known, "original", "there is no template to make an instance of");
    platform::SceneObject& instance = Instantiate(*known);
    // The order matters: the copy still lies where nothing wakes, so setting the flag first has no
    // effect until SetParent moves it out.
    instance.SetActive(object.Enabled);
    instance.SetParent(object.Parent, object.Parent && object.WorldPositionStays);   // now it wakes, in its place
    return &instance;
}

Task<> AssetProviderBase::CacheCleaner(Frames& frames, CancellationToken token) {
    for (;;) {
        const DateTime now = _clock.Now();
        std::vector<std::string> unused;
        // Paths are gathered first because removing entries inside this loop would disturb the
        // iteration. The division drops fractions: after 10.9 seconds the result is 10, which is
        // not above CacheTime, so an entry goes in the first pass at 11 seconds or later.
        for (const auto& [path, asset] : CachedAssets)
            if ((now - asset.LastUsageTime).Ticks / TimeSpan::kPerSecond > CacheTime) unused.push_back(path);
        for (const std::string& path : unused) CachedAssets.Remove(path);   // with the last holder the asset goes
        if (!unused.empty()) Log(std::to_string(unused.size()) + " assets are no longer kept");
        co_await frames.DelayAsync(CacheCleanerInterval, token);
    }
}

void AssetProviderBase::Log(const std::string& message) const {
    EngineLog::Info(TypeNameOf(typeid(*this)) + ". " + message);
}

}   // namespace engine
