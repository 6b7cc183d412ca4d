#pragma once
#include "engine/ui/Screen.h"
#include "meta/fight/Screens.h"
#include "platform/audio/Audio.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"

namespace meta {
class IAdvertisementService;
class ICurrencyService;
class IResurrectionService;
}   // namespace meta
namespace platform {
class IDevice;
class PointerInput;
}   // namespace platform

namespace screens {
using namespace base;

class ResurrectionScreen final : public engine::ScreenView<ResurrectionScreenPresenter> {
public:
    /// Once it was there, it stays, even without a video: nothing moves below a finger.
    void UpdateAdvertisementElements(bool isAvailable);
    bool AdvertisementWasEnabled = false;

    platform::Handle<platform::Button> CancelButton, ResurrectionButton, AdvertisementButton;
    platform::Handle<platform::Slider> Timer;   // fills as time passes
    platform::Handle<platform::Text> TimerText;
    platform::Handle<platform::LocalizedText> ResurrectionText, AdvertisementText;
    platform::SoundName TimerEvent;
    BOOST_DESCRIBE_CLASS(ResurrectionScreen, (),
                         (CancelButton, ResurrectionButton, AdvertisementButton, Timer, TimerText, ResurrectionText,
                          AdvertisementText, TimerEvent),
                         (), ())
};

/// The hero is dead, and some seconds are left to bring him back: for gems, or the first time in a run for an
/// advertisement. The seconds stand still until he stops tapping, and while he pays.
class ResurrectionScreenPresenter final : public engine::Screen<ResurrectionScreen, battle::ResurrectionAnswer> {
public:
    ResurrectionScreenPresenter(meta::IResurrectionService& resurrectionService,
                                meta::ICurrencyService& currencyService,
                                meta::IAdvertisementService& advertisementService, platform::IDevice& device,
                                platform::Audio& audio, Frames& frames, const platform::PointerInput& pointer)
        : _resurrectionService(resurrectionService),
          _currencyService(currencyService),
          _advertisementService(advertisementService),
          _device(device),
          _audio(audio),
          _frames(frames),
          _pointer(pointer) {}

    void Show();
    void Hide() { PauseTimer(); }

private:
    bool AdAvailable() const;
    Task<> OpenAsync();
    void ShowOffer();
    void ShowSeconds();
    void ResumeTimer();
    Task<> RunTimer(float seconds, CancellationToken ct);
    void PauseTimer();
    bool TryResurrectByHard();
    Task<> PayWithHard();
    Task<> WatchAd();

    meta::IResurrectionService& _resurrectionService;
    meta::ICurrencyService& _currencyService;
    meta::IAdvertisementService& _advertisementService;
    platform::IDevice& _device;
    platform::Audio& _audio;
    Frames& _frames;
    const platform::PointerInput& _pointer;
    float _secondsLeft = 0;
    CancellationSource _timer;   // the buttons work while it runs
};

}   // namespace screens
