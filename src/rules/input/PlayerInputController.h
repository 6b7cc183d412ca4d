#pragma once
#include <optional>

#include "base/Container.h"
#include "base/tasks/Frames.h"
#include "rules/ITurn.h"
#include "rules/LevelEnd.h"
#include "rules/UsingSyncGate.h"
#include "rules/input/Inputs.h"

namespace battle {

class IBattleScene;
class IBattleUiNavigation;

/// The hero's turn as the player plays it: enters it, hands his gestures to the input modes, and ends it. While nothing
/// else runs, a tap on a tile walks.
class PlayerInputController final : public virtual IPlayerInputController {
public:
    PlayerInputController(IPlayerInput& playerInput, IInputsFactory& factory, IPlayerMarkersPresenter& markers,
                          IAbilitiesHandler& abilities, IPossibleDamageView& possibleDamage, IBattleScene& battleScene,
                          IBattleScreen& battleScreen, IBattleUiNavigation& uiNavigation, IHeroPresenter& hero,
                          ITurnController& turns, ITutorialController& tutorial, IBattleProgressReceiver& progress,
                          Frames& frames, Lazy<ILevelCompleteHandler> levelComplete, Lazy<IAutoBattle> autoBattle,
                          CancellationToken battle);

    Task<> StartLevelBattle() override;
    void OnEndTurn() override;
    Task<bool> TryDropHand() override;
    Task<> OnShowDescription(Ref<ITileMapObject> object) override;
    bool OnShowPopupInfo(IAbilityCard& card) override;
    void SetMoveInput() override;

    void ToggleAutoBattle() override;
    void TryResetAutoBattle() override;
    Event<bool>& EventAutoBattleStateChange() override { return _autoBattleStateChange; }

    IUsingSyncGate& DragGate() override { return _dragGate; }
    void Dispose() override;

private:
    bool CanInterrupt() const { return _playerInput.InputWork(); }
    void SetCanInterrupt(bool can) { _playerInput.SetInputWork(can); }

    // The turn
    Task<> TurnStartAsync();
    Task<bool> TryEntryTurn();
    Task<bool> TellTurnStart();
    Task<> EndTurnAsync();
    Task<> AnnounceEndOfTurn();
    void StartAutoBattle();
    Task<> PlayAutoBattle();

    // Gestures
    template <class T>
    void Listen(Bus<T>& gestures, Task<> (PlayerInputController::*play)(T));
    Task<> ListenForMoves();
    Task<> HeroBeginDrag(TileTouchData touch);
    Task<> CardBeginDrag(Ref<IHandSlot> slot);
    Task<> CardClickUse(Ref<IHandSlot> slot);
    Task<> PlayMove(Ref<IMoveInput> input);
    Task<> PlayCard(Ref<ICardInput> input, Ref<IHandSlot> slot);
    Task<> PlayOut(Task<> gesture, CancellationToken ct);
    Task<> AfterAction();
    void PutCardBack();
    void ResetMarker();

    IPlayerInput& _playerInput;
    IInputsFactory& _factory;
    IPlayerMarkersPresenter& _markers;
    IAbilitiesHandler& _abilities;
    IPossibleDamageView& _possibleDamage;
    IBattleScene& _battleScene;
    IBattleScreen& _battleScreen;
    IBattleUiNavigation& _uiNavigation;
    IHeroPresenter& _hero;
    ITurn& _heroTurn;
    ITutorialController& _tutorial;
    IBattleProgressReceiver& _progress;
    Frames& _frames;
    Lazy<ILevelCompleteHandler> _levelComplete;
    Lazy<IAutoBattle> _autoBattle;

    CancellationSource _cts;
    CancellationToken _ct;
    InputsController _inputs;
    Ref<IHandSlot> _currentSlot;   // chosen by a tap
    bool _handDealt = false;       // at the first turn that he can play
    UsingSyncGate _dragGate;
    Ref<IDisposable> _turnUsing;                           // keeps the HUD's buttons off while the others act
    std::optional<CancellationSource> _autoBattleSource;   // while it is on
    Task<> _autoBattleTurn;                                // the last one
    Event<bool> _autoBattleStateChange;
    Subscription _startOfTurn;
};

}   // namespace battle
