#pragma once
#include <concepts>
#include <functional>
#include <string>
#include <typeinfo>

#include "base/tasks/Task.h"
#include "engine/assets/LoadingParams.h"
#include "platform/scene/SceneObject.h"

namespace engine {

class Sound;
class Sprite;

/// What a provider loads by its path: "card:FireBall", "event:/UI/button", "scenes/BattleScene". The first two are
/// defined in Assets.h.
template <class T>
concept Asset = std::same_as<T, Sprite> || std::same_as<T, Sound> || std::same_as<T, platform::SceneObject>;

/// Loads what is authored, whatever it is, by its path. An asset is shared by all who ask for it; a template is usually
/// asked for as an instance of its own. `LoadSceneObject<T>` gives the component at its root; without one there is no
/// instance either, and the answer is none.
class IAssetProvider : public virtual Object {
public:
    /// None if it is missing and the caller can do without it (`FailActionType::Callback`); otherwise that is an error.
    template <Asset T>
    Ref<T> LoadAsset(const std::string& path, const LoadingParams& loading) {
        return As<T>(Load(typeid(T), path, loading));
    }
    virtual platform::SceneObject* LoadSceneObject(const std::string& path, const LoadingParams& loading,
                                                   const SceneObjectLoadingParams& object) = 0;
    template <class T>
    T* LoadSceneObject(const std::string& path, const LoadingParams& loading, const SceneObjectLoadingParams& object) {
        return PartOf<T>(LoadSceneObject(path, loading, object), object.CreateInstance);
    }

    /// Never fails for a missing asset alone: the answer is none. Only one that was to be kept (`Caching`) fails.
    template <Asset T>
    Task<Ref<T>> LoadAssetAsync(std::string path, LoadingParams loading) {
        co_return As<T>(co_await LoadAsync(typeid(T), std::move(path), loading));
    }
    /// The same for a template. If an instance of it is wanted, a missing one is an error, as in `LoadSceneObject`.
    virtual Task<platform::SceneObject*> LoadSceneObjectAsync(std::string path, LoadingParams loading,
                                                              SceneObjectLoadingParams object) = 0;
    template <class T>
    Task<T*> LoadSceneObjectAsync(std::string path, LoadingParams loading, SceneObjectLoadingParams object) {
        co_return PartOf<T>(co_await LoadSceneObjectAsync(std::move(path), loading, object), object.CreateInstance);
    }

    /// Calls one of the two as soon as the load has ended, which may be inside this call; neither once the token is
    /// cancelled. Loads of a higher priority come first.
    template <Asset T>
    void StartAssetLoading(const std::string& path, const LoadingParams& loading, int priority,
                           std::function<void(Ref<T>)> actionOnLoaded,
                           std::function<void(const std::string& why)> actionOnFailed, CancellationToken token = {}) {
        const auto onLoaded = [action = std::move(actionOnLoaded)](const Ref<Object>& asset) { action(As<T>(asset)); };
        StartLoading(typeid(T), path, loading, priority, onLoaded, std::move(actionOnFailed), std::move(token));
    }

    /// Forgets what it has kept. Whoever holds an asset keeps it.
    virtual void ClearCache() = 0;

protected:
    virtual Ref<Object> Load(const std::type_info& type, const std::string& path, const LoadingParams& loading) = 0;
    virtual Task<Ref<Object>> LoadAsync(const std::type_info& type, std::string path, LoadingParams loading) = 0;
    virtual void StartLoading(const std::type_info& type, const std::string& path, const LoadingParams& loading,
                              int priority, std::function<void(const Ref<Object>&)> actionOnLoaded,
                              std::function<void(const std::string&)> actionOnFailed, CancellationToken token) = 0;

private:
    template <class T>
    static Ref<T> As(const Ref<Object>& asset) {
        return Ref<T>(dynamic_cast<T*>(asset.Get()));
    }
    template <class T>
    static T* PartOf(platform::SceneObject* object, bool isInstance) {
        T* part = object ? object->Get<T>() : nullptr;
        if (object && !part && isInstance) object->Destroy();
        return part;
    }
};

}   // namespace engine
