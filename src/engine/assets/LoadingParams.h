#pragma once
#include <optional>

#include "engine/Fwd.h"

namespace platform {
class SceneObject;
}

namespace engine {

/// What a missing asset does to whoever asks for it: `Callback` answers with none, the others raise an error.
enum class FailActionType { Callback = 0, MessageBoard = 1, Crash = 2 };

/// The share of a progress bar that one of several loads fills.
struct ProgressBarParams {
    float Min = 0, Max = 0;

    float GetProgress(float progress) const noexcept { return Min + (Max - Min) * progress; }
    void SetRange(std::optional<float> min, std::optional<float> max) noexcept {
        Min = min.value_or(Min);
        Max = max.value_or(Max);
    }
};

struct LoadingParams {
    bool Caching = false;   // the provider keeps the asset for a while
    engine::FailActionType FailActionType = FailActionType::MessageBoard;
    // For providers whose assets take a while to come. What lies in content/ is there at once.
    bool SyncAssetLoading = false, ShowSpin = false;
    engine::ProgressBarParams ProgressBarParams = {};

    static const LoadingParams Default, DefaultCached, DefaultUnimportant, DefaultCachedUnimportant;
};
inline constexpr LoadingParams LoadingParams::Default{};
inline constexpr LoadingParams LoadingParams::DefaultCached{.Caching = true};
inline constexpr LoadingParams LoadingParams::DefaultUnimportant{.FailActionType = FailActionType::Callback,
                                                                 .ShowSpin = true};
inline constexpr LoadingParams LoadingParams::DefaultCachedUnimportant{
    .Caching = true, .FailActionType = FailActionType::Callback, .ShowSpin = true};

/// What becomes of a template once it is loaded.
struct SceneObjectLoadingParams {
    bool CreateInstance = true;   // otherwise the answer is the template itself, which is never active
    bool Enabled = true;          // whether the instance is active. If not, nothing in it wakes before it is
    platform::SceneObject* Parent = nullptr;
    bool WorldPositionStays = true;   // it stands in the world where the template says, not in its parent

    static const SceneObjectLoadingParams Default, Template, Disabled, DisabledTemplate;
};
inline constexpr SceneObjectLoadingParams SceneObjectLoadingParams::Default{};
inline constexpr SceneObjectLoadingParams SceneObjectLoadingParams::Template{.CreateInstance = false};
inline constexpr SceneObjectLoadingParams SceneObjectLoadingParams::Disabled{.Enabled = false};
inline constexpr SceneObjectLoadingParams SceneObjectLoadingParams::DisabledTemplate{.CreateInstance = false,
                                                                                     .Enabled = false};

}   // namespace engine
