/*
 * Fills the leaderboard screen from two sources: the player's own name and rating come at once
 * from the user service, the rows later from an asynchronous request. Show connects the buttons,
 * hides the rows and starts UpdateLeaderboard without waiting for it; the retry button and a
 * changed name can run it again. The last list that was read stays in _best, and whether it is
 * empty decides if the waiting sign and the notice appear.
 */
#include "screens/endless/EndlessDungeonLeaderboardScreen.h"

#include <algorithm>

#include "base/log/EngineLog.h"
#include "engine/ui/Controls.h"
#include "meta/player/Nickname.h"
#include "meta/player/Player.h"
#include "meta/player/Screens.h"
#include "platform/services/Cloud.h"

namespace screens {

void RatingInfoItem::SetModel(const meta::LeaderboardData& model) {
    static constexpr std::uint32_t kMedals[] = {0xFFC95C, 0xAEBBE6, 0xC98850};
    PlaceText->SetText(std::to_string(model.Place));
    NicknameText->SetText(meta::NicknameUtils::Cut(model.Nickname));
    RatingText->SetText(std::to_string(model.Rating));
    Row->SetStyle(model.IsCurrentPlayerInTop ? "row-own" : "well");
    // Places count from 1: place 1 takes kMedals[0], place 3 takes kMedals[2], and place 4 gets no
    // medal.
    const bool hasMedal = model.Place <= 3;
    Medal->Owner().SetActive(hasMedal);
    if (hasMedal) Medal->SetAccent(platform::Colour(kMedals[model.Place - 1]));
    // The number stands on the medal, not on the row, whose own colour would hide it there.
    PlaceText->SetColour(hasMedal ? Medal->LabelColour(false) : platform::kLabelColour);
}

void EndlessDungeonLeaderboardScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().StartEditButton, [this] { return TryChangeName(); }, VisibilityCt());
    engine::OnClickForeach(
        *View().RetryButton, [this] { return UpdateLeaderboard(); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
    for (const auto& row : View().Rows) row->Owner().SetActive(false);
    ShowUser();
    Forget(UpdateLeaderboard(), "the leaderboard");
}

void EndlessDungeonLeaderboardScreenPresenter::ShowUser() {
    View().UserName->SetText(_user.Nickname().Value());
    View().UserRating->SetText(std::to_string(_user.Rating().Value()));
    View().UserPicture->SetSprite(HeroPortrait(_looks, _heroes.CurrentHero().CurrentSkin()));
}

void EndlessDungeonLeaderboardScreenPresenter::SetLoading(bool loading) {
    View().StartEditButton->SetInteractable(!loading);
    // A reload with rows on the screen shows no waiting sign; the old rows stay until the new ones
    // come.
    View().Waiting->SetActive(loading && _best.empty());
}

/// When it cannot be read, what is shown stays.
Task<> EndlessDungeonLeaderboardScreenPresenter::UpdateLeaderboard() {
    const CancellationToken ct = VisibilityCt();
    View().Notice->SetActive(false);
    SetLoading(true);
    try {
        _best = co_await _leaderboard.GetLeaderboardAsync(ct);
    } catch (const platform::ServiceError& error) {
        EngineLog::Warning(std::string("The leaderboard could not be read: ") + error.what());
    }
    // The screen may have been hidden during the request, so this stops the method before it
    // touches the view again.
    ct.ThrowIfCancelled();
    SetLoading(false);
    // After a failed reload the older list is still there, so no notice appears. A list that was
    // read but is empty does bring it up.
    View().Notice->SetActive(_best.empty());
    engine::ShowItems(View().Rows, _best, [](auto& row, const auto& player) { row.SetModel(player); });
}

Task<> EndlessDungeonLeaderboardScreenPresenter::TryChangeName() {
    if (!co_await meta::NicknameScreen.AskAsync(Navigation(), VisibilityCt())) co_return;
    if (!HasView()) co_return;
    ShowUser();
    // Another name changes the rows only if the player is in one of them; otherwise the request is
    // spared.
    if (std::ranges::count(_best, true, &meta::LeaderboardData::IsCurrentPlayerInTop) > 0) co_await UpdateLeaderboard();
}

}   // namespace screens
