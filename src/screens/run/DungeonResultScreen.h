#pragma once
#include "engine/ui/Counters.h"
#include "engine/ui/Screen.h"
#include "meta/run/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"

namespace platform {
class Audio;
}

namespace screens {
using namespace base;

/// What was found, each kind only if there is any of it.
class DungeonRewardsView final : public platform::Component {
public:
    void Show(const battle::DungeonRewards& rewards);

private:
    platform::Handle<platform::SceneObject> _titlePanel, _softPanel, _hardPanel, _cardPanel;
    platform::Handle<engine::CountingText> _softTotal, _hardTotal, _cardTotal;
    BOOST_DESCRIBE_CLASS(DungeonRewardsView, (), (), (),
                         (_titlePanel, _softPanel, _hardPanel, _cardPanel, _softTotal, _hardTotal, _cardTotal))
};

class DungeonResultScreen final : public engine::ScreenView<DungeonResultScreenPresenter> {
public:
    platform::Handle<platform::Button> Ok;
    platform::Handle<platform::SceneObject> Win, Lose, ClassicDungeonContainer, RatingContainer;
    platform::Handle<platform::LocalizedText> DungeonName;
    platform::Handle<screens::DungeonRewardsView> DungeonRewardsView;
    platform::Handle<platform::Text> LevelCountCompleted, TurnsCountMade;
    platform::Handle<engine::AnimatedValueText> RatingAnimatedText;
    platform::SoundName DefeatEvent = "event:/UI/defeat", WinEvent = "event:/UI/victory";
    BOOST_DESCRIBE_CLASS(DungeonResultScreen, (),
                         (Ok, Win, Lose, ClassicDungeonContainer, RatingContainer, DungeonName, DungeonRewardsView,
                          LevelCountCompleted, TurnsCountMade, RatingAnimatedText, DefeatEvent, WinEvent),
                         (), ())
};

/// How a run or an endless battle ended. It gives nothing; whoever opens it does.
class DungeonResultScreenPresenter final : public engine::Screen<DungeonResultScreen> {
public:
    explicit DungeonResultScreenPresenter(platform::Audio& audio) : _audio(audio) {}
    /// Ends when the rating has been counted. The button waits for that, too.
    Task<> ShowAsync(meta::DungeonResultModel result);

private:
    Task<> ShowRatingAnimation(int rating, int ratingToAdd);
    platform::Audio& _audio;
};

}   // namespace screens
