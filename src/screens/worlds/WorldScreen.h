#pragma once
#include <set>
#include <vector>

#include "engine/ui/InteractableGates.h"
#include "engine/ui/Screen.h"
#include "engine/ui/UiRenderOnTopSession.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/worlds/Screens.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Moves.h"
#include "screens/shop/OfferBuyer.h"
#include "screens/shop/OfferView.h"
#include "screens/worlds/WorldMap.h"

namespace meta {
class IEndlessDungeonService;
}
namespace platform {
class Tweens;
}

namespace screens {

class WorldScreen final : public engine::ScreenView<WorldScreenPresenter> {
public:
    std::vector<platform::Handle<WorldMap>> Worlds;   // two: while one slides out, the other comes in
    platform::Handle<platform::Button> NextWorldButton, PrevWorldButton, EndlessDungeonButton, PlayButton;
    platform::Handle<platform::CanvasGroup> CanvasGroup;
    // The lessons darken everything but one button
    platform::Handle<platform::SceneObject> TutorialBack, TapArrow, EndlessDungeonTapArrow;
    platform::Handle<platform::Canvas> PlayPanel, EndlessDungeonPanel;
    // What is on sale for a while stands over the map, until it is closed
    platform::Handle<platform::SceneObject> OfferPanel;
    platform::Handle<platform::Button> OfferButton;
    std::vector<platform::Handle<platform::Button>> OfferCloseButtons;   // its cross, and the map around it
    platform::Handle<platform::Text> OfferTime;
    platform::Handle<platform::Moves> OfferCall;
    BOOST_DESCRIBE_CLASS(WorldScreen, (),
                         (Worlds, NextWorldButton, PrevWorldButton, EndlessDungeonButton, PlayButton, CanvasGroup,
                          TutorialBack, TapArrow, EndlessDungeonTapArrow, PlayPanel, EndlessDungeonPanel, OfferPanel,
                          OfferButton, OfferCloseButtons, OfferTime, OfferCall),
                         (), ())
};

/// The lobby's middle tab: one world at a time, with its dungeons.
class WorldScreenPresenter final : public engine::Screen<WorldScreen>, public virtual meta::IWorldScreenPresenter {
public:
    WorldScreenPresenter(meta::IUniverseService& universe, meta::IMetaGameplay& gameplay,
                         meta::IEndlessDungeonService& endlessDungeonService, meta::IOfferMetaService& offers,
                         OfferBuyer& offerBuyer, WareTexts& wareTexts, platform::Localization& texts,
                         platform::Tweens& tweens, Frames& frames, engine::IUiInteractableGate& gate);
    void Show();
    void Hide() { _onLanguage.Remove(); }

    /// From now on the map and its buttons answer, as they do from the start; and no longer.
    void Bind();
    void Unbind() { _controls.Cancel(); }
    /// As often as the player likes.
    Task<> ShowDungeonComics(std::string dungeonId);
    /// What a lesson has raised above the dark goes back into the page.
    static void HideHint(platform::Canvas& panel) { panel.DropOrder(); }

    platform::SceneObject& UiRect() override { return View().Owner(); }
    Task<> Focus(meta::TabFocus focus) override;
    void UnFocus() override;

    void UpdateOfferViews() override;
    Task<> WaitForOpenFirstDungeon() override;
    Task<> WaitForOpenEndlessDungeon() override;

private:
    class Movement;
    struct RunningOffer {
        TimeSpan TimeLeft;
        bool WasSuggested;
    };

    void UpdateTouch();
    WorldMap& Map() const { return *View().Worlds[_front]; }
    DungeonController* ControllerOf(const meta::IDungeonModel& dungeon) const;
    void DisplayWorld(meta::IWorldModel& world, std::size_t reached);
    void DisplayActualWorldState(meta::IWorldModel& world);
    Task<> OpenDungeonAnimation(meta::PassedDungeon passed);
    Task<> SwitchWorld(Ref<meta::IWorldModel> world);
    template <class Display>
    Task<> SlideTo(Ref<meta::IWorldModel> world, Display display);
    Task<> ShowDungeonInfoScreen(Ref<meta::IDungeonModel> dungeon);
    Task<> Play();
    Task<> OpenEndlessDungeonScreen();
    meta::ITimedOffer& OfferOf(const OfferView& view) const { return _offers.GetTimedOffer(view.Offer); }
    std::optional<RunningOffer> FirstOffer() const;
    void OpenOffers();
    void FillOffers();
    Task<> BuyOffer(meta::OfferModel shown);
    Task<> FollowOffers();
    void UpdateOfferTime();
    void SetHint(platform::Canvas& panel, platform::SceneObject& arrow, bool shown);

    meta::IUniverseService& _universe;
    meta::IMetaGameplay& _gameplay;
    meta::IEndlessDungeonService& _endlessDungeonService;
    meta::IOfferMetaService& _offers;
    OfferBuyer& _offerBuyer;
    WareTexts& _wareTexts;
    platform::Localization& _texts;
    platform::Tweens& _tweens;
    Frames& _frames;
    engine::IUiInteractableGate& _gate;
    Subscription _onLanguage;
    CancellationSource _controls;
    Ref<meta::IWorldModel> _world;
    std::size_t _front = 0;   // which of the two maps shows it
    bool _isFocused = false;
    int _movements = 0;
    std::vector<platform::Handle<OfferView>> _offerViews;   // the clock runs for the first that is on sale
    std::set<const OfferView*> _openOffers;                 // in the panel
    std::optional<base::CompletionSource<>> _firstLevelHint, _endlessDungeonHint;   // while a lesson waits
    engine::UiRenderOnTopSession _hinted;                                           // what it points at
};

}   // namespace screens
