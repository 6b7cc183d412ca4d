/*
 * Shows the calendar of daily rewards and pays out the current day. Show paints the days and
 * starts the night animation on the side. The button leads through Take to TakeReward, which
 * applies the reward, fades the day and opens the reward screen; only then does Take answer.
 */
#include "screens/shop/DailyRewardScreen.h"

#include "base/log/EngineLog.h"
#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/Controls.h"
#include "meta/cards/Screens.h"
#include "screens/shop/WareView.h"

namespace screens {

void DailyRewardView::Set(const meta::DailyRewardModel& model, bool isCurrent, const WareTexts& texts) {
    DayNumber->SetParameter("DayNumber", std::to_string(model.DayNumber));
    DayNumber->Localize();
    DayNumberText->SetColour(isCurrent ? ActiveColor : DefaultColor);
    Description->SetText(texts.Amount(*model.Booster));
    Lit->SetActive(isCurrent);
    Tick->Owner().SetActive(model.GotReward);
    SetTaken(model.GotReward ? 1.f : 0.f);
}

void DailyRewardView::SetTaken(float share) {
    // A share of 0 is an open day and 1 a taken one: at 0.5 the tone is 0.425 and the alpha 0.8,
    // at 1 they are 0.85 and 0.6.
    Face->SetTone({}, 0.85f * share);
    Face->SetAlpha(1 - 0.4f * share);
}

Task<> DailyRewardView::PlayFadeAnimation(Frames& frames, CancellationToken ct) {
    Tick->Owner().SetActive(true);
    return engine::AsyncUpdate::ProgressUpdateAsync(
        frames, [this](float progress) { SetTaken(progress); }, AnimationDuration, std::move(ct));
}

void DailyRewardScreenPresenter::Show() {
    const auto days = _dailyRewardService.Models();
    const int current = _dailyRewardService.CurrentModel().DayNumber;
    engine::ShowItems(View().RewardViews, days,
                      [&](DailyRewardView& view, const auto& day) { view.Set(day, day.DayNumber == current, _texts); });
    engine::OnClickForeach(
        *View().TakeButton, [this] { return Take(); }, VisibilityCt());
    // Not awaited, so Show returns while the nights are still moving in.
    Forget(StartAnimation(), "the nights of the calendar");
}

Task<> DailyRewardScreenPresenter::StartAnimation() {
    co_await View().Nights->PlayAsync("NightsIn", VisibilityCt());
    View().Nights->Play("NightsOn");
}

/// The calendar has no other way out, so it ends whatever becomes of the reward.
Task<> DailyRewardScreenPresenter::Take() {
    try {
        co_await TakeReward();
    } catch (const OperationCancelled&) {
        // Cancellation skips Answer; any other failure is logged and the screen still ends.
        throw;
    } catch (...) {
        EngineLog::Error(std::current_exception(), "the day's reward");
    }
    Answer();
}

Task<> DailyRewardScreenPresenter::TakeReward() {
    // Copied before the reward is applied, so the number used below is that of the day taken, even
    // if the service moves on.
    const auto day = _dailyRewardService.CurrentModel();
    auto rewards = co_await _dailyRewardService.ApplyAndGetRewards();
    View().TakeButton->SetInteractable(false);
    View().TakeMoves->Play("PageOut");
    // Day 1 sits at index 0. A number beyond the views, or 0, which wraps to a huge index, only
    // skips the fade.
    if (const std::size_t index = day.DayNumber - 1; index < View().RewardViews.size())
        co_await View().RewardViews[index]->PlayFadeAnimation(_frames, VisibilityCt());
    // With nothing won there is neither an event nor a reward screen, and Take closes the
    // calendar.
    if (rewards.empty()) co_return;
    _analytics.LogEvent("daily_reward_" + std::to_string(day.DayNumber));
    co_await meta::RewardScreen.AskAsync(Navigation(), Ct(), std::move(rewards), meta::RewardGrant::Already,
                                         meta::CardObtaining::DailyReward);
}

}   // namespace screens
