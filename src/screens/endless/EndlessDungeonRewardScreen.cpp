/*
 * Shows the row of league rewards together with the rating range, the bar and the glow of the card
 * in the middle. Show builds the collection, waits until the row has spread, and only then fades
 * in the rest and connects the buttons for browsing. Each browse locks those buttons, scrolls and
 * refreshes the details. Hide can come while a scroll is still awaited, so what runs afterwards
 * has to check that the collection is still there.
 */
#include "screens/endless/EndlessDungeonRewardScreen.h"

#include <algorithm>
#include <limits>

#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/ScreenPool.h"
#include "meta/endless/Endless.h"
#include "meta/player/Player.h"

namespace screens {
namespace {

// The largest int as the upper bound marks a league that is open above.
bool HasEnd(const meta::EndlessBooster& league) { return league.MaxRating != std::numeric_limits<int>::max(); }

}   // namespace

// With the default slider values, a league from 100 to 200 has a half of 50. A rating of 150
// stands at 0.5, 75 at 0.116 and 225 at 0.884; 50 or less gives 0, and 250 or more gives 1.
float EndlessDungeonRewardScreen::ShareOf(int rating, const meta::EndlessBooster& league) const {
    const auto low = static_cast<double>(league.MinRating), high = static_cast<double>(league.MaxRating);
    // The way to the last league is as long as if it ended at twice its begin.
    const double half = (HasEnd(league) ? high - low : low) / 2, least = MinSliderValue, most = MaxSliderValue;
    // Keeps the divisions below from a zero length, which comes up when an open league begins at 0
    // or when both bounds are equal.
    if (half <= 0) return rating < low ? 0 : rating > high ? 1 : MinSliderValue;
    double share = least + (most - least) * (rating - low) / (high - low);
    if (rating < low) share = least * (rating - (low - half)) / half;
    if (rating > high) share = most + (1 - most) * (rating - high) / half;
    return static_cast<float>(std::clamp(share, 0., 1.));
}

void EndlessDungeonRewardScreen::UpdateView(int rating, const meta::EndlessBooster& league, bool hasPrev,
                                            bool hasNext) {
    MinRate->SetText(std::to_string(league.MinRating));
    MaxRate->SetText(std::to_string(league.MaxRating));
    MaxRateMark->Owner().SetActive(HasEnd(league));   // nothing lies beyond it
    MinRateMark->SetOff(rating < league.MinRating);
    MaxRateMark->SetOff(rating < league.MaxRating);
    ProgressSlider->SetValue(ShareOf(rating, league));
    PrevRewardButton->Owner().SetActive(hasPrev);
    NextRewardButton->Owner().SetActive(hasNext);
}

void EndlessDungeonRewardScreen::SetNavButtonInteractable(bool interactable) {
    PrevRewardButton->SetInteractable(interactable);
    NextRewardButton->SetInteractable(interactable);
}

Task<> EndlessDungeonRewardScreenPresenter::Show() {
    auto& view = View();
    const CancellationToken ct = VisibilityCt();
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(); }, ct);
    _collection = New<EndlessDungeonRewardCollection>(*view.RewardConfig, _leagues, _pool, _tweens, _frames, ct);
    _collection->CreateControllers(_boosters.Models(), _user.Rating().Value());
    // Hidden before the wait below, so that they do not show while the cards are still spreading.
    for (const auto* groups : {&view.InfoGroups, &view.NavButtonGroups})
        for (const auto& group : *groups) group->SetAlpha(0);
    view.RewardGlowGroup->SetAlpha(0);
    co_await _collection->RewardMoveToPlacesAsync(_boosters.CurrentBooster());
    // If the screen was hidden meanwhile, Hide has already taken the collection away, and
    // UpdateView would dereference nothing.
    ct.ThrowIfCancelled();

    for (const auto& group : view.InfoGroups) Fade(group, 1, view.RewardGlowFadeDuration);
    for (const auto& group : view.NavButtonGroups) Fade(group, 1, view.ShowingTime);
    // Connected only now, so no scroll can compete with the tweens that spread the row.
    engine::OnClickForeach(
        *view.PrevRewardButton, [this] { return Browse(&EndlessDungeonRewardCollection::ShowPrev); }, ct);
    engine::OnClickForeach(
        *view.NextRewardButton, [this] { return Browse(&EndlessDungeonRewardCollection::ShowNext); }, ct);
    view.CurrentRate->SetText(std::to_string(_user.Rating().Value()));
    UpdateView();
}

void EndlessDungeonRewardScreenPresenter::Hide() {
    // The member is cleared before the cards go back, so a Browse that resumes later finds null
    // and stops.
    if (const auto collection = std::exchange(_collection, nullptr)) collection->Dispose();
}

// The direction comes as a pointer to a member, so both buttons share the same lock, scroll and
// refresh.
Task<> EndlessDungeonRewardScreenPresenter::Browse(Task<> (EndlessDungeonRewardCollection::*scroll)()) {
    View().SetNavButtonInteractable(false);
    co_await (*_collection.*scroll)();
    if (!_collection) co_return;
    View().SetNavButtonInteractable(true);
    UpdateView();
}

void EndlessDungeonRewardScreenPresenter::UpdateView() {
    const auto& league = _collection->CurrentModel();
    const int rating = _user.Rating().Value();
    View().UpdateView(rating, league, _collection->HasPrev(), _collection->HasNext());
    View().RewardGlow->SetAccent(_collection->GetCurrentGlowColor());
    // The glow takes its colour at once and then fades in only if the rating lies in this league;
    // for others it fades out.
    Fade(View().RewardGlowGroup, league.Holds(rating) ? 1 : 0, View().RewardGlowFadeDuration);
}

void EndlessDungeonRewardScreenPresenter::Fade(const platform::Handle<platform::CanvasGroup>& group, float alpha,
                                               float seconds) {
    // Starts from the present alpha, so a fade that follows another goes on without a jump. The
    // lambda holds its own copy of the handle and tests it at each step, as the group may be gone
    // by then.
    std::ignore = _tweens.Change(
        group->Alpha(), alpha, seconds,
        [group](float now) {
            if (group) group->SetAlpha(now);
        },
        VisibilityCt());
}

}   // namespace screens
