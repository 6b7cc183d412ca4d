#pragma once
#include "rules/view/IEnemyView.h"
#include "stage/view/scene/TileToScreenPoint.h"
#include "stage/view/units/BasicHealthBar.h"
#include "stage/view/units/TileMapObjectView.h"

namespace battle {

struct EnemyLook;

/// One enemy in the scene. All kinds share its template; what sets them apart is a line of a table.
class EnemyView final : public TileMapMovableView, public virtual IEnemyView, public virtual ISeenBody {
public:
    EnemyView(platform::Tweens& tweens, WorldOverlay& overlay) : TileMapMovableView(tweens), _overlay(overlay) {}

    /// Each time it is taken from the pool; `look` stays where it is.
    void Initialize(UnitStage& stage, const EnemyLook& look, EnemyMode mode);
    /// Once, when its enemy has done with it.
    Event<EnemyView&> EventDispose;

    GridSize Size() const override;
    std::optional<WorldPoint> Meet(const platform::SceneRay& ray) const override;
    void SetPresenter(IPresentableEnemy& enemy) override;
    void Dispose() override;
    void EnableView() override { Owner().SetActive(true); }
    void DisableView() override { Owner().SetActive(false); }
    void SetActiveShadow(bool active) override;
    void StopAnimation() override;
    float AdditionalAnimationTimeOut() const override;
    float AdditionalRangeAttackMoveSpeed() const override;

    Task<> TryPlayDamageEffect(int damage, CancellationToken ct) override;
    Task<> TryPlayHealEffect(int value, CancellationToken ct) override;

    /// What a blow that the player aims would leave. None: he aims no more.
    void ShowPossibleHp(std::optional<int> health);

    // Actions
    PlayingAnimation AttackAnimation(CancellationToken ct) override;
    PlayingAnimation PlayAbility(CancellationToken ct) override;
    PlayingAnimation PlayAdditionalAnimationAsync(int index, CancellationToken ct) override;
    Task<> SpawnAnimationAsync(CancellationToken ct) override;
    Task<> DamageAnimation(CancellationToken ct) override;
    Task<> BlockAnimation(bool playDamageSound, CancellationToken ct) override;
    Task<> DeathAnimation(CancellationToken ct, bool selfDeath) override;
    Task<> VictoryAnimation() override;
    Task<> ShootArrowAsync(WorldPoint to, CancellationToken ct) override;
    Task<> ShootFireballAsync(WorldPoint to, CancellationToken ct) override;
    Task<> ThrowKnifeAsync(WorldPoint to, CancellationToken ct) override;

    void StartSpinAnimation() override;
    void StopSpinAnimation() override;

    // Marks
    void ShowDelayDamage(std::span<const TilePosition> tiles) override;
    void TryHideDelayDamage() override;
    void ShowDamageArea(const TileMapArea& area) override;
    void TryHideDamageArea() override;
    void ShowFireballDelayDamage(const TileMapArea& area) override;
    void HideFireballDelayDamage() override;

protected:
    void OnEnable() override { ShowPlate(true); }
    void OnDisable() override { ShowPlate(false); }

private:
    CharacterAnimationStatesController& States() const override { return *_states; }
    const std::string& MoveSound() const override;
    const std::string& RollSound() const override;
    void Unbind();
    /// Both on the floor; the template lifts it to the height of a breast.
    Task<> ShootAsync(std::string templateName, WorldPoint from, WorldPoint to, CancellationToken ct);
    /// With its sound, to the end.
    Task<> PlayWhole(PlayingAnimation animation, const std::string& sound, CancellationToken ct);
    Task<> FollowDamage(const ReactiveProperty<int>& damage, CancellationToken ct);
    void ShowPlate(bool shown);
    void HideMarks();   // what it meant to strike is safe now

    WorldOverlay& _overlay;
    platform::Handle<EnemyAnimationStatesController> _states;
    platform::TemplateName _plate, _arrow, _knife, _fireball;

    const EnemyLook* _look = nullptr;
    bool _inUse = false;
    platform::Handle<BasicHealthBar> _healthBar;
    CancellationSource _binding;   // to the enemy of the moment
    LoopSound _spinning;

    BOOST_DESCRIBE_CLASS(EnemyView, (TileMapMovableView), (), (), (_states, _plate, _arrow, _knife, _fireball))
};

/// Shows what a blow would leave, on its enemy's plate, and a line around him. It is asked for while the player aims,
/// so it does not wait.
class PossibleHpEffectView final : public EffectPlayer {
public:
    Task<> ShowAsync(EffectContext context, CancellationToken ct) override;
    void Hide() override;

private:
    platform::Handle<EnemyView> _enemy;
    BOOST_DESCRIBE_CLASS(PossibleHpEffectView, (EffectPlayer), (), (), (_enemy))
};

}   // namespace battle
