/*
 * Runs the screen of the tower, from which the player starts a fight, takes the reward or opens
 * the leaderboard. Show connects the buttons and starts a check on each frame that keeps the rest
 * time current; UpdateView chooses the panel from the rest time and the victories. Lessons use the
 * same buttons: their methods light a part or wait on a completion source, and StartBattle and
 * TakeReward put the light out and complete those sources on the way through their usual work.
 */
#include "screens/endless/EndlessDungeonScreen.h"

#include <fmt/format.h>

#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/cards/Screens.h"
#include "meta/endless/Screens.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Player.h"
#include "platform/device/IDevice.h"
#include "platform/ui/Moves.h"

namespace screens {
namespace {

// The words of a lesson hold the fingers from all that lies below them; the dark has the order 81.
constexpr int kToBeSeen = 82, kToBeTouched = 86;

std::string HoursAndMinutes(TimeSpan time) {
    // Whole minutes only: 90 minutes give 01:30, and anything under one minute gives 00:00. The
    // hours wrap at a day, so 25 hours give 01:00.
    const std::int64_t minutes = time.Ticks / TimeSpan::FromMinutes(1).Ticks;
    return fmt::format("{:02}:{:02}", minutes / 60 % 24, minutes % 60);
}

}   // namespace

void EndlessDungeonScreenPresenter::Show() {
    auto& view = View();
    engine::OnClickForeach(
        *view.RewardButton, [this] { return TakeReward(); }, VisibilityCt());
    engine::OnClickForeach(
        *view.RatingButton, [this] { return ShowLeaderboard(); }, VisibilityCt());
    engine::OnClickForeach(
        *view.StartBattleButton, [this] { return StartBattle(); }, VisibilityCt());
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(); }, VisibilityCt());
    // Each showing begins unlit, whatever a lesson left behind.
    PutOut(*view.RewardLayer, *view.RewardArrow);
    PutOut(*view.PlayLayer, *view.PlayArrow);
    // Before the lobby is the player's, it follows a fight or a lesson's dark: the map would flash up between the two.
    if (!_gameplay.PlayerStatsInteractable()) view.Owner().Get<platform::Moves>()->Stop();
    UpdateView();
    Forget(engine::AsyncUpdate::UpdateAsync(
               _frames, [this] { UpdateTimer(); }, VisibilityCt()),
           "the tower's rest");
}

void EndlessDungeonScreenPresenter::UpdateView() {
    auto& view = View();
    const int wins = _boosters.NumberOfWins(), most = _boosters.MaxNumberOfWins();
    // The rest outranks the victories, and exactly one of the three panels is on. Three wins of
    // three show the reward panel, but the timer while the rest lasts.
    const bool rests = _boosters.Cooldown() > TimeSpan();
    view.TimerPanel->SetActive(rests);
    view.VictoriesPanel->SetActive(!rests && wins < most);
    view.RewardPanel->SetActive(!rests && wins >= most);
    view.Timer->SetText(HoursAndMinutes(_boosters.Cooldown()));
    view.VictoriesText->SetParameter("CurrentVictoriesCount", std::to_string(wins));
    view.VictoriesText->SetParameter("MaxVictoriesCount", std::to_string(most));
    // Comes after both parameters, so that the text is built with the two new numbers.
    view.VictoriesText->Localize();
    for (std::size_t i = 0; i < view.Victories.size(); ++i) {
        // With two wins of three and five marks in the scene, the first two are on, the third is
        // off and the last two are hidden.
        view.Victories[i]->Owner().SetActive(static_cast<int>(i) < most);
        view.Victories[i]->SetOff(static_cast<int>(i) >= wins);
    }
    view.RatingText->SetText(std::to_string(_user.Rating().Value()));
}

void EndlessDungeonScreenPresenter::UpdateTimer() {
    const TimeSpan left = _boosters.Cooldown();
    // The full update turns the timer panel off, so the condition fails on the next frame and the
    // update is not repeated.
    if (View().TimerPanel->IsActive() && left == TimeSpan()) UpdateView();   // victories count again
    else View().Timer->SetText(HoursAndMinutes(left));
}

// The battle

Task<> EndlessDungeonScreenPresenter::StartBattle() {
    PutOut(*View().PlayLayer, *View().PlayArrow);
    // Most clicks come without a lesson, and the source may be complete already; the Try form
    // bears that.
    _playHint.TrySetResult();
    if (!co_await AskBeforeFight()) co_return;
    Answer();
    _gameplay.StartEndlessBattle();   // ends the lobby, and with it this screen
}

