/*
 * Sells energy for gems or for watching a video, and hands out the large pack free once. Show
 * wires the buttons, fills the labels through UpdateView, and starts a loop that refreshes the
 * timer and the video button while the popup is visible. All three ways to refill end in OnRefill,
 * which either closes the popup to start a battle or leaves it open. The flags for the gift and
 * for a running video decide which buttons the periodic refresh may touch.
 */
#include "screens/player/EnergyScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/endless/Endless.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/audio/Audio.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "screens/shop/Paying.h"

namespace screens {
namespace {

// While this flag is unset the gift is still to be had; BuyPack sets it when the gift is taken.
constexpr auto kGift = battle::TutorialFlag::FirstEnergyShortageMessageShown;

std::string Times(int value) { return "x" + std::to_string(value); }

}   // namespace

void EnergyScreen::SetButtonActive(bool active) {
    for (auto* button : {&BuyForCurrencyButton, &BuyForCurrencySmallPackButton, &BuyForAddButton, &CloseButton})
        (*button)->SetInteractable(active);
}

void EnergyScreenPresenter::Show(bool fromDungeonInfo) {
    _fromDungeonInfo = fromDungeonInfo;
    // Cleared before UpdateView reads them, so an earlier showing has no influence on this one.
    _offersVideo = _isWatching = false;
    auto& view = View();
    engine::OnClickForeach(
        *view.BuyForCurrencyButton, [this] { return BuyPack(true); }, VisibilityCt());
    engine::OnClickForeach(
        *view.BuyForCurrencySmallPackButton, [this] { return BuyPack(false); }, VisibilityCt());
    engine::OnClickForeach(
        *view.BuyForAddButton, [this] { return BuyForAds(); }, VisibilityCt());
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(meta::EnergyScreenResult::None); }, VisibilityCt());
    // These three lines undo what ShowGift changes, so each showing starts from the ordinary
    // layout.
    view.SetButtonActive(true);
    view.CloseButton->Owner().SetActive(true);
    view.BigPackHint->SetActive(false);
    _counter = engine::GetLocalizationSetter(*view.EnergyCounter);
    _timer = engine::GetLocalizationSetter(*view.TimerText);
    // Needs both setters from the lines above, since it ends in UpdateEnergy, which writes through
    // them.
    UpdateView();
    _onEnergy = _energyService.EventEnergyChanged().Subscribe([this](const auto&) { UpdateView(); });
    Forget(FollowTime(VisibilityCt()), "the time to the next torch");
    // Comes after the ordinary setup because it narrows it: the buttons enabled above are switched
    // off again, except the large pack.
    if (IsGift()) Forget(ShowGift(), "the first torches");
}

// Needs both conditions, so a popup opened from elsewhere never gives the gift and does not use it
// up.
bool EnergyScreenPresenter::IsGift() const { return _fromDungeonInfo && !_tutorialService.IsSet(kGift); }

bool EnergyScreenPresenter::CanBuyForAdd() {
    return _advertisementService.IsRewardedAvailable() && _energyService.LostEnergyAdRepairCountForDay() > 0 &&
           _device.IsNetworkReachable();
}

void EnergyScreenPresenter::UpdateView() {
    auto& view = View();
    const auto big = _energyService.GetEnergyOfferData(true), small = _energyService.GetEnergyOfferData(false);
    const auto price = [this](int cost) {
        return platform::FillNumbered(_formats.GetFormat(meta::CurrencyType::Hard), {std::to_string(cost)});
    };
    // Only the large pack can be free; the small one keeps its price even during the gift.
    view.Cost->SetText(IsGift() ? _texts.Text("KEY_PRICE_FREE") : price(big.Cost));
    view.CostSmallPack->SetText(price(small.Cost));
    view.CurrencyRepairValue->SetText(Times(big.Value));
    view.CurrencySmallPackRepairValue->SetText(Times(small.Value));
    view.AdRepairValue->SetText(Times(_energyService.EnergyAdRepairValue()));
    // Once true it stays true until the next Show. When the videos run out meanwhile, the video
    // panel remains and UpdateVideo merely disables its button.
    _offersVideo |= CanBuyForAdd();
    view.AdRepairPanel->SetActive(_offersVideo);
    view.SmallPackRepairPanel->SetActive(!_offersVideo);
    UpdateVideo();
    view.EndlessBattleMessage->SetActive(_endlessDungeonService.IsUnlocked());
    UpdateEnergy();
}

void EnergyScreenPresenter::UpdateVideo() {
    View().LostRepairCount->SetParameter("LostRepairCountForDay",
                                         std::to_string(_energyService.LostEnergyAdRepairCountForDay()));
    View().LostRepairCount->Localize();
    // During a video or the gift the button was disabled on purpose, and the periodic call would
    // enable it again. The count above is still refreshed.
    if (_isWatching || IsGift()) return;
    const bool hasVideo = CanBuyForAdd();
    View().BuyForAddButton->SetInteractable(hasVideo);
    View().WatchText->SetTerm(hasVideo ? "KEY_ENERGY_WATCH_BUTTON" : "KEY_NO_VIDEO");
}

