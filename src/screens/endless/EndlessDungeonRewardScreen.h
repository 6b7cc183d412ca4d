#pragma once
#include <string>
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/endless/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Panel.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"

namespace meta {
class IEndlessBattleBoosterService;
class IUserService;
struct EndlessBooster;
}   // namespace meta

namespace screens {
using namespace base;

/// What a league gives, in its light.
class LeagueCard final : public platform::Component {
public:
    void SetModel(const meta::EndlessBooster& league, int rating);

    platform::Handle<platform::Image> Picture;
    platform::Handle<platform::Text> CardCount, CurrencyValue;
    platform::Handle<platform::SceneObject> Lock, Glow;
    platform::Handle<platform::CanvasGroup> Group;
    BOOST_DESCRIBE_CLASS(LeagueCard, (), (Picture, CardCount, CurrencyValue, Lock, Glow, Group), (), ())
};

class EndlessDungeonRewardScreen final : public engine::ScreenView<EndlessDungeonRewardScreenPresenter> {
public:
    void Show(int rating, const meta::EndlessBooster& league);
    /// Where the rating stands on a bar that is a league long, with half of one more at each end.
    float ShareOf(int rating, const meta::EndlessBooster& league) const;

    std::vector<platform::Handle<LeagueCard>> Cards;
    platform::Handle<platform::Button> PrevRewardButton, NextRewardButton, CloseButton;
    platform::Handle<platform::Text> CurrentRate, MinRate, MaxRate;
    platform::Handle<platform::Panel> MinRateMark, MaxRateMark;
    platform::Handle<platform::Slider> ProgressSlider;
    float MinSliderValue = 0.232f, MaxSliderValue = 0.768f;
    float Distance = 560, MinScale = 0.72f, ScrollDuration = 0.2f, OpeningDuration = 0.5f;
    BOOST_DESCRIBE_CLASS(EndlessDungeonRewardScreen, (),
                         (Cards, PrevRewardButton, NextRewardButton, CloseButton, CurrentRate, MinRate, MaxRate,
                          MinRateMark, MaxRateMark, ProgressSlider, MinSliderValue, MaxSliderValue, Distance, MinScale,
                          ScrollDuration, OpeningDuration),
                         (), ())
};

/// All leagues side by side, the player's own one in the middle at first.
class EndlessDungeonRewardScreenPresenter final : public engine::Screen<EndlessDungeonRewardScreen> {
public:
    EndlessDungeonRewardScreenPresenter(meta::IEndlessBattleBoosterService& boosters, meta::IUserService& user,
                                        Frames& frames)
        : _boosters(boosters), _user(user), _frames(frames) {}
    void Show();

private:
    Task<> ScrollTo(int index);
    void Arrange(float spread);
    void UpdateView();

    meta::IEndlessBattleBoosterService& _boosters;
    meta::IUserService& _user;
    Frames& _frames;
    int _index = 0;
    float _middle = 0;   // follows the index
};

}   // namespace screens
