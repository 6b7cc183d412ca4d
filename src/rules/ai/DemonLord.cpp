#include "base/tasks/Combine.h"
#include "rules/EnemyType.h"
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"

namespace battle {

namespace {

constexpr float kTeleportSeconds = 1;
constexpr float kTeleportSpeed = 100;

/// Eats imps wherever they are, heals by that, and burns eight rays around itself in its next turn.
class DemonLordAIController final : public MeleeAIController {
public:
    explicit DemonLordAIController(Ref<IEnemyModel> model)
        : MeleeAIController(std::move(model), MeleeShapes::Neighbour(EffectAttribute::Fire)) {}

    void Initialize(ITileMap& tileMap, EnemyController& controller) override {
        MeleeAIController::Initialize(tileMap, controller);
        const int toTheEdges = std::max(tileMap.Width(), tileMap.Length());
        _rays = New<XorAreaCalculator>(
            New<AndAreaCalculator>(New<CrossAreaCalculator>(toTheEdges), New<CrossDiagonalAreaCalculator>(toTheEdges)),
            AreaCalculator::SingleTile());
    }
    void Deinitialize() override {
        DisposePreparation();
        MeleeAIController::Deinitialize();
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        if (_explosion) co_await InfernalExplosionAsync(ct);
        if (const auto [imp, place] = SearchTargetToEat(); imp) {
            co_await EatTargetAsync(imp, place, ct);
            co_return;
        }
        const Ref<ITileMapObject> target(GetPathToTarget().TileMapObject);
        if (!CanStrike(target.Get())) {
            if (!Controller().AttackPoints().EnoughPoints(1)) co_return;
            co_await MoveToTarget(ct);
        }
        if (CanStrike(target.Get())) co_await MakeAttack(target, ct);
    }

    /// His blow lands before the gesture that shows it.
    Task<> MakeAttack(Ref<ITileMapObject> target, CancellationToken ct) override {
        View().ShowDamageArea(DamageAreaOf(*target));
        Controller().LookAt(target->Transform());
        Forget(View().AttackAnimation(ct), "a lord's blow");
        if (auto* struck = As<IDamageable>(target.Get()))
            co_await struck->InflictDamage(Hit(EffectAttribute::Fire), ct);
        ThrowIfDead();
        View().TryHideDamageArea();
        Controller().AttackPoints().SpendPoints(1);
    }

private:
    struct Meal {
        Ref<EnemyController> Imp;
        TileMapRectTransform Place;   // beside it
    };

    /// The nearest imp with a free tile around it.
    Meal SearchTargetToEat() const {
        std::vector<Ref<EnemyController>> imps;
        for (const auto& object : TileMap().GetAllObjects(Faction::Villain)) {
            auto* enemy = As<EnemyController>(object.Get());
            if (enemy && enemy->Model().Type() == EnemyType::DemonImp) imps.emplace_back(enemy);
        }
        std::ranges::stable_sort(imps, {}, [this](const auto& imp) { return GetDistance(*imp); });
        for (const auto& imp : imps) {
            for (const TilePosition tile : _ring->GetArea(TileMap(), imp->Transform(), true).TilesPositions) {
                if (!TileMap()[tile].IsOccupied()) return {imp, Controller().GetTransformForPosition(tile)};
            }
        }
        return {};
    }

    Task<> EatTargetAsync(Ref<EnemyController> imp, TileMapRectTransform place, CancellationToken ct) {
        if (GetDistance(*imp) > 1) co_await TeleportAsync(place, ct);
        Controller().LookAt(imp->Transform());
        Forget(View().PlayAbility(ct), "a lord's meal");
        // `Pure`: an imp that resists would survive its own end. No more than it has, because the number is shown.
        const DamageInfo deadly(imp->CurrentHp(), {}, EffectAttribute::Pure);
        co_await WhenAll(imp->InflictDamage(deadly, ct), Controller().Heal(Controller().Damage().Value(), ct));
        ThrowIfDead();
        Controller().Sounds().PlaySound("event:/Combat/Enemies/demon_lord_screams", {});   // the turn may end with it
        if (const ITileMapObject* hero = Hero()) Controller().LookAt(hero->Transform());
        PrepareInfernalExplosion();
    }

    /// Nothing on the way acts, only what lies where it arrives.
    Task<> TeleportAsync(TileMapRectTransform place, CancellationToken ct) {
        Forget(PlayOnce(View().SpawnEffectAsync("teleport_effect", Transform(), std::nullopt, ct)), "a lord's leaving");
        co_await Controller().DelayAsync(kTeleportSeconds, ct);
        ThrowIfDead();
        Controller().Sounds().PlaySound("event:/Combat/Enemies/demon_lord_teleport", ct);
        ForgetCosmetic(PlayOnce(View().SpawnEffectAsync("teleport_effect", place, std::nullopt, ct)),
                       "a lord's arrival");
        co_await WhenAll(View().SpawnAnimationAsync(ct), Controller().MoveWithoutPlaceAsync(place, kTeleportSpeed, ct));
        ThrowIfDead();
        Controller().Place(place);   // ice finds no direction to send him on in
        co_await Controller().PlaceAsync(place, ct);
        ThrowIfDead();
    }

    void PrepareInfernalExplosion() {
        _explosion = _rays->GetArea(TileMap(), Transform(), true);
        View().ShowDamageArea(*_explosion);
        Controller().AttackPoints().SpendPoints(1);
        // Lasts into the next turn, longer than this turn's token.
        _preparation = View().SpawnEffectAsync("infernal_explosion_preparation_effect", Transform(), std::nullopt, {});
    }
    void DisposePreparation() {
        if (const auto effect = std::exchange(_preparation, nullptr)) effect->Dispose();
    }

    Task<> InfernalExplosionAsync(CancellationToken ct) {
        const TileMapArea area = *std::exchange(_explosion, std::nullopt);
        DisposePreparation();
        const auto animation = co_await View().PlayAdditionalAnimationAsync(0, ct);
        co_await animation->EndOfAnimation();
        ThrowIfDead();
        // A large unit burns once for each of its tiles. All are looked up first: a death changes the map.
        std::vector<Ref<IDamageable>> burning;
        std::vector<Task<>> burns;
        for (const TilePosition tile : area.TilesPositions) {
            if (auto* unit = As<IDamageable>(TileMap()[tile].Object())) burning.emplace_back(unit);
            const TileMapRectTransform place = ITileMap::GetObjectPosition({1, 1}, tile);
            burns.push_back(PlayOnce(View().SpawnEffectAsync("infernal_explosion_effect", place, std::nullopt, ct)));
        }
        for (const auto& unit : burning) burns.push_back(unit->InflictDamage(Hit(EffectAttribute::Fire), ct));
        co_await WhenAll(std::move(burns));
        ThrowIfDead();
        View().TryHideDamageArea();
    }

    Ref<IAreaCalculator> _rays;
    Ref<IAreaCalculator> _ring = New<CircumferenceAreaCalculator>(3);
    std::optional<TileMapArea> _explosion;   // goes off in the next turn
    Ref<ISpawnedEffectHandler> _preparation;
};

}   // namespace

Ref<IAIController> EnemyAIs::DemonLord(Ref<IEnemyModel> model) { return New<DemonLordAIController>(std::move(model)); }

}   // namespace battle
