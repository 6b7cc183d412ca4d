/*
 * Shows how a run ended: win or defeat, loot, counts and, for a rated run, the change of rating.
 * The loot counts up on its own while the screen goes on, but the rating is waited for. The Ok
 * button stays off until that has finished, and only then gets its handler.
 */
#include "screens/run/DungeonResultScreen.h"

#include <algorithm>

#include "engine/ui/ButtonAsyncUtils.h"
#include "platform/audio/Audio.h"
#include "platform/ui/Moves.h"

namespace screens {

void DungeonRewardsView::Show(const battle::DungeonRewards& rewards) {
    const auto show = [](platform::SceneObject& panel, engine::CountingText& text, int total) {
        panel.SetActive(total > 0);
        text.SetValue(0);
        // The counting isn't awaited, so the three totals run side by side: with 120, 0 and 2 the
        // first and last count up and the middle panel is hidden.
        if (total > 0) Forget(text.CountTo(total).GetTask(), "the loot of a run being counted");
    };
    show(*_softPanel, *_softTotal, rewards.Soft());
    show(*_hardPanel, *_hardTotal, rewards.Hard());
    show(*_cardPanel, *_cardTotal, rewards.Cards());
    _titlePanel->SetActive(rewards.Soft() > 0 || rewards.Hard() > 0 || rewards.Cards() > 0);
}

Task<> DungeonResultScreenPresenter::ShowAsync(meta::DungeonResultModel result) {
    const CancellationToken ct = VisibilityCt();
    auto& view = View();
    view.Ok->SetInteractable(false);
    _audio.Play(result.Win ? view.WinEvent : view.DefeatEvent, ct);
    view.Win->SetActive(result.Win);
    view.Lose->SetActive(!result.Win);
    view.DungeonName->SetTerm(result.Name);
    // Added before the rewards are shown, so that the view sees it. The result is this task's own
    // copy.
    if (result.Win) result.Rewards.DungeonReward.Cards += result.CardRewardForPass;
    view.DungeonRewardsView->Show(result.Rewards);
    view.LevelCountCompleted->SetText(std::to_string(result.LevelsCountCompleted));
    view.TurnsCountMade->SetText(std::to_string(result.TurnsCountMade));
    view.ClassicDungeonContainer->SetActive(!result.Rating);
    view.RatingContainer->SetActive(result.Rating.has_value());
    // Straight after the fight: the lobby, which is there already, would flash up below it.
    if (result.Rating) view.Owner().Get<platform::Moves>()->Stop();
    if (result.Rating) co_await ShowRatingAnimation(*result.Rating, result.RatingToAdd);
    // The screen may have gone during the animation; this ends the task before the button is
    // touched.
    ct.ThrowIfCancelled();
    view.Ok->SetInteractable(true);
    engine::OnClickForeach(
        *view.Ok, [this] { Answer(); }, ct);
}

Task<> DungeonResultScreenPresenter::ShowRatingAnimation(int rating, int ratingToAdd) {
    auto& counter = *View().RatingAnimatedText;
    counter.SetValue(rating);
    // The target never goes below zero: 10 with a change of -25 counts down to 0, and 20 with 15
    // goes up to 35.
    return counter.ChangeValueWithDeltaAsync(std::max(0, rating + ratingToAdd), VisibilityCt(), true);
}

}   // namespace screens
