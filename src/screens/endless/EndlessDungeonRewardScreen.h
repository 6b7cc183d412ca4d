#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/endless/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Slider.h"
#include "screens/endless/EndlessDungeonRewardCollection.h"

namespace engine {
class IUiPool;
}
namespace meta {
class IEndlessBattleBoosterService;
class IUserService;
}   // namespace meta

namespace screens {

class EndlessDungeonRewardScreen final : public engine::ScreenView<EndlessDungeonRewardScreenPresenter> {
public:
    void UpdateView(int rating, const meta::EndlessBooster& league, bool hasPrev, bool hasNext);
    void SetNavButtonInteractable(bool interactable);

    platform::Handle<EndlessDungeonRewardConfig> RewardConfig;
    platform::Handle<platform::Button> PrevRewardButton, NextRewardButton, CloseButton;
    platform::Handle<platform::Text> CurrentRate, MinRate, MaxRate;
    platform::Handle<platform::Panel> MinRateMark, MaxRateMark;
    platform::Handle<platform::Slider> ProgressSlider;
    platform::Handle<platform::Panel> RewardGlow;
    platform::Handle<platform::CanvasGroup> RewardGlowGroup;
    std::vector<platform::Handle<platform::CanvasGroup>> InfoGroups, NavButtonGroups;   // come after the cards
    float RewardGlowFadeDuration = 0.3f, ShowingTime = 0.3f;
    float MinSliderValue = 0.232f, MaxSliderValue = 0.768f;   // where the league begins and ends on the bar

private:
    /// Where the rating stands on a bar that is a league long, with half of one more at each end.
    float ShareOf(int rating, const meta::EndlessBooster& league) const;
    BOOST_DESCRIBE_CLASS(EndlessDungeonRewardScreen, (),
                         (RewardConfig, PrevRewardButton, NextRewardButton, CloseButton, CurrentRate, MinRate, MaxRate,
                          MinRateMark, MaxRateMark, ProgressSlider, RewardGlow, RewardGlowGroup, InfoGroups,
                          NavButtonGroups, RewardGlowFadeDuration, ShowingTime, MinSliderValue, MaxSliderValue),
                         (), ())
};

/// All leagues side by side; the one that the player's victories lead to stands in the middle at first.
class EndlessDungeonRewardScreenPresenter final : public engine::Screen<EndlessDungeonRewardScreen> {
public:
    EndlessDungeonRewardScreenPresenter(meta::IEndlessBattleBoosterService& boosters, meta::IUserService& user,
                                        const EndlessDungeonRewardUiConfig& leagues, engine::IUiPool& pool,
                                        platform::Tweens& tweens, Frames& frames)
        : _boosters(boosters), _user(user), _leagues(leagues), _pool(pool), _tweens(tweens), _frames(frames) {}
    Task<> Show();
    void Hide();

private:
    /// No scroll begins before the last one has ended.
    Task<> Browse(Task<> (EndlessDungeonRewardCollection::*scroll)());
    void UpdateView();
    void Fade(const platform::Handle<platform::CanvasGroup>& group, float alpha, float seconds);

    meta::IEndlessBattleBoosterService& _boosters;
    meta::IUserService& _user;
    const EndlessDungeonRewardUiConfig& _leagues;
    engine::IUiPool& _pool;
    platform::Tweens& _tweens;
    Frames& _frames;
    Ref<EndlessDungeonRewardCollection> _collection;
};

}   // namespace screens
