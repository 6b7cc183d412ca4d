/*
 * Drives the lobby's top strip and the level panel that opens from it. Show sets the first values
 * at once, then each figure follows its own source: experience by event, currencies by change
 * notices, energy by a loop over frames. The panel is different, as it is filled anew each time it
 * is opened. SetInteractable governs the buttons, with the energy button under an additional
 * tutorial condition.
 */
#include "screens/player/PlayerStatsScreen.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/cards/ICardsService.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "screens/player/OwnPurse.h"

namespace screens {

// The level's panel

void PlayerStatsView::Init(const meta::IExperienceLevelService& stats, const meta::ILevelLimitService& levelLimits) {
    // Sets every number before localizing, so the text is rebuilt once and not with half of its
    // parameters.
    const auto say = [](platform::LocalizedText& text,
                        std::initializer_list<std::pair<std::string_view, int>> numbers) {
        for (const auto& [name, number] : numbers) text.SetParameter(name, std::to_string(number));
        text.Localize();
    };
    const int level = stats.CurrentLevel(), next = stats.NextLevel(), health = stats.CalculateHpByLevel(level);
    say(*_levelInfoText, {{"CurrentLevel", level}, {"MaxLevel", stats.MaxLevel()}});
    say(*_hpInfoText, {{"CurrentHp", health}});
    // Set ahead of the call below, because that call localizes the text and needs the colour by
    // then.
    _nextLevelInfo->SetParameter("Color", _nextLevelColor.ToHex());
    say(*_nextLevelInfo, {{"NextLevel", next}});
    _currentHp->SetText(std::to_string(health));
    // Shows the gain, not the total: 100 health now and 120 at the next level give "+20".
    _upHpValue->SetText(fmt::format("+{}", stats.CalculateHpByLevel(next) - health));
    _hardValue->SetText(std::to_string(stats.GetRewardValue(next)));

    // Raised to at least 1 so that the slider's range never collapses to 0 to 0.
    const int reached = stats.LevelExperienceCurrent(), needed = std::max(stats.LevelExperienceMax(), 1);
    _expSlider->SetRange(0, static_cast<float>(needed));
    _expSlider->SetValue(static_cast<float>(reached));
    _experience->SetText(fmt::format("{}/{}", reached, needed));

    const auto now = levelLimits.GetCurrentLimits(), then = levelLimits.GetNextLimits();
    say(*_cardLevelInfo, {{"CurrentCardLevelLimit", now.MaxCardLevel}});
    say(*_cardLevelInfoHint, {{"Level", then.HeroLevel}, {"NextCardLevelLimit", then.MaxCardLevel}});
    // The upper end is kept at least one above the lower. If both limits stand at level 10, the
    // range becomes 10 to 11 instead of being empty.
    _levelLimitSlider->SetRange(static_cast<float>(now.HeroLevel),
                                static_cast<float>(std::max(then.HeroLevel, now.HeroLevel + 1)));
    _levelLimitSlider->SetValue(static_cast<float>(level));
    // The labels use the limits as they are, without the adjustment made for the slider.
    _currentLimit->SetText(std::to_string(now.HeroLevel));
    _nextLimit->SetText(std::to_string(then.HeroLevel));
}

// The strip

void PlayerStatsScreenPresenter::Show() {
    // The strip starts disabled and waits for a call to SetInteractable(true).
    SetInteractable(false);
    UpdateExperienceInfo(_experienceService);
    auto& view = View();
    view.EnergyAnimatedText->SetValue(_energyService.Energy());
    view.EnergyMaxText->SetText(fmt::format("/{}", _energyService.MaxEnergy()));
    ShowPurse(*view.SoftAnimatedText, meta::CurrencyType::Soft);
    ShowPurse(*view.HardAnimatedText, meta::CurrencyType::Hard);

    // Ties each handler to this showing through the visibility token, so none has to be removed in
    // Hide.
    const auto onClick = [this](platform::Button& button, auto action) {
        engine::OnClickForeach(button, std::move(action), VisibilityCt());
    };
    auto& details = *view.PlayerStatsView;
    // The panel starts closed, whatever state the view was left in.
    details.DisableView();
    onClick(*view.LevelStatsInfoButton, [this, &details] {
        // Filled before it becomes visible. While it stays open nothing refreshes it; reopening
        // does.
        details.Init(_experienceService, _levelLimitService);
        details.EnableView();
    });
    onClick(details.CloseButton(), [&details] { details.DisableView(); });
    onClick(*view.SoftButton, [this] { _gameplay.SwitchToShop(meta::CurrencyType::Soft); });
    onClick(*view.HardButton, [this] { _gameplay.SwitchToShop(meta::CurrencyType::Hard); });
    onClick(*view.EnergyButton, [this] { return ShowEnergyScreen(); });
    onClick(*view.SettingsButton, [this] { return meta::SettingsScreen.AskAsync(Navigation(), {}); });

    _onExperienceChanged = _experienceService.ExperienceChangedEvent().Subscribe(
        [this](const meta::ExperienceChangedEventArgs& change) { UpdateExperienceInfo(change.ExperienceModel); });
    // Runs beside Show, not within it, since the loop lasts as long as the strip is visible.
    Forget(FollowEnergy(), "the energy in the lobby");
}

void PlayerStatsScreenPresenter::SetInteractable(bool interactable) {
    // Stored before the view is checked, so Interactable() reports the new state even when there
    // is nothing on screen.
    _interactable = interactable;
    if (!HasView()) return;
    auto& view = View();
    for (auto* button :
         {view.LevelStatsInfoButton.Get(), view.SoftButton.Get(), view.HardButton.Get(), view.SettingsButton.Get()}) {
        button->SetInteractable(interactable);
    }
    // Set apart from the others because it may have to stay disabled even when the strip is
    // usable.
    view.EnergyButton->SetInteractable(CanOpenEnergy());
}

void PlayerStatsScreenPresenter::UpdateExperienceInfo(const meta::IExperienceLevelService& experience) {
    ShowExperience(experience, *View().LevelText, *View().ExperienceText, *View().ExperienceSlider);
}

void PlayerStatsScreenPresenter::ShowPurse(engine::AnimatedValueText& purse, meta::CurrencyType currency) {
    const auto& amount = _currencyService.GetCurrency(currency);
    // The first amount appears without animation; only later changes are counted up or down.
    purse.SetValue(amount.Value());
    Forget(ForEachChange(
               amount,
               [this, &purse](int now) {
                   // Not awaited, so the change callback returns at once and does not wait for the
                   // animation.
                   Forget(purse.ChangeValueWithDeltaAsync(now, VisibilityCt(), false), "a purse that changes");
               },
               VisibilityCt()),
           "the purses in the lobby");
}

/// Not before the player has once run out of it: until then it would only confuse.
bool PlayerStatsScreenPresenter::CanOpenEnergy() const {
    return _interactable && _tutorialService.IsSet(battle::TutorialFlag::FirstEnergyShortageMessageShown);
}

Task<> PlayerStatsScreenPresenter::FollowEnergy() {
    const CancellationToken ct = VisibilityCt();
    for (;;) {
        // Yields a frame on each pass, so the loop cannot spin in place if the call below finishes
        // immediately.
        co_await _frames.NextAsync(ct);
        // Checked on each pass because no event is subscribed for the tutorial flag; the button
        // comes alive soon after it is set.
        View().EnergyButton->SetInteractable(CanOpenEnergy());
        // Awaited, unlike the currencies: energy is read again only when the running animation is
        // done.
        co_await View().EnergyAnimatedText->ChangeValueWithDeltaAsync(_energyService.Energy(), ct, false);
    }
}

Task<> PlayerStatsScreenPresenter::ShowEnergyScreen() {
    // Blocks the whole strip while the popup is open, so no second popup can be opened from it.
    SetInteractable(false);
    try {
        // The false says that the popup was not opened from a dungeon, so it offers no gift and
        // stays open after a refill.
        co_await meta::EnergyScreen.AskAsync(Navigation(), VisibilityCt(), false);
    } catch (const OperationCancelled&) {   // the lobby was left
        // Throws on only if the strip itself is gone. If just the popup was cancelled, control
        // falls through and the buttons are enabled again.
        VisibilityCt().ThrowIfCancelled();
    } catch (...) {
        // Without this a failed popup would leave the strip disabled for good; the error is still
        // passed on.
        SetInteractable(true);
        throw;
    }
    SetInteractable(true);
}

}   // namespace screens
