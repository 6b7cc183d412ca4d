/*
 * Declares a page made of handles and the presenter that works on it. The view has no logic of its
 * own; it only names the parts of the scene. Outside code reaches the presenter through
 * meta::IEndlessDungeonScreenPresenter, awaiting its tasks and switching its hint on and off.
 * Three completion sources are the only state kept here between calls, since the other fields
 * refer to objects that belong to someone else.
 */
#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/endless/Endless.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Panel.h"

namespace meta {
// Forward declarations are enough, because the presenter holds these types by reference only; code
// that calls them needs their full headers.
class IMetaGameplay;
class IUserService;
}   // namespace meta
namespace platform {
class IDevice;
}

namespace screens {
using namespace base;

class EndlessDungeonScreen final : public engine::ScreenView<EndlessDungeonScreenPresenter> {
public:
    platform::Handle<platform::Button> RewardButton, RatingButton, StartBattleButton, CloseButton;
    platform::Handle<platform::SceneObject> TutorialBack;   // a lesson darkens the page and lights one of these:
    // Canvases rather than plain scene objects, because Light and PutOut take a platform::Canvas
    // together with its arrow.
    platform::Handle<platform::Canvas> RewardLayer, PlayLayer;
    platform::Handle<platform::SceneObject> RewardArrow, PlayArrow;
    platform::Handle<platform::SceneObject> TimerPanel, VictoriesPanel, RewardPanel;   // one of them at a time
    platform::Handle<platform::Text> Timer;
    platform::Handle<platform::LocalizedText> VictoriesText;
    std::vector<platform::Handle<platform::Panel>> Victories;   // a mark for each
    platform::Handle<platform::Text> RatingText;
    // Boost.Describe sees only what is listed here, so a new handle has to be added to the list as
    // well.
    BOOST_DESCRIBE_CLASS(EndlessDungeonScreen, (),
                         (RewardButton, RatingButton, StartBattleButton, CloseButton, TutorialBack, RewardLayer,
                          PlayLayer, RewardArrow, PlayArrow, TimerPanel, VictoriesPanel, RewardPanel, Timer,
                          VictoriesText, Victories, RatingText),
                         (), ())
};

/// The tower: the rating, the way to the next reward, and the only place from which an endless battle begins.
class EndlessDungeonScreenPresenter final : public engine::Screen<EndlessDungeonScreen>,
                                            public virtual meta::IEndlessDungeonScreenPresenter {
public:
    // Stores references and copies nothing: each of these objects must outlive the presenter.
    EndlessDungeonScreenPresenter(meta::IEndlessBattleBoosterService& boosters, meta::IUserService& user,
                                  meta::IEndlessDungeonService& endlessDungeonService, meta::IMetaGameplay& gameplay,
                                  platform::IDevice& device, Frames& frames)
        : _boosters(boosters),
          _user(user),
          _endlessDungeonService(endlessDungeonService),
          _gameplay(gameplay),
          _device(device),
          _frames(frames) {}
    void Show();

    // These tasks carry no value: whoever awaits them learns only that the moment has come.
    Task<> WaitForPlay() override;
    Task<> WaitForRewardTouch() override;
    Task<> WaitForReceiveReward() override;
    void ShowVictoriesHint() override;
    void HideVictoriesHint() override;

private:
    void UpdateView();
    void UpdateTimer();
    // Both take references, so a handle must point to something before it is dereferenced for the
    // call.
    void Light(platform::Canvas& part, platform::SceneObject& arrow, int order);
    void PutOut(platform::Canvas& part, platform::SceneObject& arrow);
    Task<> StartBattle();
    /// Whether the player wants to fight, whatever he leaves lying here.
    Task<bool> AskBeforeFight();
    Task<> TakeReward();
    Task<> ShowReward();
    Task<> ShowLeaderboard();

    meta::IEndlessBattleBoosterService& _boosters;
    meta::IUserService& _user;
    meta::IEndlessDungeonService& _endlessDungeonService;
    meta::IMetaGameplay& _gameplay;
    platform::IDevice& _device;
    Frames& _frames;
    // Fields and not locals, because one call may wait on a source that another call completes.
    base::CompletionSource<> _playHint, _rewardTouched, _rewardHint;
};

}   // namespace screens
