#pragma once
#include <functional>
#include <span>
#include <vector>

#include "rules/abilities/IAbilityCard.h"
#include "rules/map/AbilityAreas.h"
#include "rules/map/Damage.h"
#include "rules/view/IAnimations.h"

namespace battle {

class DamageMarks;

/// What the cards of one battle act on.
struct AbilityServices {
    ITileMap& TileMap;
    HeroPresenter& User;
    IPlayerMarkersPresenter& Markers;
    IEnemySpawner& Enemies;
    IObstaclesLifecycleController& Obstacles;
    IBattleSounds& Sounds;
    base::Frames& Frames;
    base::Random& Random;
};

/// What one use of a card hits.
struct AbilityUseInfo {
    TileMapArea TargetArea;
    /// Who stands in the area, asked anew at each call: somebody who has left or died is not hit.
    std::function<std::vector<Ref<IDamageable>>()> Damageables;
    battle::DamageInfo DamageInfo;

    Ref<IDamageable> TryGetDamageable() const {
        const auto all = Damageables();
        return all.empty() ? nullptr : all.front();
    }
};

/// Aims and plays the cards of one kind; it does not take the cost. A kind says how it is aimed and plays itself out in
/// `Use`; whom it hits and how hard comes from here, for the preview as for the blow. It keeps nothing from one use to
/// the next. Its file includes `cards/Card.h`.
class AbilityController : public virtual IDisposable {
public:
    explicit AbilityController(const AbilityServices& services) noexcept : _services(services) {}

    /// The card to aim and play from now on, of the controller's kind.
    void SetCard(Ref<IAbilityCard> card);
    IAbilityCard& Card() const noexcept { return *_card; }
    int Cost() const { return Card().Cost(); }
    int Damage() const { return Card().Damage(); }
    virtual int HealValue() const { return 0; }   // for the preview

    const AbilityAreaCalculator& AreaCalculator() const noexcept { return *_areaCalculator; }
    /// What a use on that area would hit, and how hard: the preview shows it and the use deals it.
    AbilityUseInfo GetUseInfo(const TileMapArea& affectedArea) const;
    virtual Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) = 0;
    Task<> Use(const TileMapArea& affectedArea, CancellationToken ct) {
        return Use(GetUseInfo(affectedArea), std::move(ct));
    }
    void Dispose() override {}   // a use that is still under way reads its card to the end

protected:
    virtual Ref<AbilityAreaCalculator> Aim() const = 0;   // for the present card
    virtual std::vector<Ref<IDamageable>> GetDamageables(const TileMapArea& affectedArea) const;
    virtual int GetDamageValue(std::span<const Ref<IDamageable>> /*targets*/) const { return Damage(); }

    const AbilityServices& Services() const noexcept { return _services; }
    ITileMap& TileMap() const noexcept { return _services.TileMap; }
    HeroPresenter& User() const noexcept { return _services.User; }
    IHeroView& View() const;
    const CardStatsModel& Stats() const { return Card().Stats(); }

    // What most uses consist of
    void PlaySound(const std::string& eventPath, const CancellationToken& ct) const;
    static TilePosition AimedTile(const TileMapArea& affectedArea);
    /// The hero calls out, turns to the aimed tile, and the danger is marked.
    DamageMarks BeginAttack(const AbilityUseInfo& useInfo, const CancellationToken& ct) const;
    /// Waits for the moment of the clip in which the card takes effect.
    static PlayingAnimation UntilCast(PlayingAnimation animation, CancellationToken ct);
    void TurnToHero(IDamageable& target) const;
    /// Everybody who stands there now, all at once.
    static Task<> HitAll(AbilityUseInfo useInfo, CancellationToken ct);
    /// The same, after each has been pushed away from the hero as far as there is room.
    Task<> PushAll(AbilityUseInfo useInfo, int distance, CancellationToken ct) const;
    /// The stun is for who survives the hit.
    static Task<> HitAndStun(Ref<IDamageable> target, DamageInfo damage, int stunDuration, CancellationToken ct);

    /// Aimed anywhere around the hero, hits all eight tiles there.
    static Ref<AbilityAreaCalculator> AroundHero();
    /// Aimed at any tile of the four straight lines from the hero, hits the whole line.
    static Ref<AbilityAreaCalculator> AlongLine(int length);

private:
    AbilityServices _services;
    Ref<IAbilityCard> _card;
    Ref<AbilityAreaCalculator> _areaCalculator;
};

}   // namespace battle