Task<> EnergyScreenPresenter::FollowTime(CancellationToken ct) {
    for (;;) {
        // The loop has no exit of its own; it ends when this wait is cancelled together with the
        // popup's visibility.
        co_await _frames.DelayAsync(meta::kClockPeriod, ct);
        UpdateEnergy();
        UpdateVideo();   // the next one may have been loaded
    }
}

void EnergyScreenPresenter::UpdateEnergy() {
    _counter.SetParameters({{engine::LocalizationParams::CurrentEnergy, std::to_string(_energyService.Energy())},
                            {engine::LocalizationParams::FullEnergy, std::to_string(_energyService.MaxEnergy())}});
    const std::int64_t seconds = _energyService.SecondsBeforeRestoreNext();
    // With nothing left to wait for, the timer is hidden and its old text is left alone.
    View().TimerText->Owner().SetActive(seconds > 0);
    if (seconds <= 0) return;
    const auto two = [](std::int64_t value) { return (value < 10 ? "0" : "") + std::to_string(value); };
    // For 3725 seconds, minutes are 62 % 60 = 2 and seconds 5, giving "02:05"; the hour is then
    // put in front, "01:02:05". For 125 seconds the text stays "02:05".
    const std::string minutes = two(seconds / 60 % 60) + ":" + two(seconds % 60);
    const std::string text = seconds < 3600 ? minutes : two(seconds / 3600) + ":" + minutes;
    _timer.SetParameters({{engine::LocalizationParams::EnergyTimer, text}});
}

// Refills

void EnergyScreenPresenter::OnRefill() {
    _audio.Play(View().EnergyAddSoundEvent);
    // Coming from the dungeon, a refill is all that was needed, so the popup closes at once.
    // Otherwise it stays open for further purchases.
    if (_fromDungeonInfo) return Answer(meta::EnergyScreenResult::StartBattle);
    View().Count->Play("Beat");
}

Task<> EnergyScreenPresenter::BuyPack(bool bigPack) {
    // IsGift implies _fromDungeonInfo, so OnRefill closes the popup here and the buttons disabled
    // by ShowGift need not be restored.
    if (IsGift()) {   // only the large one can be touched
        _energyService.BuyForFree(true);
        _tutorialService.Set(kGift);
        if (_giftMessage) _giftMessage->Dispose();
        OnRefill();
        co_return;
    }
    // Copied once before the wait, so the cost asked for in the gem offer is also the cost charged
    // afterwards.
    const auto offer = _energyService.GetEnergyOfferData(bigPack);
    if (!_currencyService.CanPay(meta::CurrencyType::Hard, offer.Cost))
        co_await meta::HardOfferScreen.AskAsync(Navigation(), Ct(), offer.Cost);
    // The gem offer returns no verdict, so the purchase itself decides. The popup may also have
    // closed during that wait, and OnRefill needs the view.
    if (!_energyService.TryBuyForCurrency(offer.Cost, offer.Value) || !HasView()) co_return;
    OnRefill();
    co_await _frames.DelayAsync(kRestAfterPaying, VisibilityCt(), TimeKind::Unscaled);
}

Task<> EnergyScreenPresenter::BuyForAds() {
    const auto ct = VisibilityCt();
    _isWatching = true;
    // This disables closing too, so the player cannot leave by a button while the video runs.
    // _isWatching is set first to keep UpdateVideo from enabling its button meanwhile.
    View().SetButtonActive(false);
    const bool isWatched = co_await _energyService.TryBuyEnergyForAds();
    // The popup may have been hidden during the video; stopping here keeps the lines below from
    // using its view.
    ct.ThrowIfCancelled();
    if (isWatched) OnRefill();
    // Checked again because OnRefill may just have answered and closed the popup.
    ct.ThrowIfCancelled();
    // Has to be cleared before UpdateView: the next line enables every button, and only then can
    // UpdateVideo disable the video button if no further video can be had.
    _isWatching = false;
    View().SetButtonActive(true);
    UpdateView();
}

Task<> EnergyScreenPresenter::ShowGift() {
    auto& view = View();
    // Everything goes off first, then the large pack comes back on, and the close button vanishes:
    // taking the gift is the only button left.
    view.SetButtonActive(false);
    view.BuyForCurrencyButton->SetInteractable(true);
    view.CloseButton->Owner().SetActive(false);
    view.BigPackHint->SetActive(true);
    _giftMessage = meta::TutorialMessageScreen.Open(Navigation(), Ct(), "FirstEnergyShortage", {});
    // Nothing is awaited, so the whole method runs inside Show and returns a finished task.
    return Task<>::Done();
}

}   // namespace screens
