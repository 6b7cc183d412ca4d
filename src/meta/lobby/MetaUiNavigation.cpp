#include "meta/lobby/MetaUiNavigation.h"

#include <algorithm>
#include <cmath>

#include "base/tasks/Combine.h"
#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/ScreenLayers.h"
#include "meta/cards/Screens.h"
#include "meta/endless/Endless.h"
#include "meta/heroes/Screens.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Screens.h"
#include "meta/shop/Screens.h"
#include "meta/worlds/Screens.h"
#include "platform/services/Analytics.h"
#include "platform/tween/Tweens.h"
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

Task<> MetaUiNavigation::ShowScreens(TabFocus focus) {
    _tabBar = engine::Entry<IMetaNavigationScreenPresenter>(
        *MetaNavigationScreen.Build(_navigation, {}, MetaScreenType::World));
    _current = MetaScreenType::World;
    SetCenter(static_cast<float>(_current));

    const auto shop = OpenAs<IMetaFocusableScreen>(ShopScreen, _navigation);
    const auto wiki = OpenAs<IMetaFocusableScreen>(WikiScreen, _navigation);
    _world = OpenAs<IWorldScreenPresenter>(meta::WorldScreen, _navigation);
    _deck = OpenAs<IDeckScreenPresenter>(CardDeckScreen, _navigation);
    const auto hero = OpenAs<IMetaFocusableScreen>(HeroScreen, _navigation);
    _playerStats = OpenAs<IPlayerStatsScreenPresenter>(PlayerStatsScreen, _navigation);
    co_await WhenAll(ShowTabAsync(shop, MetaScreenType::Shop), ShowTabAsync(_deck, MetaScreenType::Deck),
                     ShowTabAsync(_world, MetaScreenType::World), ShowTabAsync(hero, MetaScreenType::Hero),
                     ShowTabAsync(wiki, MetaScreenType::Wiki), engine::WaitShowAsync(_playerStats),
                     engine::WaitShowAsync(_tabBar));
    _playerStats->SetInteractable(false);
    _tabBar->DisableInput();

    co_await _world->Focus(std::move(focus));
    _tabBar->Select(_current);
}

Task<> MetaUiNavigation::ShowTabAsync(Ref<IMetaFocusableScreen> tab, MetaScreenType place) {
    co_await engine::WaitShowAsync(tab);
    _tabs[static_cast<std::size_t>(place)] = tab;
    SetCenter(_center);
}

Task<> MetaUiNavigation::WaitSeen(CancellationToken ct) {
    const auto isCoveredBy = [this](engine::UiLayers layer) {
        return std::ranges::any_of(_layers.GetLayer(layer).Transform().Children(),
                                   [](const auto& screen) { return screen->IsActive(); });
    };
    while (isCoveredBy(engine::UiLayers::Loading) || isCoveredBy(engine::UiLayers::Fade))
        co_await _frames.NextAsync(ct);
}

void MetaUiNavigation::SetCenter(float index) {
    _center = index;
    const float width = static_cast<float>(_ui.ScreenPixels().x) / _ui.PixelsPerUnit();
    for (std::size_t i = 0; i < _tabs.size(); ++i) {
        if (!_tabs[i]) continue;
        const float away = static_cast<float>(i) - index;
        auto& page = _tabs[i]->UiRect();
        const auto at = page.Place().LocalPosition();
        page.Place().SetLocalPosition({away * width, at.y, at.z});
        // What stands beside the screen costs as much as what is seen, until it is invisible.
        const bool isSeen = std::abs(away) < 1 || static_cast<MetaScreenType>(i) == _current;
        page.Get<platform::CanvasGroup>()->SetAlpha(isSeen ? 1.f : 0.f);
    }
}

void MetaUiNavigation::Deinitialize() {
    _slide.Cancel();
    const auto end = [](auto& screen) {
        if (auto ending = std::exchange(screen, nullptr)) ending->Dispose();
    };
    end(_playerStats);
    end(_tabBar);
    for (auto& tab : _tabs) end(tab);
    end(_endless);
    _world = nullptr;
    _deck = nullptr;
}

// Between the tabs

Task<bool> MetaUiNavigation::CanFocus(MetaScreenType tab, const TabFocus& focus) {
    if (tab == _current) co_return std::holds_alternative<ShopAnchor>(focus);
    co_return co_await _tabs[static_cast<std::size_t>(_current)]->TryUnFocus();
}

Task<> MetaUiNavigation::FocusAsync(MetaScreenType tab, TabFocus focus) {
    _slide.Cancel();
    _slide = CancellationSource();
    const CancellationToken ct = _slide.Token();
    _tabs[static_cast<std::size_t>(_current)]->UnFocus();
    _current = tab;
    Forget(_tabs[static_cast<std::size_t>(tab)]->Focus(std::move(focus)), "a tab that is being opened");
    _tabBar->Focus(tab);
    const float from = _center, to = static_cast<float>(tab);
    try {
        SetCenter(from);
        co_await _frames.NextAsync(ct);   // what its picture is made of is loaded in this one
        co_await engine::AsyncUpdate::ProgressUpdateAsync(
            _frames,
            [this, from, to](float share) { SetCenter(from + (to - from) * platform::EaseOutQuadratic(share)); },
            kSlideSeconds, ct);
    } catch (const OperationCancelled&) {   // another tab was chosen, or the lobby was left
    }
}

// What opens over them

Ref<IEndlessDungeonScreenPresenter> MetaUiNavigation::EndlessDungeonScreen() const {
    return _endless && !_endless->ResultTask().IsDone() ? _endless : nullptr;
}

Task<> MetaUiNavigation::TryShowEndlessDungeonScreen() {
    if (EndlessDungeonScreen()) co_return;
    _endless = OpenAs<IEndlessDungeonScreenPresenter>(meta::EndlessDungeonScreen, _navigation);
    co_await engine::WaitShowAsync(_endless);
}

Ref<engine::IScreen> MetaUiNavigation::ShowTutorialMessage(std::string id, CancellationToken ct) {
    struct Step {
        std::string_view Message, Event;
    };
    static constexpr Step kSteps[] = {{"YouNeedClearFirstDungeon", "tutorial_dungeon_31"},
                                      {"DeckTutorialEntry", "tutorial_meta_start_41"},
                                      {"ContinueImproveYourDeck", "tutorial_meta_card_upgrade_44"},
                                      {"ClearNextDungeons", "tutorial__end_45"}};
    for (const auto& [message, event] : kSteps) {
        if (id == message) _analytics.LogEvent(event);
    }
    if (id == "ClearNextDungeons") _salesAnalytics.LogEvent("completeTutorial", {{"completed", 1}});
    return TutorialMessageScreen.Open(_navigation, std::move(ct), std::move(id), {});
}

}   // namespace meta
