#pragma once
#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/Container.h"
#include "engine/Fwd.h"

namespace engine {

/// The authored configurations: each is a described class, filled from content/config/NAME.json when its module
/// registers it with `AddSettings` of "engine/assets/SettingsLoader.h".
class SettingsAssets final : public virtual Object {
public:
    explicit SettingsAssets(std::filesystem::path folder) : _folder(std::move(folder)) {}

    /// Keeps an asset that was made elsewhere.
    template <class T>
    void Keep(const std::string& name, const Ref<T>& asset) {
        _assets[name] =
            Asset{Ref<Object>(asset), [](Object& object, Overrides& into) { into.With(dynamic_cast<T&>(object)); }};
    }
    bool Has(const std::string& name) const { return _assets.contains(name); }
    /// Hands the asset to one build, as an object of its class.
    void AddTo(Overrides& overrides, const std::string& name) const;

    std::filesystem::path PathOf(const std::string& name) const { return _folder / (name + ".json"); }

private:
    struct Asset {
        Ref<Object> What;
        void (*AddTo)(Object& object, Overrides& into);
    };
    std::filesystem::path _folder;
    std::unordered_map<std::string, Asset> _assets;
};

}   // namespace engine
