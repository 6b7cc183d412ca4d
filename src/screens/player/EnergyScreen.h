/*
 * Declares the energy popup: a view with buttons, labels and panels, and a presenter that answers
 * with a meta::EnergyScreenResult. The presenter asks its services for amounts and prices at each
 * refresh and keeps only the state of the current showing. That state is where the popup was
 * opened from, whether a video runs or has been offered, and the gift's message. Show must come
 * before the private updates, because it prepares the label setters they use.
 */
#pragma once
#include "engine/text/LocalizationService.h"
#include "engine/ui/Screen.h"
#include "meta/player/Screens.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Text.h"

namespace meta {
class IAdvertisementService;
class ICurrencyService;
class IEndlessDungeonService;
class IEnergyService;
class ITutorialService;
class UiFormatConfig;
}   // namespace meta
namespace platform {
class Audio;
class IDevice;
class Localization;
}   // namespace platform

namespace screens {
using namespace base;

class EnergyScreen final : public engine::ScreenView<EnergyScreenPresenter> {
public:
    // Switches the four buttons between usable and greyed without hiding them. It knows nothing of
    // offers, so UpdateVideo has to correct the video button afterwards.
    void SetButtonActive(bool active);

    platform::Handle<platform::Button> BuyForCurrencyButton, BuyForCurrencySmallPackButton, BuyForAddButton,
        CloseButton;
    platform::Handle<platform::Moves> Count;   // the torches and their number
    platform::Handle<platform::LocalizedText> EnergyCounter, TimerText, LostRepairCount, WatchText;
    platform::Handle<platform::Text> Cost, CostSmallPack, CurrencyRepairValue, CurrencySmallPackRepairValue,
        AdRepairValue;
    // The first two take turns: after UpdateView exactly one of them is active, depending on
    // _offersVideo.
    platform::Handle<platform::SceneObject> AdRepairPanel, SmallPackRepairPanel, EndlessBattleMessage, BigPackHint;
    platform::SoundName EnergyAddSoundEvent = "event:/UI/energy_add";
    BOOST_DESCRIBE_CLASS(EnergyScreen, (),
                         (BuyForCurrencyButton, BuyForCurrencySmallPackButton, BuyForAddButton, CloseButton, Count,
                          EnergyCounter, TimerText, LostRepairCount, WatchText, Cost, CostSmallPack,
                          CurrencyRepairValue, CurrencySmallPackRepairValue, AdRepairValue, AdRepairPanel,
                          SmallPackRepairPanel, EndlessBattleMessage, BigPackHint, EnergyAddSoundEvent),
                         (), ())
};

/// Torches for gems or for an advertisement. The first time that they are missing, the large bundle is a gift.
class EnergyScreenPresenter final : public engine::Screen<EnergyScreen, meta::EnergyScreenResult> {
public:
    // Stores references only, so the services must outlive the presenter.
    EnergyScreenPresenter(meta::IEnergyService& energyService, meta::IAdvertisementService& advertisementService,
                          meta::IEndlessDungeonService& endlessDungeonService, meta::ITutorialService& tutorialService,
                          meta::ICurrencyService& currencyService, platform::IDevice& device, platform::Audio& audio,
                          const platform::Localization& texts, const meta::UiFormatConfig& formats, Frames& frames)
        : _energyService(energyService),
          _advertisementService(advertisementService),
          _endlessDungeonService(endlessDungeonService),
          _tutorialService(tutorialService),
          _currencyService(currencyService),
          _device(device),
          _audio(audio),
          _texts(texts),
          _formats(formats),
          _frames(frames) {}
    // With fromDungeonInfo set, a refill closes the popup with StartBattle, and the one-time gift
    // becomes possible.
    void Show(bool fromDungeonInfo);
    // Only the energy event needs removing by hand; the clock loop and the button handlers are
    // tied to the visibility token.
    void Hide() { _onEnergy.Remove(); }

private:
    // True only if a rewarded video is ready, some of today's video refills remain, and the
    // network is reachable.
    bool CanBuyForAdd();
    bool IsGift() const;
    void UpdateView();
    // Called from UpdateView and on each clock step, so it covers both spent or gained energy and
    // the running countdown.
    void UpdateEnergy();
    void UpdateVideo();
    Task<> FollowTime(CancellationToken ct);
    Task<> BuyPack(bool bigPack);
    Task<> BuyForAds();
    // Expects the energy to have been added already; it only plays the sound and then closes the
    // popup or animates the counter.
    void OnRefill();
    Task<> ShowGift();

    meta::IEnergyService& _energyService;
    meta::IAdvertisementService& _advertisementService;
    meta::IEndlessDungeonService& _endlessDungeonService;
    meta::ITutorialService& _tutorialService;
    meta::ICurrencyService& _currencyService;
    platform::IDevice& _device;
    platform::Audio& _audio;
    const platform::Localization& _texts;
    const meta::UiFormatConfig& _formats;
    Frames& _frames;
    // Bound to their labels in Show. UpdateEnergy must not run before that.
    engine::LocalizationSetter _counter, _timer;
    // _isWatching is true from the start of a video until BuyForAds has seen it end, and holds
    // back UpdateVideo in between.
    bool _fromDungeonInfo = false, _isWatching = false;
    bool _offersVideo = false;   // from then on no price comes to where the video is, under the same finger
    Subscription _onEnergy;
    // Set only when ShowGift ran, so BuyPack tests it before disposing of the message.
    Ref<engine::IScreen> _giftMessage;
};

}   // namespace screens
