/*
 * Pairs the view of each small popup, which holds handles to its widgets, with a presenter that
 * gives them their behaviour. The presenters keep the services they call as references and own
 * none of them. Show wires the buttons; a click then acts on a service, answers, or both. Popups
 * that serve several occasions carry a table of texts in the view and pick the entry by the type
 * passed to Show. The wiki tab differs: it has no Show and no buttons.
 */
#pragma once
// The lobby's popups that say one thing and offer a way or two.
#include "engine/ui/Screen.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/lobby/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Moves.h"

namespace meta {
class IScreenInfoService;
class StorePage;
}   // namespace meta
namespace platform {
class IDevice;
}

namespace screens {
using namespace base;

class ChangeDeckPopup final : public engine::ScreenView<ChangeDeckPopupPresenter> {
public:
    // Each of them answers. ShopButton and DeckButton also switch the tab, and the shop one names
    // a place within it, the boosters.
    platform::Handle<platform::Button> ShopButton, DeckButton, CloseButton;
    BOOST_DESCRIBE_CLASS(ChangeDeckPopup, (), (ShopButton, DeckButton, CloseButton), (), ())
};

/// After two lost runs: other cards may help.
class ChangeDeckPopupPresenter final : public engine::Screen<ChangeDeckPopup> {
public:
    explicit ChangeDeckPopupPresenter(meta::IMetaGameplay& gameplay) : _gameplay(gameplay) {}
    void Show();

private:
    meta::IMetaGameplay& _gameplay;
};

class HeroPreviewScreen final : public engine::ScreenView<HeroPreviewScreenPresenter> {
public:
    platform::Handle<platform::Button> GoToHeroesButton, CloseButton;
    BOOST_DESCRIBE_CLASS(HeroPreviewScreen, (), (GoToHeroesButton, CloseButton), (), ())
};

/// There are other heroes.
class HeroPreviewScreenPresenter final : public engine::Screen<HeroPreviewScreen> {
public:
    explicit HeroPreviewScreenPresenter(meta::IMetaGameplay& gameplay) : _gameplay(gameplay) {}
    void Show();

private:
    meta::IMetaGameplay& _gameplay;
};

class UpdatePopupScreen final : public engine::ScreenView<UpdatePopupScreenPresenter> {
public:
    // PlayButton and CloseButton share one handler that only answers; ShopButton also switches the
    // tab.
    platform::Handle<platform::Button> PlayButton, ShopButton, CloseButton;
    // Plays NewsIn and then NewsOn, so it needs moves with both names.
    platform::Handle<platform::Moves> Valley;
    BOOST_DESCRIBE_CLASS(UpdatePopupScreen, (), (PlayButton, ShopButton, CloseButton, Valley), (), ())
};

/// What is new, once after each update.
class UpdatePopupScreenPresenter final : public engine::Screen<UpdatePopupScreen> {
public:
    explicit UpdatePopupScreenPresenter(meta::IMetaGameplay& gameplay) : _gameplay(gameplay) {}
    void Show();

private:
    base::Task<> StartAnimation();

