/*
 * Declares two popups, each as a view of handles and a presenter that ends with an answer. One
 * answers with a meta::WaitingRewardAnswer, the other with a bool. The second takes its words from
 * a list in its view, chosen by the type given to Show, and its price and time from the booster
 * service.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "meta/endless/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Text.h"

namespace meta {
class ICurrencyService;
class IEndlessBattleBoosterService;
class IMetaGameplay;
class UiFormatConfig;
}   // namespace meta
namespace platform {
class Localization;
}

namespace screens {
using namespace base;

class EndlessDungeonPopup final : public engine::ScreenView<EndlessDungeonPopupPresenter> {
public:
    platform::Handle<platform::Button> TakeRewardButton, StartBattleButton, CloseButton;
    // Only listed members are visible through Boost.Describe, so a new button belongs here too.
    BOOST_DESCRIBE_CLASS(EndlessDungeonPopup, (), (TakeRewardButton, StartBattleButton, CloseButton), (), ())
};

/// A reward waits, and until it is taken no victory counts.
class EndlessDungeonPopupPresenter final : public engine::Screen<EndlessDungeonPopup, meta::WaitingRewardAnswer> {
public:
    using ResultType = meta::WaitingRewardAnswer;
    explicit EndlessDungeonPopupPresenter(meta::IMetaGameplay& gameplay) : _gameplay(gameplay) {}
    void Show();
    // Gives the player's stats back, which Show has blocked.
    void Hide();

private:
    meta::IMetaGameplay& _gameplay;
};

class EndlessDungeonUpdateRewardScreen final : public engine::ScreenView<EndlessDungeonUpdateRewardScreenPresenter> {
public:
    // The words for one occasion. It is described like the views, so that its fields can be
    // reached inside the list of the view.
    struct PopupInfo {
        meta::CooldownPopupType PopupType{};
        platform::TextName FirstButtonText, DescriptionText;
        BOOST_DESCRIBE_CLASS(PopupInfo, (), (PopupType, FirstButtonText, DescriptionText), (), ())
    };
    // Takes the first entry of Infos with this type and throws std::out_of_range if there is none.
    void ShowInfo(meta::CooldownPopupType type);

    platform::Handle<platform::Button> FirstButton, BuyButton, CloseButton;
    platform::Handle<platform::LocalizedText> DescriptionText, FirstButtonText;
    platform::Handle<platform::Text> PriceText;
    platform::Handle<platform::Text> Timer;
    // A text with a numbered place, which Show fills with the price.
    platform::TextName PriceFormat;
    std::vector<PopupInfo> Infos;   // one for each type
    BOOST_DESCRIBE_CLASS(EndlessDungeonUpdateRewardScreen, (),
                         (FirstButton, BuyButton, CloseButton, DescriptionText, FirstButtonText, PriceText, Timer,
                          PriceFormat, Infos),
                         (), ())
};

/// How long no victory counts, and what it costs to end that now.
class EndlessDungeonUpdateRewardScreenPresenter final : public engine::Screen<EndlessDungeonUpdateRewardScreen, bool> {
public:
    // The presenter owns none of these; they must live longer than it does.
    EndlessDungeonUpdateRewardScreenPresenter(meta::IEndlessBattleBoosterService& boosters,
                                              meta::ICurrencyService& currency, const platform::Localization& texts,
                                              const meta::UiFormatConfig& formats, Frames& frames)
        : _boosters(boosters), _currency(currency), _texts(texts), _formats(formats), _frames(frames) {}
    void Show(meta::CooldownPopupType type);

private:
    // Runs with the frame updates while the popup is visible, and answers false once the cooldown
    // is zero.
    void UpdateTimer();
    // Pays first and resets the cooldown only after that. Without enough currency it opens the
    // offer and leaves the cooldown alone.
    Task<> Buy();

    meta::IEndlessBattleBoosterService& _boosters;
    meta::ICurrencyService& _currency;
    const platform::Localization& _texts;
    const meta::UiFormatConfig& _formats;
    Frames& _frames;
};

}   // namespace screens
