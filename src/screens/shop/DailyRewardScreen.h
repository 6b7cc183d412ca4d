/*
 * A calendar made of day views and a presenter that drives them. Each DailyRewardView paints one
 * day from its model and can fade to its taken look. The presenter asks the daily reward service
 * which day is current and what it gives.
 */
#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/shop/DailyReward.h"
#include "meta/shop/Screens.h"
#include "platform/services/Analytics.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Text.h"

namespace screens {
using namespace base;

// Used only by reference here, so a declaration is enough.
class WareTexts;

/// A day of the calendar: the template shop/Day.
class DailyRewardView final : public platform::Component {
public:
    void Set(const meta::DailyRewardModel& model, bool isCurrent, const WareTexts& texts);
    // Shows the tick at once, then darkens the day step by step. Each step writes to this view, so
    // it must live until the task ends.
    Task<> PlayFadeAnimation(Frames& frames, CancellationToken ct);

    platform::Handle<platform::CanvasGroup> Face;
    platform::Handle<platform::LocalizedText> DayNumber;
    platform::Handle<platform::Text> DayNumberText, Description;
    platform::Handle<platform::SceneObject> Lit;
    platform::Handle<platform::Moves> Tick;
    float AnimationDuration = 0.6f;
    platform::Colour ActiveColor, DefaultColor;
    BOOST_DESCRIBE_CLASS(DailyRewardView, (),
                         (Face, DayNumber, DayNumberText, Description, Lit, Tick, AnimationDuration, ActiveColor,
                          DefaultColor),
                         (), ())

private:
    // The one place for the taken look, shared by Set, which jumps to 0 or 1, and by the fade,
    // which passes through the values between.
    void SetTaken(float share);
};

class DailyRewardScreen final : public engine::ScreenView<DailyRewardScreenPresenter> {
public:
    // Day n is looked up at index n - 1, so the order of the views matters.
    std::vector<platform::Handle<DailyRewardView>> RewardViews;   // from day 1
    platform::Handle<platform::Button> TakeButton;
    platform::Handle<platform::Moves> TakeMoves, Nights;
    BOOST_DESCRIBE_CLASS(DailyRewardScreen, (), (RewardViews, TakeButton, TakeMoves, Nights), (), ())
};

/// The calendar, while a reward waits in it. Taking it is the only way out.
class DailyRewardScreenPresenter final : public engine::Screen<DailyRewardScreen> {
public:
    DailyRewardScreenPresenter(meta::IDailyRewardService& dailyRewardService, WareTexts& texts,
                               platform::IAnalytics& analytics, Frames& frames)
        : _dailyRewardService(dailyRewardService), _texts(texts), _analytics(analytics), _frames(frames) {}
    void Show();

private:
    Task<> StartAnimation();
    // Wraps TakeReward so that a failure there does not keep the screen open.
    Task<> Take();
    Task<> TakeReward();

    meta::IDailyRewardService& _dailyRewardService;
    WareTexts& _texts;
    platform::IAnalytics& _analytics;
    Frames& _frames;
};

}   // namespace screens