    meta::IMetaGameplay& _gameplay;
};

class CanUpdatePopup final : public engine::ScreenView<CanUpdatePopupPresenter> {
public:
    // Both let the player go on: OpenUrlButton opens the store page first and then answers as
    // well, so the update is not forced here.
    platform::Handle<platform::Button> ContinueButton, OpenUrlButton;
    BOOST_DESCRIBE_CLASS(CanUpdatePopup, (), (ContinueButton, OpenUrlButton), (), ())
};

/// The store has a newer version.
class CanUpdatePopupPresenter final : public engine::Screen<CanUpdatePopup> {
public:
    CanUpdatePopupPresenter(const meta::StorePage& storePage, platform::IDevice& device)
        : _storePage(storePage), _device(device) {}
    void Show();

private:
    const meta::StorePage& _storePage;
    platform::IDevice& _device;
};

class CompleteScreen final : public engine::ScreenView<CompleteScreenPresenter> {
public:
    platform::Handle<platform::Button> CloseButton, ReviewButton;
    BOOST_DESCRIBE_CLASS(CompleteScreen, (), (CloseButton, ReviewButton), (), ())
};

/// The last dungeon of all is passed.
class CompleteScreenPresenter final : public engine::Screen<CompleteScreen> {
public:
    CompleteScreenPresenter(const meta::StorePage& storePage, platform::IDevice& device)
        : _storePage(storePage), _device(device) {}
    void Show();

private:
    const meta::StorePage& _storePage;
    platform::IDevice& _device;
};

class NoInternetScreen final : public engine::ScreenView<NoInternetScreenPresenter> {
public:
    struct NoInternetScreenConfig {
        // The key for the lookup: of two entries with one type the first is taken.
        meta::NoInternetScreenType ScreenType{};
        // A field that isn't filled keeps these general terms.
        std::string Title = "KEY_INTERNET_PROBLEM_TITLE", Description = "KEY_INTERNET_PROBLEM_DESCRIPTION",
                    CloseButtonText = "KEY_LACKOFCURRENCYSCREEN_OK";
        BOOST_DESCRIBE_CLASS(NoInternetScreenConfig, (), (ScreenType, Title, Description, CloseButtonText), (), ())
    };
    platform::Handle<platform::LocalizedText> Title, Description, CloseButtonText;
    platform::Handle<platform::Button> CloseButton;
    // Needs an entry for each type that is passed to Show, which throws otherwise.
    std::vector<NoInternetScreenConfig> Configs;
    BOOST_DESCRIBE_CLASS(NoInternetScreen, (), (Title, Description, CloseButtonText, CloseButton, Configs), (), ())
};

/// What the player wants to do needs a network.
class NoInternetScreenPresenter final : public engine::Screen<NoInternetScreen> {
public:
    // Takes no service and doesn't test the network itself: it sets the texts and answers on the
    // close button.
    void Show(meta::NoInternetScreenType type);
};

class InfoScreen final : public engine::ScreenView<InfoScreenPresenter> {
public:
    struct Page {
        meta::ScreenType ScreenType{};
        // For the legend page only TitleText is used.
        std::string TitleText, InfoText;   // terms
        BOOST_DESCRIBE_CLASS(Page, (), (ScreenType, TitleText, InfoText), (), ())
    };
    // Throws std::invalid_argument for a type without a page. The reference points into Pages and
    // is good as long as that vector is unchanged.
    const Page& GetPage(meta::ScreenType type) const;

    platform::Handle<platform::LocalizedText> Title, Info;
    platform::Handle<platform::SceneObject> Legend;                        // what the doors of a run mean
    platform::Handle<platform::Button> ScreenButton, LegendScreenButton;   // the lit one tells which kind of page it is
    platform::Handle<platform::Button> CloseButton;
    std::vector<Page> Pages;
    BOOST_DESCRIBE_CLASS(InfoScreen, (), (Title, Info, Legend, ScreenButton, LegendScreenButton, CloseButton, Pages),
                         (), ())
};

/// Explains a screen, or the map of a run.
class InfoScreenPresenter final : public engine::Screen<InfoScreen> {
public:
    explicit InfoScreenPresenter(meta::IScreenInfoService& screenInfo) : _screenInfo(screenInfo) {}
    // LegendScreen is the one value that shows Legend instead of a text; the others are also
    // reported to the service.
    void Show(meta::ScreenType page);

private:
    meta::IScreenInfoService& _screenInfo;
};

class WikiScreen final : public engine::ScreenView<WikiScreenPresenter> {
public:
    BOOST_DESCRIBE_CLASS(WikiScreen, (), (), (), ())
};

/// The lobby's last tab: a picture to rest at.
class WikiScreenPresenter final : public engine::Screen<WikiScreen>, public virtual meta::IMetaFocusableScreen {
public:
    platform::SceneObject& UiRect() override { return View().Owner(); }
    // Done at once, so whoever awaits the focus has nothing to wait for.
    Task<> Focus(meta::TabFocus) override { return Task<>::Done(); }
    // Nothing to undo, as Focus changes nothing.
    void UnFocus() override {}
};

}   // namespace screens
