#pragma once
#include <filesystem>
#include <memory>
#include <string_view>

#include "base/tasks/Frames.h"
#include "engine/precedents/PrecedentModule.h"
#include "platform/assets/ContentPaths.h"
#include "platform/content/ContentCheck.h"
#include "platform/templates/ComponentTable.h"

namespace platform {
class PointerInput;
class UserInterface;
}   // namespace platform

namespace engine {

class IAssetProvider;

/// The framework on its platform, ready for the game's modules: for the program as well as for tools and tests, with or
/// without a window. First the modules add themselves to `Services`, `Registry` and `Components`, then `Start`. If
/// there is an IDevice among the services, what waits to be saved is written when it suspends the game, and the views
/// that nobody uses go when its memory is short.
///
/// `Services` then holds one of each for the whole program: what the platform offers, a clock and chance.
class Host {
public:
    /// `preferences` is the file that survives the end of the program.
    Host(const platform::ContentPaths& paths, const std::filesystem::path& preferences, std::string_view languageCode)
        : Host(std::make_shared<FrameLoop>(), paths, preferences, languageCode) {}
    /// For a program that needed the frames earlier.
    Host(std::shared_ptr<FrameLoop> frames, const platform::ContentPaths& paths,
         const std::filesystem::path& preferences, std::string_view languageCode);
    /// Tells the components, ends all flows and screens, writes what is still to be saved, then takes everything down.
    ~Host();
    Host(const Host&) = delete;

    void Start();
    PrecedentModule& Module() const noexcept { return *_module; }
    platform::UserInterface& Ui() const noexcept { return *_ui; }
    /// What fingers do goes in here; the user interface comes first, the boxes of the scene lie behind.
    platform::PointerInput& Pointer() const noexcept { return *_pointer; }

private:
    std::shared_ptr<FrameLoop> _frames;   // the last to go

public:
    FrameLoop& Frames = *_frames;
    platform::ComponentTable Components;
    PrecedentRegistry Registry;
    platform::ContentCheck Checks;   // of the files that each module reads; only tools/content runs them
    Ref<Container> Services;

private:
    Ref<PrecedentModule> _module;
    platform::UserInterface* _ui;
    platform::PointerInput* _pointer;
    IAssetProvider* _assets = nullptr;
    WeakRef<IAssetProvider> _assetsBefore;   // of another host: a tool may compare two games
    Subscription _onSuspending, _onLowMemory;
};

}   // namespace engine
