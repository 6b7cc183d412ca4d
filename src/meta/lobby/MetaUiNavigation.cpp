/*
 * Opens the pages of the lobby, lays them out in a strip, slides between them and closes them. One
 * number, _centerIndex, decides where all the tabs stand: SetCenterIndex turns it into positions
 * and visibility, and a slide only moves that number over time. _current changes as soon as a
 * slide begins, so it names the goal and not what is in the middle. ShowScreens has to finish
 * before tabs are selected or focused, because the getters follow their references unchecked;
 * Deinitialize empties them again.
 */
#include "meta/lobby/MetaUiNavigation.h"

#include <algorithm>
#include <cmath>

#include "base/tasks/Combine.h"
#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/ScreenLayers.h"
#include "meta/Screens.h"
#include "meta/cards/Screens.h"
#include "meta/endless/Endless.h"
#include "meta/heroes/Screens.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Screens.h"
#include "meta/shop/Screens.h"
#include "meta/worlds/Screens.h"
#include "platform/services/Analytics.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UserInterface.h"

namespace meta {
namespace {

constexpr float kSlideSeconds = 0.5f;

template <class T, class Presenter>
Ref<T> OpenAs(const engine::ScreenOf<Presenter, void()>& screen, engine::IPrecedentNavigation& navigation) {
    return engine::Entry<T>(*screen.Build(navigation, {}));
}

}   // namespace

MetaUiNavigation::MetaUiNavigation(engine::IPrecedentNavigation& navigation, engine::IUiLayerService& layers,
                                   platform::UserInterface& ui, Frames& frames, platform::IAnalytics& analytics,
                                   platform::ISalesAnalytics& salesAnalytics)
    : _navigation(navigation),
      _layers(layers),
      _ui(ui),
      _frames(frames),
      _analytics(analytics),
      _salesAnalytics(salesAnalytics) {}
MetaUiNavigation::~MetaUiNavigation() = default;

Task<> MetaUiNavigation::ShowScreens(TabFocus focus) {
    _tabBar = engine::Entry<IMetaNavigationScreenPresenter>(
        *MetaNavigationScreen.Build(_navigation, {}, MetaScreenType::World));
    _current = MetaScreenType::World;
    // Set before there are any tabs, so that ShowTabAsync can put each one in its place as it
    // arrives.
    SetCenterIndex(static_cast<float>(_current));

    const auto shop = OpenAs<IMetaFocusableScreen>(ShopScreen, _navigation);
    const auto wiki = OpenAs<IMetaFocusableScreen>(WikiScreen, _navigation);
    _world = OpenAs<IWorldScreenPresenter>(meta::WorldScreen, _navigation);
    _deck = OpenAs<IDeckScreenPresenter>(CardDeckScreen, _navigation);
    const auto hero = OpenAs<IMetaFocusableScreen>(HeroScreen, _navigation);
    _playerStats = OpenAs<IPlayerStatsScreenPresenter>(PlayerStatsScreen, _navigation);
    // All the screens are opened before the first wait, and the method goes on only when every one
    // is shown.
    co_await WhenAll(ShowTabAsync(shop, MetaScreenType::Shop), ShowTabAsync(_deck, MetaScreenType::Deck),
                     ShowTabAsync(_world, MetaScreenType::World), ShowTabAsync(hero, MetaScreenType::Hero),
                     ShowTabAsync(wiki, MetaScreenType::Wiki), engine::WaitShowAsync(_playerStats),
                     engine::WaitShowAsync(_tabBar));
    _playerStats->SetInteractable(false);
    _tabBar->DisableInput();

    co_await SelectScreen(_current, std::move(focus));
}

Task<> MetaUiNavigation::ShowTabAsync(Ref<IMetaFocusableScreen> tab, MetaScreenType place) {
    co_await engine::WaitShowAsync(tab);
    // A tab joins the strip only once it is shown; until then its slot is null and SetCenterIndex
    // passes over it.
    _tabs[static_cast<std::size_t>(place)] = tab;
    // The same index again: this places the newcomer and sets its visibility.
    SetCenterIndex(_centerIndex);
}

Task<> MetaUiNavigation::WaitSeen(CancellationToken ct) {
    const auto isCoveredBy = [this](engine::UiLayers layer) {
        return std::ranges::any_of(_layers.GetLayer(layer).Transform().Children(),
                                   [](const auto& screen) { return screen->IsActive(); });
    };
    // Looks once a frame, as long as either layer has an active screen.
    while (isCoveredBy(engine::UiLayers::Loading) || isCoveredBy(engine::UiLayers::Fade))
        co_await _frames.NextAsync(ct);
}

void MetaUiNavigation::SetCenterIndex(float index) {
    _centerIndex = index;
    // The width of the screen in units: 1080 pixels at 100 pixels per unit make 10.8.
    const float width = static_cast<float>(_ui.ScreenPixels().x) / _ui.PixelsPerUnit();
    for (std::size_t i = 0; i < _tabs.size(); ++i) {
        if (!_tabs[i]) continue;
        // With index 1.5, tab 1 is at -0.5 and tab 2 at 0.5, both in sight, and tab 3 at 1.5 is
        // hidden. At rest the neighbours are exactly 1 away and hidden as well. The current tab
        // counts as seen at any distance, so that the goal of a slide is drawn before it comes in.
        const float away = static_cast<float>(i) - index;
        auto& page = _tabs[i]->UiRect();
        const auto at = page.Place().LocalPosition();
        page.Place().SetLocalPosition({away * width, at.y, at.z});
        // What stands beside the screen costs as much as what is seen, until it is invisible.
        const bool isSeen = std::abs(away) < 1 || static_cast<MetaScreenType>(i) == _current;
        auto& group = *page.Get<platform::CanvasGroup>();
        group.SetAlpha(isSeen ? 1.f : 0.f);
        group.SetTakesPointer(isSeen);   // a window that grows reaches over it
    }
}

void MetaUiNavigation::Deinitialize() {
    // First of all, so that no slide goes on moving pages that are being closed.
    _slide.Cancel();
    const auto end = [](auto& screen) {
        // The member is emptied before the screen ends, so whatever runs during Dispose already
        // finds no screen. Empty ones are skipped, which makes a second call harmless.
        if (auto ending = std::exchange(screen, nullptr)) ending->Dispose();
    };
    end(_playerStats);
    end(_tabBar);
    for (auto& tab : _tabs) end(tab);
    end(_endless);
    // The world and the deck also stand in _tabs and were ended there; these are only second
    // references to them.
    _world = nullptr;
    _deck = nullptr;
}

// Between the tabs

Task<> MetaUiNavigation::SelectScreen(MetaScreenType tab, TabFocus focus) {
    // Before SetCenterIndex, which reads _current to decide what is visible.
    _current = tab;
    SetCenterIndex(static_cast<float>(tab));
    co_await GetScreen(tab).Focus(std::move(focus));
    _tabBar->Select(tab);
}

Task<bool> MetaUiNavigation::CanFocus(MetaScreenType tab, const TabFocus& focus) {
    // The tab that is open is not asked to let go; it accepts only a section of the shop as a new
    // goal.
    if (tab == _current) co_return std::holds_alternative<ShopAnchor>(focus);
    co_return co_await GetScreen(_current).TryUnFocus();
}

Task<> MetaUiNavigation::FocusAsync(MetaScreenType tab, TabFocus focus) {
    // Stops a slide still under way. _centerIndex keeps the value it had reached, and the new
    // slide starts from there: one from 1 to 3, stopped halfway, goes on from 2.
    _slide.Cancel();
    _slide = CancellationSource();
    const CancellationToken ct = _slide.Token();
    // Has to come before _current changes, or the new tab would lose the focus instead of the old
    // one.
    GetScreen(_current).UnFocus();
    _current = tab;
    // Not awaited, so a tab that takes long to fill does not hold up the slide.
    Forget(GetScreen(tab).Focus(std::move(focus)), "a tab that is being opened");
    _tabBar->Focus(tab);
    const float from = _centerIndex, to = static_cast<float>(tab);
    // Cancellation ends here and the caller sees a normal return, so it must check for itself
    // whether the lobby is still open.
    try {
        // Moves nothing, but makes the new tab visible where it stands, one frame before the
        // motion starts.
        SetCenterIndex(from);
        co_await _frames.NextAsync(ct);   // what its picture is made of is loaded in this one
        // The time is the same for any distance, so a longer way goes faster. From 1 to 3, a share
        // of 0.25 puts the centre at 1.5.
        co_await engine::AsyncUpdate::ProgressUpdateAsync(
            _frames, [this, from, to](float share) { SetCenterIndex(from + (to - from) * share); }, kSlideSeconds, ct);
    } catch (const OperationCancelled&) {   // another tab was chosen, or the lobby was left
    }
}

// What opens over them

Ref<IEndlessDungeonScreenPresenter> MetaUiNavigation::EndlessDungeonScreen() const {
    // _endless still holds the tower after it has closed; a finished result counts as none.
    return _endless && !_endless->ResultTask().IsDone() ? _endless : nullptr;
}

Task<> MetaUiNavigation::TryShowEndlessDungeonScreen() {
    if (EndlessDungeonScreen()) co_return;
    // Replaces a tower that has ended, if there was one.
    _endless = OpenAs<IEndlessDungeonScreenPresenter>(meta::EndlessDungeonScreen, _navigation);
    co_await engine::WaitShowAsync(_endless);
}

Task<> MetaUiNavigation::ShowDailyRewardScreenWaitHideAsync(CancellationToken ct) {
    return DailyRewardScreen.AskAsync(_navigation, std::move(ct));
}
Task<> MetaUiNavigation::ShowHeroPreviewScreenWaitHideAsync(CancellationToken ct) {
    return HeroPreviewScreen.AskAsync(_navigation, std::move(ct));
}
Task<> MetaUiNavigation::FadeAsync(engine::FadeScreenAnimation animation, CancellationToken ct) {
    return FadeScreen.AskAsync(_navigation, std::move(ct), animation);
}

Ref<engine::IScreen> MetaUiNavigation::ShowTutorialMessage(std::string id, CancellationToken ct) {
    struct Step {
        std::string_view Message, Event;
    };
    static constexpr Step kSteps[] = {{"YouNeedClearFirstDungeon", "tutorial_dungeon_31"},
                                      {"DeckTutorialEntry", "tutorial_meta_start_41"},
                                      {"ContinueImproveYourDeck", "tutorial_meta_card_upgrade_44"},
                                      {"ClearNextDungeons", "tutorial__end_45"}};
    // An id that is not in the table opens its message without an event.
    for (const auto& [message, event] : kSteps) {
        if (id == message) _analytics.LogEvent(event);
    }
    if (id == "ClearNextDungeons") _salesAnalytics.LogEvent("completeTutorial", {{"completed", 1}});
    // The id is moved only here, after the comparisons above have read it.
    return TutorialMessageScreen.Open(_navigation, std::move(ct), std::move(id), {});
}

}   // namespace meta
