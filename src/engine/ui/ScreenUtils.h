#pragma once
#include <string>

#include "engine/precedents/PrecedentUtils.h"
#include "engine/ui/Screen.h"

namespace engine {

struct ScreenPrecedentArgNames {
    static constexpr const char* TransformPresetId = "ScreenPrecedent.TransformPresetId";
    static constexpr const char* ShowArgs = "ScreenPrecedent.ShowArgs";
};

/// Screens that may stand on another layer than their usual one.
enum class ScreenTransform { None = 0, Turn, BattleMessage };
BOOST_DESCRIBE_ENUM(ScreenTransform, None, Turn, BattleMessage)

/// How the fade screen plays.
enum class FadeScreenAnimation { None = 0, FastOut = 1, FastIn = 2, LongOut = 3, LongIn = 4 };
BOOST_DESCRIBE_ENUM(FadeScreenAnimation, None, FastOut, FastIn, LongOut, LongIn)

// The same two as objects, for hosts that hand them on.
struct ScreenTransformPresetSettings {
    std::string PresetId;
};
struct ScreenShowArgs {
    Arguments Args;
};

/// A preset of the screen's configuration by its id; an unknown one gives the usual layer.
IPrecedentBuilder& SetScreenTransformPreset(IPrecedentBuilder& builder, const std::string& presetId);
/// What the screen's `Show` gets each time the screen comes.
IPrecedentBuilder& SetShowArgs(IPrecedentBuilder& builder, Arguments args);

/// A builder for a screen; the class may be a mere forward declaration.
template <class T>
Ref<IPrecedentBuilder> BuildScreen(IPrecedentNavigation& navigation, ScreenTransform transform, CancellationToken ct) {
    const auto builder = Build<T>(navigation, std::move(ct));
    if (transform == ScreenTransform::Turn) SetScreenTransformPreset(*builder, "Turn");
    if (transform == ScreenTransform::BattleMessage) SetScreenTransformPreset(*builder, "BattleMessage");
    return builder;
}

/// A screen as its callers know it, checked by the compiler on both sides. Declare it where the callers are, without
/// including the screen:
///
///     namespace screens { class ConfirmScreenPresenter; }
///     inline constexpr engine::ScreenOf<screens::ConfirmScreenPresenter, bool(std::string question)> ConfirmScreen;
///
///     const bool yes = co_await ConfirmScreen.AskAsync(navigation, ct, "Leave the dungeon?");
///
/// and register it with `AddScreen(host, ConfirmScreen, layer)` where the screen is.
template <class Presenter, class Signature>
struct ScreenOf;
template <class Presenter, class R, class... Args>
struct ScreenOf<Presenter, R(Args...)> {
    Ref<IPrecedentBuilder> Build(IPrecedentNavigation& navigation, CancellationToken ct, Args... args,
                                 ScreenTransform transform = ScreenTransform::None) const {
        const auto builder = BuildScreen<Presenter>(navigation, transform, std::move(ct));
        if constexpr (sizeof...(Args) > 0) SetShowArgs(*builder, {Value(std::move(args))...});
        return builder;
    }
    /// Opens it and goes on.
    Ref<IScreen> Open(IPrecedentNavigation& navigation, CancellationToken ct, Args... args,
                      ScreenTransform transform = ScreenTransform::None) const {
        return Entry<IScreen>(*Build(navigation, std::move(ct), std::move(args)..., transform));
    }
    /// Opens it and waits for its answer. The view has gone by then.
    Task<R> AskAsync(IPrecedentNavigation& navigation, CancellationToken ct, Args... args) const {
        const Ref<IPrecedent> screen = Open(navigation, std::move(ct), std::move(args)...);
        if constexpr (std::is_void_v<R>) return IgnoreResultAsync(WaitExitAsync(screen));
        else return GetResultAsync<R>(screen);
    }

private:
    static Task<> IgnoreResultAsync(Task<Ref<IPrecedent>> exit) { co_await exit; }
};

}   // namespace engine
