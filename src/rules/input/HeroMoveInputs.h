#pragma once
// Walking: by a tap, by a held finger, or by dragging the hero.
#include <vector>

#include "base/tasks/Frames.h"
#include "rules/input/Inputs.h"

namespace battle {

class AreaInteractor;
struct BattleModel;

/// Where the hero can go, the way there with the points it costs him, and the walk.
class HeroWalk final : public virtual Object {
public:
    HeroWalk(HeroPresenter& hero, ITileMap& tileMap, AreaInteractor& areaInteractor,
             IPlayerMarkersPresenter& markersPresenter, IPathDrawer& pathDrawer, IBattleScreen& battleScreen,
             PlayerInput& playerInput)
        : _hero(hero),
          _tileMap(tileMap),
          _areaInteractor(areaInteractor),
          _markersPresenter(markersPresenter),
          _pathDrawer(pathDrawer),
          _battleScreen(battleScreen),
          _sync(playerInput) {}

    void ShowMoveArea();
    bool CanReach(const ITile* tile) const;   // as it was when the area was shown
    void ShowPath(TilePosition target);
    void HidePath();
    /// Closes the gate. The walk ends by itself, whatever is cancelled meanwhile.
    Task<> GoAsync(TilePosition target);

private:
    HeroPresenter& _hero;
    ITileMap& _tileMap;
    AreaInteractor& _areaInteractor;
    IPlayerMarkersPresenter& _markersPresenter;
    IPathDrawer& _pathDrawer;
    IBattleScreen& _battleScreen;
    PlayerInputSyncToken _sync;
    std::vector<TilePosition> _moveArea;
};

/// Listens while nothing else goes on. A tap on a free tile walks there; a held finger first shows the way, which then
/// follows it; a tap on a unit tells about it.
class HeroClickMoveInput final : public virtual IMoveInput {
public:
    HeroClickMoveInput(Ref<HeroWalk> walk, PlayerInput& playerInput, IPathDrawer& pathDrawer,
                       ITutorialController& tutorialController, Frames& frames, BattleModel& battle);
    Task<> StartAsync(CancellationToken ct) override;

private:
    Task<TileTouchData> ReleaseAsync(CancellationToken ct);
    Task<bool> TapAsync(CancellationToken ct);
    Task<bool> Holding(Task<bool> tap, CancellationToken ct);
    Task<> DrawPathAsync(CancellationToken ct);
    Task<> TryMove(ITile* tile, CancellationToken ct);

    Ref<HeroWalk> _walk;
    PlayerInput& _playerInput;
    PlayerInputSyncToken _sync{_playerInput};
    IPathDrawer& _pathDrawer;
    ITutorialController& _tutorialController;
    Frames& _frames;
    float _holdingThreshold, _holdingDuration;   // seconds

    ITile* _pressed = nullptr;
    ITile* _underFinger = nullptr;   // or none, beside the map
    Task<TileTouchData> _release;    // of the finger that is down
};

/// The way follows the finger that drags the hero, and he walks where it is lifted.
class HeroDragMoveInput final : public virtual IMoveInput {
public:
    HeroDragMoveInput(Ref<HeroWalk> walk, PlayerInput& playerInput, ITutorialController& tutorialController)
        : _walk(std::move(walk)), _playerInput(playerInput), _tutorialController(tutorialController) {}
    Task<> StartAsync(CancellationToken ct) override;

private:
    Task<TileTouchData> ReleaseAsync(CancellationToken ct);

    Ref<HeroWalk> _walk;
    PlayerInput& _playerInput;
    PlayerInputSyncToken _sync{_playerInput};
    ITutorialController& _tutorialController;
};

}   // namespace battle
