#pragma once
#include "engine/ui/Screen.h"
#include "meta/lobby/Screens.h"
#include "platform/ui/Canvas.h"

namespace meta {
class IPolicyService;
}

namespace platform {
class UserInterface;
class World;
}   // namespace platform

namespace screens {
using namespace base;

class LoadingScreen final : public engine::ScreenView<LoadingScreenPresenter> {
public:
    platform::Handle<platform::CanvasGroup> ColorImage;    // the whole picture
    platform::Handle<platform::SceneObject> LoadingText;   // not before the policy has been accepted
    float WaitDuration = 0.2f, FadeDuration = 1;           // seconds
    BOOST_DESCRIBE_CLASS(LoadingScreen, (), (ColorImage, LoadingText, WaitDuration, FadeDuration), (), ())
};

/// Stands from the start of the program until there is something to see.
class LoadingScreenPresenter final : public engine::Screen<LoadingScreen> {
public:
    LoadingScreenPresenter(meta::IPolicyService& policyService, Frames& frames, platform::UserInterface& ui)
        : _policyService(policyService), _frames(frames), _ui(ui) {}
    Task<> ShowAsync();
    Task<> DisposeAsync() override;   // fades into the dark first

private:
    meta::IPolicyService& _policyService;
    Frames& _frames;
    platform::UserInterface& _ui;
    Subscription _onPolicyApplied;
};

class PreloadingScreen final : public engine::ScreenView<PreloadingScreenPresenter> {
public:
    platform::Handle<platform::CanvasGroup> Dark;
    BOOST_DESCRIBE_CLASS(PreloadingScreen, (), (Dark), (), ())
};

/// Covers a battle for half a second. When its room can be drawn, it comes out of the dark in the rest of that time; a
/// slow machine takes longer.
class PreloadingScreenPresenter final : public engine::Screen<PreloadingScreen> {
public:
    PreloadingScreenPresenter(Frames& frames, platform::World& world, platform::UserInterface& ui)
        : _frames(frames), _world(world), _ui(ui) {}
    Task<> ShowAsync();

private:
    Frames& _frames;
    platform::World& _world;
    platform::UserInterface& _ui;
};

}   // namespace screens
