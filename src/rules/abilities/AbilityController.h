#pragma once
#include <span>

#include "rules/abilities/IAbilityController.h"
#include "rules/hero/IHeroPresenter.h"
#include "rules/input/IPlayerMarkersPresenter.h"
#include "rules/view/IEffects.h"

namespace base {
class Frames;
class Random;
}   // namespace base

namespace battle {

/// What the cards of one battle act on.
struct AbilityServices {
    ITileMap& TileMap;
    IHeroPresenter& User;
    IPlayerMarkersPresenter& Markers;
    IEnemySpawner& Enemies;
    IObstaclesLifecycleController& Obstacles;
    IBattleSounds& Sounds;
    base::Frames& Frames;
    base::Random& Random;
};

/// The marks on the tiles that a card is about to hit. They go with this object, or earlier.
class DamageMarks {
public:
    DamageMarks(IPlayerMarkersPresenter& markers, const TileMapArea& area) : _markers(&markers) {
        markers.ShowDamage(area);
    }
    DamageMarks(const DamageMarks&) = delete;
    ~DamageMarks() { Hide(); }
    void Hide() {
        if (_markers) std::exchange(_markers, nullptr)->HideDamage();
    }

private:
    IPlayerMarkersPresenter* _markers;
};

/// The base of all kinds of card. A kind says how it is aimed and plays itself out in `Use`; whom it hits and how hard
/// comes from here, for the preview as for the blow. It keeps nothing from one use to the next.
class AbilityController : public virtual IAbilityController {
public:
    explicit AbilityController(const AbilityServices& services) noexcept : _services(services) {}

    /// The card to aim and play from now on, of the controller's kind.
    void SetCard(Ref<IAbilityCard> card);
    IAbilityCard& Card() const final { return *_card; }
    const IAbilityAreaCalculator& AreaCalculator() const final { return *_areaCalculator; }
    AbilityUseInfo GetUseInfo(const TileMapArea& affectedArea) const final;
    void Dispose() override {}   // a use that is still under way reads its card to the end

protected:
    virtual Ref<IAbilityAreaCalculator> Aim() const = 0;   // for the present card
    virtual std::vector<Ref<IDamageable>> GetDamageables(const TileMapArea& affectedArea) const;
    virtual int GetDamageValue(std::span<const Ref<IDamageable>> /*targets*/) const { return Damage(); }

    const AbilityServices& Services() const noexcept { return _services; }
    ITileMap& TileMap() const noexcept { return _services.TileMap; }
    IHeroPresenter& User() const noexcept { return _services.User; }
    IHeroView& View() const { return User().HeroView(); }
    const CardStats& Stats() const { return Card().Stats(); }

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
    static Ref<IAbilityAreaCalculator> AroundHero();
    /// Aimed at any tile of the four straight lines from the hero, hits the whole line.
    static Ref<IAbilityAreaCalculator> AlongLine(int length);

private:
    AbilityServices _services;
    Ref<IAbilityCard> _card;
    Ref<IAbilityAreaCalculator> _areaCalculator;
};

}   // namespace battle
