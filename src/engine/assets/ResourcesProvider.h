#pragma once
#include "engine/assets/AssetProviderBase.h"
#include "platform/assets/ContentPaths.h"

namespace platform {
class Audio;
class StyleSheet;
class Templates;
}   // namespace platform

namespace engine {

/// Finds everything in content/, where it lies ready: all that is asked for comes inside the call. What is read once is
/// kept by those who read it (templates, short sounds, drawn pictures), so this provider costs no memory of its own.
class ResourcesProvider final : public AssetProviderBase {
public:
    ResourcesProvider(const Clock& clock, platform::ContentPaths paths, platform::Templates& templates,
                      const platform::StyleSheet& styles, platform::Audio& audio)
        : AssetProviderBase(clock), _paths(std::move(paths)), _templates(templates), _styles(styles), _audio(audio) {}

    using AssetProviderBase::LoadSceneObjectAsync;
    Task<platform::SceneObject*> LoadSceneObjectAsync(std::string path, LoadingParams loading,
                                                      SceneObjectLoadingParams object) override;

protected:
    Ref<Object> LoadResource(const std::type_info& type, const std::string& path) override;
    platform::SceneObject& Instantiate(platform::SceneObject& original) override;
    Task<Ref<Object>> LoadAsync(const std::type_info& type, std::string path, LoadingParams loading) override;
    void StartLoading(const std::type_info& type, const std::string& path, const LoadingParams& loading, int priority,
                      std::function<void(const Ref<Object>&)> actionOnLoaded,
                      std::function<void(const std::string&)> actionOnFailed, CancellationToken token) override;

private:
    Ref<Object> FindSprite(const std::string& name) const;

    platform::ContentPaths _paths;
    platform::Templates& _templates;
    const platform::StyleSheet& _styles;
    platform::Audio& _audio;
};

}   // namespace engine
