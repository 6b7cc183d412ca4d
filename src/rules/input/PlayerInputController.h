#pragma once
#include <optional>

#include "base/Container.h"
#include "base/UsingSyncGate.h"
#include "base/tasks/Frames.h"
#include "rules/Disposable.h"
#include "rules/LevelEnd.h"
#include "rules/input/Inputs.h"

namespace battle {

class IBattleUiNavigation;

/// The hero's turn as the player plays it: enters it, hands his gestures to the input modes, and ends it. While nothing
/// else runs, a tap on a tile walks.
class PlayerInputController final : public virtual IDisposable {
public:
    static constexpr bool kIsRegistered = true;

    PlayerInputController(PlayerInput& playerInput, InputsFactory& factory, IPlayerMarkersPresenter& markers,
                          AbilitiesHandler& abilities, PossibleDamageView& possibleDamage, IBattleScene& battleScene,
                          IBattleScreen& battleScreen, IBattleUiNavigation& uiNavigation, HeroPresenter& hero,
                          TurnController& turns, ITutorialController& tutorial, IBattleProgressReceiver& progress,
                          Frames& frames, Lazy<ILevelCompleteHandler> levelComplete, Lazy<IAutoBattle> autoBattle,
                          CancellationToken battle);

    /// The first hero turn of a battle; later ones begin by themselves. Ends when the turn is open for the player.
    Task<> StartLevelBattle();
    void OnEndTurn();   // ignored while an action plays
    Task<bool> TryDropHand();
    Task<> OnShowDescription(Ref<ITileMapObject> object);
    bool OnShowPopupInfo(IAbilityCard& card);   // false when the card has no popup to open
    void SetMoveInput();                        // a tap on a tile walks again, once an action is over

    void ToggleAutoBattle();
    void TryResetAutoBattle();   // off, if it is on
    Event<bool>& EventAutoBattleStateChange() noexcept { return _autoBattleStateChange; }

    IUsingSyncGate& DragGate() noexcept { return *_dragGate; }   // while used, the hero cannot be dragged
    void Dispose() override;

private:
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

    PlayerInput& _playerInput;
    PlayerInputSyncToken _syncToken;
    InputsFactory& _factory;
    IPlayerMarkersPresenter& _markers;
    AbilitiesHandler& _abilities;
    PossibleDamageView& _possibleDamage;
    IBattleScene& _battleScene;
    IBattleScreen& _battleScreen;
    IBattleUiNavigation& _uiNavigation;
    HeroPresenter& _hero;
    Turn& _heroTurn;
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
    const Ref<UsingSyncGate> _dragGate = New<UsingSyncGate>();
    std::optional<UsingToken> _turnUsing;                  // keeps the HUD's buttons off while the others act
    std::optional<CancellationSource> _autoBattleSource;   // while it is on
    Task<> _autoBattleTurn;                                // the last one
    Event<bool> _autoBattleStateChange;
    Subscription _startOfTurn;
};

}   // namespace battle