Task<bool> EndlessDungeonScreenPresenter::AskBeforeFight() {
    // The flag is set before the wait and lives in the service, so the question does not come
    // again while it stays set. Taking the reward from here returns false: no fight follows until
    // the player presses the button again.
    if (_boosters.HasReward() && !_endlessDungeonService.IsBattlePopupShowed) {
        _endlessDungeonService.IsBattlePopupShowed = true;
        const auto answer = co_await meta::EndlessDungeonPopup.AskAsync(Navigation(), VisibilityCt());
        if (answer == meta::WaitingRewardAnswer::TakeReward) co_await TakeReward();
        co_return answer == meta::WaitingRewardAnswer::StartBattle;
    }
    if (!_boosters.IsOpenBeforeFightPopup()) co_return true;
    co_return co_await meta::EndlessDungeonUpdateRewardScreen.AskAsync(Navigation(), VisibilityCt(),
                                                                       meta::CooldownPopupType::BeforeFight);
}

// The reward

Task<> EndlessDungeonScreenPresenter::TakeReward() {
    PutOut(*View().RewardLayer, *View().RewardArrow);
    // Two signals frame the reward: this one tells a lesson of the touch itself, _rewardHint that
    // the screen opened by it has closed.
    _rewardTouched.TrySetResult();
    co_await ShowReward();
    _rewardHint.TrySetResult();
    // The view may have gone while that screen was open.
    if (HasView()) UpdateView();
}

Task<> EndlessDungeonScreenPresenter::ShowReward() {
    // The rest is checked first, so it hides even a reward that is waiting. Without a reward the
    // button leads to the overview of the leagues.
    if (_boosters.Cooldown() > TimeSpan()) {
        co_await meta::EndlessDungeonUpdateRewardScreen.AskAsync(Navigation(), VisibilityCt(),
                                                                 meta::CooldownPopupType::RewardNotAvailable);
    } else if (!_boosters.HasReward()) {
        co_await meta::EndlessDungeonRewardScreen.AskAsync(Navigation(), VisibilityCt());
    } else {
        // The booster is opened while the arguments are built, so its contents are taken before
        // the screen appears; the grant argument says that this has been done.
        co_await meta::RewardScreen.AskAsync(Navigation(), VisibilityCt(), _boosters.OpenCurrentBooster(),
                                             meta::RewardGrant::Already, meta::CardObtaining::EndlessDungeonReward);
    }
}

Task<> EndlessDungeonScreenPresenter::ShowLeaderboard() {
    if (_device.IsNetworkReachable())
        return meta::EndlessDungeonLeaderboardScreen.AskAsync(Navigation(), VisibilityCt());
    return meta::NoInternetScreen.AskAsync(Navigation(), VisibilityCt(), meta::NoInternetScreenType::Leaderboard);
}

// Lessons

void EndlessDungeonScreenPresenter::Light(platform::Canvas& part, platform::SceneObject& arrow, int order) {
    View().TutorialBack->SetActive(true);
    arrow.SetActive(true);
    part.SetOrder(order);
}
// Both parts share one dark background, so putting out either of them takes the dark from the
// other as well.
void EndlessDungeonScreenPresenter::PutOut(platform::Canvas& part, platform::SceneObject& arrow) {
    View().TutorialBack->SetActive(false);
    arrow.SetActive(false);
    part.DropOrder();
}

Task<> EndlessDungeonScreenPresenter::WaitForPlay() {
    Light(*View().PlayLayer, *View().PlayArrow, kToBeTouched);
    // A fresh source is needed, as an earlier click may have completed the old one and the wait
    // would end at once.
    _playHint = {};
    co_await _playHint.WaitAsync(Ct());
}

Task<> EndlessDungeonScreenPresenter::WaitForRewardTouch() {
    Light(*View().RewardLayer, *View().RewardArrow, kToBeTouched);
    _rewardTouched = {};
    co_await _rewardTouched.WaitAsync(Ct());
}

// Lights nothing and has to be called before the reward screen closes. The new source knows
// nothing of an earlier signal, so a late call waits for the next reward.
Task<> EndlessDungeonScreenPresenter::WaitForReceiveReward() {
    _rewardHint = {};
    co_await _rewardHint.WaitAsync(Ct());
}

// Lifts the part above the dark, but with the lower of the two orders: it is to be looked at, not
// pressed. Nothing is awaited, so the caller has to end it with HideVictoriesHint.
void EndlessDungeonScreenPresenter::ShowVictoriesHint() { Light(*View().RewardLayer, *View().RewardArrow, kToBeSeen); }
void EndlessDungeonScreenPresenter::HideVictoriesHint() { PutOut(*View().RewardLayer, *View().RewardArrow); }

}   // namespace screens
