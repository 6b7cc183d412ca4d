#pragma once
#include "base/Container.h"
#include "rules/BattleRun.h"
#include "rules/LevelEnd.h"
#include "rules/abilities/AbilityDamageCalculator.h"
#include "rules/abilities/CardDeckService.h"
#include "rules/abilities/CardHandService.h"
#include "rules/hero/HeroStatusPresenter.h"
#include "rules/hero/IHeroPresenter.h"
#include "rules/map/DamageCalculator.h"
#include "rules/map/TileMapObject.h"

namespace battle {

class HeroPresenter final : public TileMapMovable, public virtual IHeroPresenter, public virtual IDisposable {
public:
    HeroPresenter(HeroModel& model, IBattleStartCardSet& startCards, const ICardsService& cards, ITileMap& tileMap,
                  ITimeModel& battleTime, IHeroView& view, IBattleSounds& sounds, INotificationView& notificationView,
                  IEnemyDeathTrigger& enemyDeaths, Random& random, Lazy<IHeroObserver> observer);

    IHeroView& HeroView() const override { return *_view; }
    ITimeModel& BattleTime() const override { return _battleTime; }
    battle::HealthService& HealthService() override { return *_health; }
    battle::ActionPointsService& ActionPointsService() override { return *_points; }
    IAbilityDamageCalculator& DamageCalculator() override { return *_cardDamage; }
    ICardHandService& CardHandService() override { return *_hand; }
    ICardDeckService& CardDeckService() override { return *_deck; }

    // The turn
    Task<bool> OnTurnEntry(CancellationToken ct) override;
    Task<> OnTurnEnd(CancellationToken ct) override { return _statuses->OnTurnEnd(std::move(ct)); }
    bool WasMovement() const override { return _wasMovement; }
    void SetWasMovement(bool moved) override { _wasMovement = moved; }

    // Points and cards
    bool TrySpendAp(int count) override { return _points->TrySpend(count); }
    Task<> AddActionPoint(int count, bool showNotification) override;
    void DropCard(IHandSlot& slot) override { _hand->CardPlayed(slot); }
    bool CanDropCard() const override { return _points->EnoughPoints(_model.DropCost); }
    bool TryDropHand() override;
    void UpdateCards() override { _hand->UpdateSlots(); }

    // Statuses
    Task<> TryAddStatus(Ref<IStatus> status, CancellationToken ct) override;
    IStatus* FindStatus(TypeKey kind) const override { return _statuses->FindStatus(kind); }
    std::vector<HeldStatus> HeldStatuses() const override { return _statuses->Held(); }

    // Moves
    Task<> SpawnHero(TilePosition position, CancellationToken ct, bool enableEffects) override;
    bool CanMove() const override { return _points->Point() > 0; }
    Task<> MoveByPathAsync(TilePosition target, CancellationToken ct) override;
    Task<bool> MoveByPathAsync(Path path, CancellationToken ct) override;
    Task<> RollForwardAsync(TileMapRectTransform oldTransform, CancellationToken ct, int steps) override;

    // Damage, death and resurrection
    IDamageable* AsDamageable() noexcept override { return this; }
    // A heal that lands on a dead hero must not save him as a living one, or a restart would revive him for free.
    int CurrentHp() const override { return IsDead() ? 0 : _health->CurrentHealth(); }
    int MaxHp() const override { return _health->MaxHealth(); }
    bool IsDead() const override { return _health->IsDead(); }
    int GetPossibleDamage(const DamageInfo& damage) const override { return _damage->GetPossibleDamage(damage); }
    Task<> InflictDamage(DamageInfo damage, CancellationToken ct) override;
    Task<> TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source, CancellationToken ct,
                            int distance) override;
    Task<> Heal(int value, CancellationToken ct) override;
    Event<>& OnEndInflictDamageEvent() override { return _endInflictDamage; }
    bool IsDying() const override { return _isDying; }
    Task<bool> ResurrectTask() const override { return _resurrection.GetTask(); }
    Task<> Resurrect() override;
    void CancelResurrect() override { CompletionSource<bool>(_resurrection).TrySetResult(false); }

    // For debug tools
    bool Immortality = false;   // against hits, but not against pushes and `Kill`
    void Kill(CancellationToken ct);
    void SetSuperDamageCard(bool on) { _deck->SetSuperDamageCard(on); }
    void SetFreeCard(bool on) { _deck->SetFreeCard(on); }

    void Dispose() override;

private:
    void StepAction() override;
    Task<bool> Inflict(DamageInfo damage, CancellationToken ct);
    Task<> ShowHit(CalculatorResult hit, CancellationToken ct);
    Task<> Finish(bool killed, CancellationToken ct);
    Task<> ShowRising();

    HeroModel& _model;
    ITimeModel& _battleTime;
    INotificationView& _notificationView;
    Lazy<IHeroObserver> _observer;
    Ref<IHeroView> _view;
    // Statuses have routines of their own, which keep these parts alive.
    Ref<AbilityDamageCalculator> _cardDamage;
    Ref<battle::ActionPointsService> _points;
    Ref<battle::HealthService> _health;
    Ref<HeroStatusPresenter> _statuses;
    Ref<CardCostCalculator> _cardCost;
    Ref<battle::CardDeckService> _deck;
    Ref<battle::CardHandService> _hand;
    Ref<battle::DamageCalculator> _damage;   // that he takes

    Event<> _endInflictDamage;
    CompletionSource<bool> _resurrection;
    bool _isDying = false;   // from a fatal hit until he stands again
    bool _wasMovement = false;
};

}   // namespace battle
