#pragma once
#include <array>
#include <string>

#include "base/tasks/Frames.h"
#include "meta/lobby/IMetaGameplay.h"

namespace engine {
class IUiLayerService;
enum class FadeScreenAnimation;
}   // namespace engine
namespace platform {
class IAnalytics;
class ISalesAnalytics;
class UserInterface;
}   // namespace platform

namespace meta {

class IEndlessDungeonScreenPresenter;

/// The pages of the lobby: five tabs side by side in one strip, the bar below them, the player's purse above. It opens
/// them when the lobby is entered, slides from tab to tab, and ends them all when the lobby is left.
class MetaUiNavigation final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    MetaUiNavigation(engine::IPrecedentNavigation& navigation, engine::IUiLayerService& layers,
                     platform::UserInterface& ui, Frames& frames, platform::IAnalytics& analytics,
                     platform::ISalesAnalytics& salesAnalytics);
    ~MetaUiNavigation() override;

    /// Opens everything, with the world in the middle. Neither bar takes a finger yet.
    Task<> ShowScreens(TabFocus focus);
    /// Ends when nothing covers the lobby any more: at the start of the program that is some time after `ShowScreens`.
    Task<> WaitSeen(CancellationToken ct);
    void Deinitialize();

    IMetaFocusableScreen& GetScreen(MetaScreenType tab) const { return *_tabs[static_cast<std::size_t>(tab)]; }
    MetaScreenType Current() const noexcept { return _current; }   // also while it slides in
    /// There at once, without a slide.
    Task<> SelectScreen(MetaScreenType tab, TabFocus focus);
    /// False if the current tab will not let the player go. The open tab itself has only sections of the shop to go to.
    Task<bool> CanFocus(MetaScreenType tab, const TabFocus& focus);
    /// Slides there. Another slide that begins meanwhile takes over from where this one is.
    Task<> FocusAsync(MetaScreenType tab, TabFocus focus);

    IMetaNavigationScreenPresenter& ButtonNavigation() const { return *_tabBar; }
    void DeckTutorialButtonMarker() { _tabBar->ShowDeckMarkerButton(); }
    IPlayerStatsScreenPresenter* PlayerStats() const noexcept { return _playerStats.Get(); }   // none: no lobby
    IDeckScreenPresenter& DeckScreen() const { return *_deck; }
    Task<> WaitForOpenFirstDungeon() { return _world->WaitForOpenFirstDungeon(); }
    Task<> WaitForOpenEndlessDungeon() { return _world->WaitForOpenEndlessDungeon(); }
    void TryOpenOffers() { _world->UpdateOfferViews(); }
    /// None while it is closed.
    Ref<IEndlessDungeonScreenPresenter> EndlessDungeonScreen() const;
    Task<> TryShowEndlessDungeonScreen();   // ends when it is on the screen
    Task<> ShowDailyRewardScreenWaitHideAsync(CancellationToken ct);
    Task<> ShowHeroPreviewScreenWaitHideAsync(CancellationToken ct);
    Task<> FadeAsync(engine::FadeScreenAnimation animation, CancellationToken ct);

    /// Ends when its opener closes it or the player has read it.
    Ref<engine::IScreen> ShowTutorialMessage(std::string id, CancellationToken ct);

private:
    Task<> ShowTabAsync(Ref<IMetaFocusableScreen> tab, MetaScreenType place);
    void SetCenterIndex(float index);

    engine::IPrecedentNavigation& _navigation;
    engine::IUiLayerService& _layers;
    platform::UserInterface& _ui;
    Frames& _frames;
    platform::IAnalytics& _analytics;
    platform::ISalesAnalytics& _salesAnalytics;

    Ref<IPlayerStatsScreenPresenter> _playerStats;
    Ref<IMetaNavigationScreenPresenter> _tabBar;
    Ref<IWorldScreenPresenter> _world;
    Ref<IDeckScreenPresenter> _deck;
    std::array<Ref<IMetaFocusableScreen>, 5> _tabs;   // as they stand in MetaScreenType
    Ref<IEndlessDungeonScreenPresenter> _endless;
    MetaScreenType _current = MetaScreenType::World;
    float _centerIndex = 0;   // which tab is in the middle; between two while they slide
    CancellationSource _slide;
};

}   // namespace meta
