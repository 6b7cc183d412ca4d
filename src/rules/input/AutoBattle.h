#pragma once
#include <optional>

#include "rules/input/AutoBattlePlanner.h"
#include "rules/input/Inputs.h"

namespace battle {

/// Plays the hero's turn in place of the player, action by action, as the planner chooses.
class AutoBattle final : public virtual IAutoBattle {
public:
    /// `battle` ends the waits of an action; switching the auto battle off lets it finish.
    AutoBattle(Ref<AutoBattlePlanner> planner, HeroPresenter& hero, ITileMap& tileMap,
               AbilitiesHandler& abilitiesHandler, PlayerInput& playerInput, IBattleScreen& battleScreen,
               IPlayerMarkersPresenter& markersPresenter, ILevelCompleteHandler& levelCompleteHandler,
               IBattleProgressReceiver& battleProgressReceiver, CancellationToken battle);
    Task<> PlayTurnAsync(CancellationToken ct) override;

private:
    struct Shortcut;
    Task<bool> TryTakeNewHand();
    Task<bool> Act(AutoBattleAction action);
    Task<> MoveAsync(Path path);
    Task<> WalkAsync(Path path);
    std::optional<Shortcut> FindBlink(const Path& path) const;
    Task<> UseSlotAsync(Ref<IHandSlot> slot, TileMapArea area);
    void SetMoveInput();

    Ref<AutoBattlePlanner> _planner;
    HeroPresenter& _hero;
    ITileMap& _tileMap;
    AbilitiesHandler& _abilitiesHandler;
    PlayerInput& _playerInput;
    PlayerInputSyncToken _sync{_playerInput};
    IBattleScreen& _battleScreen;
    IPlayerMarkersPresenter& _markersPresenter;
    ILevelCompleteHandler& _levelCompleteHandler;
    IBattleProgressReceiver& _battleProgressReceiver;
    CancellationToken _battle;
    bool _handWasUseless = false;   // in the whole last turn
};

}   // namespace battle
