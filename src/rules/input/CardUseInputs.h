#pragma once
// Playing a card: by dragging it onto the map, or by taps on the card and its target.
#include <glm/vec2.hpp>

#include "rules/input/Inputs.h"
#include "rules/map/TileMapArea.h"

namespace battle {

class IAbilityConfirmPresenter;
struct BattleModel;

/// One card from the first aim to its last effect.
class CardPlay final : public virtual Object {
public:
    CardPlay(HeroPresenter& hero, ITileMap& tileMap, IPlayerMarkersPresenter& markersPresenter,
             PossibleDamageView& possibleDamageView, IBattleScreen& battleScreen, PlayerInput& playerInput,
             ITutorialController& tutorialController, IBattleProgressReceiver& battleProgressReceiver,
             CancellationToken battle)
        : _hero(hero),
          _tileMap(tileMap),
          _markersPresenter(markersPresenter),
          _possibleDamageView(possibleDamageView),
          _battleScreen(battleScreen),
          _sync(playerInput),
          _tutorialController(tutorialController),
          _battleProgressReceiver(battleProgressReceiver),
          _battle(std::move(battle)) {}

    // Aiming
    void Take(Ref<IHandSlot> slot, AbilityController& ability);   // marks where it can be aimed
    void ShowCost();
    /// At the tile under the finger, unless that spares a foe whose body is there: who points at him means him, and of
    /// a large one the tile that the card reaches.
    void Aim(const TileTouchData& touch);
    const TileMapArea& AffectedArea() const noexcept { return _affectedArea; }
    void ShowPreview(CancellationToken ct);
    void HidePreview();
    void HideAimArea();

    // Using it on the last aim, in this order
    /// Closes the gate, pays, and drops the card. False when it may not or cannot be played: then nothing has happened.
    Task<bool> TryPayAsync(CancellationToken ct);
    Task<> UseAbility();
    /// Brings the new card and opens the gate.
    Task<> FinishAsync(CancellationToken ct);

private:
    void AimAt(const TileMapRectTransform& target);
    int OwnLoss() const;   // health that the last aim would cost the hero himself

    HeroPresenter& _hero;
    ITileMap& _tileMap;
    IPlayerMarkersPresenter& _markersPresenter;
    PossibleDamageView& _possibleDamageView;
    IBattleScreen& _battleScreen;
    PlayerInputSyncToken _sync;
    ITutorialController& _tutorialController;
    IBattleProgressReceiver& _battleProgressReceiver;
    CancellationToken _battle;

    Ref<IHandSlot> _slot;
    Ref<AbilityController> _ability;
    TileMapArea _useArea, _affectedArea;
    TileMapRectTransform _target;
    bool _valid = false;
};

/// The preview follows the card; it is played where it is released.
class CardDragUseInput final : public virtual ICardInput {
public:
    CardDragUseInput(Ref<CardPlay> card, PlayerInput& playerInput, ITileToScreenPoint& tileToScreenPoint,
                     ITutorialController& tutorialController)
        : _card(std::move(card)),
          _playerInput(playerInput),
          _tileToScreenPoint(tileToScreenPoint),
          _tutorialController(tutorialController) {}
    Task<> StartAsync(Ref<IHandSlot> slot, AbilityController& ability, CancellationToken ct) override;

private:
    Task<glm::vec2> ReleaseAsync(CancellationToken ct);

    Ref<CardPlay> _card;
    PlayerInput& _playerInput;
    PlayerInputSyncToken _sync{_playerInput};
    ITileToScreenPoint& _tileToScreenPoint;
    ITutorialController& _tutorialController;
};

/// A tap on the map aims the chosen card and plays it, or asks first when the player has set it so; then another tap
/// aims anew.
class CardClickUseInput final : public virtual ICardInput {
public:
    CardClickUseInput(Ref<CardPlay> card, PlayerInput& playerInput, ITileToScreenPoint& tileToScreenPoint,
                      ITutorialController& tutorialController, IAbilityConfirmPresenter& confirmPresenter,
                      BattleModel& battle)
        : _card(std::move(card)),
          _playerInput(playerInput),
          _tileToScreenPoint(tileToScreenPoint),
          _tutorialController(tutorialController),
          _confirmPresenter(confirmPresenter),
          _battle(battle) {}
    Task<> StartAsync(Ref<IHandSlot> slot, AbilityController& ability, CancellationToken ct) override;

private:
    Task<bool> AimAsync(CancellationToken ct);
    Task<bool> ConfirmTask(CancellationToken ct);

    Ref<CardPlay> _card;
    PlayerInput& _playerInput;
    PlayerInputSyncToken _sync{_playerInput};
    ITileToScreenPoint& _tileToScreenPoint;
    ITutorialController& _tutorialController;
    IAbilityConfirmPresenter& _confirmPresenter;
    BattleModel& _battle;
};

}   // namespace battle
