#pragma once
#include "base/Container.h"
#include "base/tasks/Sources.h"
#include "rules/units/Unit.h"

namespace battle {

class CardCostCalculator;
class HeroStatusPresenter;

/// The hero in battle: one tile of the map, with his points, health, statuses, deck and hand.
class HeroPresenter final : public Unit {
public:
    static constexpr bool kIsRegistered = true;

    HeroPresenter(HeroModel& model, BattleStartCardSet& startCards, const ICardsService& cards, ITileMap& tileMap,
                  ITimeModel& battleTime, IHeroView& view, IBattleSounds& sounds, INotificationView& notificationView,
                  IEnemyDeathTrigger& enemyDeaths, Random& random, Lazy<IHeroObserver> observer);
    ~HeroPresenter() override;

    IHeroView& HeroView() const noexcept { return *_view; }   // also plays his effects
    ITimeModel& BattleTime() const noexcept { return Time(); }
    battle::HealthService& HealthService() const noexcept { return Health(); }
    battle::ActionPointsService& ActionPointsService() const noexcept { return *_points; }
    AbilityDamageCalculator& DamageCalculator() const noexcept { return *_cardDamage; }   // of his cards
    battle::CardHandService& CardHandService() const noexcept { return *_hand; }
    battle::CardDeckService& CardDeckService() const noexcept { return *_deck; }

    // The turn
    /// True when he is stunned and the turn is to be skipped.
    Task<bool> OnTurnEntry(CancellationToken ct);
    Task<> OnTurnEnd(CancellationToken ct);
    /// He has walked in this turn.
    bool WasMovement() const noexcept { return _wasMovement; }
    void SetWasMovement(bool moved) noexcept { _wasMovement = moved; }

    // Points and cards
    bool TrySpendAp(int count);
    Task<> AddActionPoint(int count, bool showNotification);
    void DropCard(IHandSlot& slot);   // once its card has been paid; draws the next one into the slot
    bool CanDropCard() const;
    bool TryDropHand();   // a new hand for `DropCost` points
    void UpdateCards();   // views look at costs and usability again

    // Statuses
    Task<> TryAddStatus(Ref<IStatus> status, CancellationToken ct) override;

    // Moves
    Task<> SpawnHero(TilePosition position, CancellationToken ct, bool enableEffects);
    bool CanMove() const override;
    Task<> MoveByPathAsync(TilePosition target, CancellationToken ct);
    Task<bool> MoveByPathAsync(Path path, CancellationToken ct);   // true: something stopped him on the way

    // Damage, death and resurrection. A hit that comes while he is dying waits for the answer to his resurrection, but
    // not one that pushes him.
    int CurrentHp() const override;
    bool IsDead() const override;
    Task<> InflictDamage(DamageInfo damage, CancellationToken ct) override;
    Task<> TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source, CancellationToken ct,
                            int distance) override;
    Task<> Heal(int value, CancellationToken ct) override;
    bool IsDying() const noexcept { return _isDying; }
    /// True when he is revived, false when he is given up.
    Task<bool> ResurrectTask() const { return _resurrection.GetTask(); }
    Task<> Resurrect();   // full health at once; ends when it has been shown
    void CancelResurrect() { CompletionSource<bool>(_resurrection).TrySetResult(false); }

    // For debug tools
    bool Immortality = false;   // against hits, but not against pushes and `Kill`
    void Kill(CancellationToken ct);
    void SetSuperDamageCard(bool on);
    void SetFreeCard(bool on);

    void Dispose() override;

private:
    float RollSpeed() const override { return 1.5f; }
    void StepAction() override;
    Task<bool> Inflict(DamageInfo damage, CancellationToken ct);
    Task<> Finish(bool killed, CancellationToken ct);
    Task<> ShowRising();

    HeroModel& _model;
    INotificationView& _notificationView;
    Lazy<IHeroObserver> _observer;
    Ref<IHeroView> _view;
    // Statuses have routines of their own, which keep these parts alive.
    Ref<AbilityDamageCalculator> _cardDamage;
    Ref<battle::ActionPointsService> _points;
    Ref<HeroStatusPresenter> _statuses;
    Ref<CardCostCalculator> _cardCost;
    Ref<battle::CardDeckService> _deck;
    Ref<battle::CardHandService> _hand;

    CompletionSource<bool> _resurrection;
    bool _isDying = false;   // from a fatal hit until he stands again
    bool _wasMovement = false;
};

}   // namespace battle
