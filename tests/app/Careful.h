/*
 * Drives the hero in test battles by scoring what he could do now, each card in hand from each
 * tile he can walk to and at each aim, against simply walking to the best resting tile. The views
 * record the tiles that enemies and obstacles mark, and the stage puts the recording scene into
 * the battle container, where Act looks it up. Act turns the living foes into damage grids with
 * Read, prices candidates with the WorthOf functions, and compares resting places before and after
 * the card. It carries out one choice per call and reads the battle afresh in the next, so only
 * the mood, the waiting post and the dropped-hand flag live on between calls.
 */
#pragma once
// A player who thinks: reads the marked tiles, knows how far each foe reaches, and ends his turn where it hurts least.
#include <array>
#include <cmath>

#include "Fights.h"
#include "rules/CardType.h"
#include "rules/hazards/Obstacles.h"
#include "rules/map/AreaCalculators.h"
#include "rules/map/TileMapAreaUtils.h"
#include "rules/records/ActionPoints.h"
#include "rules/records/Stun.h"
#include "rules/still/StillScene.h"
#include "rules/still/StillScreen.h"

namespace battle {

// Read finds this view by a cast, so a foe shown through another kind of view adds no marked tiles
// to the danger.
class MarkedEnemyView final : public StillEnemyView {
public:
    using StillEnemyView::StillEnemyView;
    void ShowDelayDamage(std::span<const TilePosition> tiles) override { Marked.assign(tiles.begin(), tiles.end()); }
    void TryHideDelayDamage() override { Marked.clear(); }
    void ShowFireballDelayDamage(const TileMapArea& area) override { Marked = area.TilesPositions; }
    void HideFireballDelayDamage() override { Marked.clear(); }
    void ShowDamageArea(const TileMapArea& area) override { Marked = area.TilesPositions; }
    void TryHideDamageArea() override { Marked.clear(); }
    // Holds the latest marking, whichever of the three Show calls made it. A new one replaces the
    // old, and any Hide call empties the list.
    std::vector<TilePosition> Marked;
};
class MarkedObstacleView final : public StillObstacleView {
public:
    using StillObstacleView::StillObstacleView;
    void ShowDelayDamage(std::span<const TilePosition> tiles) override { Marked.assign(tiles.begin(), tiles.end()); }
    void TryHideDelayDamage() override { Marked.clear(); }
    std::vector<TilePosition> Marked;
    // The scene overwrites this from the spawn level when it makes the view.
    int Damage = 6;
};
class WatchedScene final : public StillScene {
public:
    Ref<IEnemyView> GetView(EnemyType type, EnemyMode) override {
        // These three types get a 2 by 2 view, everything else 1 by 1. Read takes its separate
        // branch for large foes when the foe's size is not 1 by 1.
        const bool large =
            type == EnemyType::UndeadKing || type == EnemyType::MineLord || type == EnemyType::DemonFattyBoss;
        return New<MarkedEnemyView>(large ? GridSize{2, 2} : GridSize{1, 1});
    }
    Ref<IObstacleView> GetView(const ObstacleSpawnInfo& info) override {
        auto view = New<MarkedObstacleView>(info.Direction);
        // The hero's estimate of a hit from this obstacle: level 1 counts as 6, level 3 as 8.
        view->Damage = 5 + info.Level;
        Obstacles.push_back(view);
        return view;
    }
    using StillScene::GetView;
    // Views are added and not taken out again here. One that has hidden its marks has an empty
    // list and so adds nothing to the danger.
    std::vector<Ref<MarkedObstacleView>> Obstacles;
};
class WatchedStage final : public StillStage {
public:
    void Prepare(Container& battle, engine::PrecedentContext&) override {
        const auto screen = New<StillScreen>();
        screen->Resurrection = Resurrection;
        // One screen object answers for its own type and for all four interfaces, so whoever asks
        // for any of them shares the same state.
        battle.Instance<StillScreen, IBattleScreen, IBattleScreenHints, INotificationView, IBattleUiNavigation>(screen);
        // Registered under the concrete type as well as the interface, because Act asks the
        // container for WatchedScene to get at the obstacle marks.
        battle.Instance<WatchedScene, IBattleScene>(New<WatchedScene>());
    }
};

class Careful : public Player {
public:
    using Player::Player;
    // Weight of the expected damage when resting places are compared: 0 ignores it, 2 counts it
    // double. Like the two settings below it is static, so a change applies to every Careful at
    // once.
    static inline float Caution = 1.0f;
    static inline int Lapses = 33;   // turns of a hundred in which he thinks of nothing but his blow
    static inline float Noise = 0;   // how much he misjudges each choice, as a share of its worth

protected:
    using Grid = std::vector<float>;
    // Row by row: on a map 8 tiles wide, Z 2 and X 3 give 2 * 8 + 3 = 19. The position must be on
    // the map, since the grids are indexed with the result unchecked.
    int Index(TilePosition t) const { return t.Z * Map.Width() + t.X; }

    // A snapshot of one living foe, made anew in each Act. Holding the Ref keeps the foe alive
    // while the lists named gone point to it.
    struct Threat {
        Ref<EnemyController> Foe;
        Grid Reach;   // by tile: what it would hit with there
        float Attack = 0;
        bool Comes = false;   // walks up to the hero in its turn
    };

    // Keeps the larger value instead of summing, because a foe that can reach a tile from several
    // places still hits there once. Positions off the map are dropped, so callers may pass offsets
    // over the edge.
    void Add(Grid& grid, TilePosition at, float value) const {
        if (Map.PositionIsValid(at)) {
            float& v = grid[static_cast<std::size_t>(Index(at))];
            v = std::max(v, value);
        }
    }

    /// How many tiles far a foe of one tile strikes: straight ahead, and all around.
    struct Arm {
        int Cross = 1, Square = 0;
        bool Reaches(TilePosition from, TilePosition to) const {
            const int x = std::abs(from.X - to.X), z = std::abs(from.Z - to.Z);
            // With Cross 2 and Square 0, a tile two ahead is reached but a diagonal neighbour is
            // not: there max is 1 and min is 1. With Square 1 the diagonal neighbour is reached as
            // well.
            return std::max(x, z) <= Square || (std::min(x, z) == 0 && x + z <= Cross);
        }
    };
    // A field that is not named keeps its default, so Square 1 still has Cross 1, which lies
    // within the square anyway. The default case strikes the four direct neighbours.
    static Arm ArmOf(EnemyType type) {
        switch (type) {
            case EnemyType::SkeletonBerserk:
            case EnemyType::DemonFatty:
                return {.Cross = 2};
            case EnemyType::GhoulFighter:
            case EnemyType::GhoulMiner:
            case EnemyType::DemonImp:
            case EnemyType::SkeletonPriest:
                return {.Square = 1};
            case EnemyType::GhoulWarden:
            case EnemyType::ZombieMurderer:
                return {.Square = 2};
            case EnemyType::RottingGhoul:
                return {.Cross = 9};
            default:
                return {};
        }
    }

    // Marked tiles are entered first and count even for a foe that returns early below. What it
    // could do by walking and striking is added only for those that pass all the checks.
    Threat Read(const Ref<EnemyController>& foe) const {
        Threat threat{foe, Grid(static_cast<std::size_t>(Map.Width() * Map.Length()), 0.f)};
        const auto& model = foe->Model();
        const auto attack = static_cast<float>(foe->Damage().Value());
        threat.Attack = attack;
        if (const auto* view = As<MarkedEnemyView>(&foe->EnemyView())) {
            for (const auto tile : view->Marked) Add(threat.Reach, tile, attack);
        }
        if (model.Type() == EnemyType::Bomb) {   // of his own; it ticks
            for (const auto& tile : Map.Tiles()) {
                if (Near(foe, tile->Position())) Add(threat.Reach, tile->Position(), attack);
            }
        }
        if (model.IsSpecialObject() || model.Type() == EnemyType::Chest) return threat;
        // A foe that loses its turn keeps its marked tiles in the grid, but neither walks nor
        // strikes from new places.
        if (foe->HasStatus<StunStatus>() || foe->HasStatus<SkipTurnStatus>()) return threat;
        const EnemyType type = model.Type();
        // Only the tiles already marked are dangerous from such a foe. Comes stays false, so
        // WalkOf treats it as standing still.
        if (model.CombatType() == CombatType::Range) return threat;   // aims first
        threat.Comes = type != EnemyType::SkeletonPriest;
        std::vector<TilePosition> from;
        Map.GetReachableArea(foe->Transform(), model.Speed(), from);
        const bool large = foe->Size() != GridSize{1, 1};
        // Its present place is added so that a blow without a step counts too. For a large foe
        // this is a corner tile, and the offsets below are measured from it.
        from.push_back(large ? foe->Transform().Tiles().First() : foe->Transform().ToTile());
        // This type strikes from where it stands, so the walking area is thrown away; Comes is
        // false for it as well.
        if (type == EnemyType::SkeletonPriest) from = {foe->Transform().ToTile()};
        if (type == EnemyType::MineLord) {   // his roar costs whoever keeps away a turn
            for (const auto& tile : Map.Tiles()) {
                const auto place = Hero.GetTransformForPosition(tile->Position());
                // Distant tiles cost one and a half attacks here, which makes keeping away worse
                // than taking a plain blow. With attack 8 they cost 12.
                if (Map.GetDistance(foe->Transform(), place) >= static_cast<float>(model.Range()))
                    Add(threat.Reach, tile->Position(), 1.5f * attack);
            }
        }
        const Arm arm = ArmOf(type);
        for (const auto at : from) {
            // The body covers at and the next tile along both axes. From Z 3, X 4 it hits X 2, 3,
            // 6 and 7 in rows 3 and 4, and likewise in Z, but no diagonals. ArmOf plays no part
            // for large foes.
            if (large) {
                for (int a = 0; a < 2; ++a) {
                    for (int d = 1; d <= 2; ++d) {
                        Add(threat.Reach, {at.Z + a, at.X - d}, attack);
                        Add(threat.Reach, {at.Z + a, at.X + 1 + d}, attack);
                        Add(threat.Reach, {at.Z - d, at.X + a}, attack);
                        Add(threat.Reach, {at.Z + 1 + d, at.X + a}, attack);
                    }
                }
                continue;
            }
            for (const auto step : kNeighbours) {
                // The line ends at the map's edge but not at occupied tiles, so a foe behind
                // another is still reckoned to reach through.
                for (int d = 1; d <= arm.Cross; ++d) {
                    const TilePosition t = at + step * d;
                    if (!Map.PositionIsValid(t)) break;
                    Add(threat.Reach, t, attack);
                }
            }
            // With Square 0 this enters just the tile itself, so ground the foe could step on
            // counts as dangerous too.
            for (int z = -arm.Square; z <= arm.Square; ++z)
                for (int x = -arm.Square; x <= arm.Square; ++x) Add(threat.Reach, {at.Z + z, at.X + x}, attack);
        }
        return threat;
    }

    /// The tiles on which the foe will step if the hero ends his turn there.
    std::vector<TilePosition> WalkOf(const Threat& threat, TilePosition stand) const {
        const TileMapRectTransform& from = threat.Foe->Transform();
        const int speed = threat.Foe->Model().Speed();
        // An empty walk means that the foe stays put, and WorthOfBomb then judges it by its
        // present position.
        if (!threat.Comes) return {};
        std::vector<TilePosition> reach, walk;
        Map.GetReachableArea(from, speed, reach);   // nearest first
        // Its own tile goes to the front, so a foe that can already strike is found at begin and
        // does not walk.
        reach.insert(reach.begin(), from.ToTile());
        const Arm arm = ArmOf(threat.Foe->Model().Type());
        // As the list runs from near to far, this picks the closest tile from which the arm
        // reaches the hero.
        const auto place = std::ranges::find_if(reach, [&](TilePosition tile) { return arm.Reaches(tile, stand); });
        if (place == reach.begin()) return {};
        // If no tile within one turn will do, the foe is taken to head for the hero, and the loop
        // below cuts the way off after as many tiles as its speed.
        const Path way = place == reach.end() ? Map.GetBestPath(from, Hero.GetTransformForPosition(stand))
                                              : Map.GetPath(from, threat.Foe->GetTransformForPosition(*place));
        for (const auto& step : way.Points) {
            if (static_cast<int>(walk.size()) < speed) walk.push_back(step.ToTile());
        }
        return walk;
    }
    /// What that much damage to the foe is worth, and whether it removes him.
    static float WorthOfHit(const Threat& threat, int damage, std::vector<const EnemyController*>& gone) {
        const int health = threat.Foe->CurrentHp();
        if (damage < health) return static_cast<float>(damage);
        gone.push_back(threat.Foe.Get());
        return static_cast<float>(health) + 1.2f * threat.Attack;
    }
    /// The first who comes over the tile steps on it.
    float WorthOfMine(const std::vector<Threat>& threats, TilePosition stand, TilePosition at, int damage,
                      std::vector<const EnemyController*>& gone) const {
        for (const auto& threat : threats) {
            // Only one foe can set it off, so the search ends with the first in list order whose
            // walk crosses the tile. The tenth taken off stands for the chance that he goes
            // another way.
            if (std::ranges::count(WalkOf(threat, stand), at)) return 0.9f * WorthOfHit(threat, damage, gone);
        }
        return 0;
    }
    /// It goes off when all have come to him, the sooner the surer.
    float WorthOfBomb(const std::vector<Threat>& threats, TilePosition stand, TilePosition at,
                      const CardStatsModel& bomb, std::vector<const EnemyController*>& gone) const {
        float worth = 0;
        for (const auto& threat : threats) {
            if (threat.Foe->Model().IsSpecialObject()) continue;
            const auto walk = WalkOf(threat, stand);
            // Foes are judged by where their walk ends, not by tiles they pass on the way, since
            // the blast comes after they have moved.
            const bool hit = walk.empty() ? Near(threat.Foe, at) : Touches(walk.back(), at);
            if (hit) worth += WorthOfHit(threat, bomb.MainValue, gone);
        }
        // The hero stays at the spot he throws from, so his own hit is charged at two and a half
        // times the damage before the discount for the delay.
        if (Touches(stand, at)) worth -= 2.5f * static_cast<float>(bomb.MainValue);
        // For example, 14 worth of hits becomes 11.2 when AdditionValue1 is 1 and 7 when it is 2.
        return worth * (bomb.AdditionValue1 > 1 ? 0.5f : 0.8f);
    }
    /// What lies on the tiles over which a push from there throws the foe.
    float WorthOfPush(const EnemyController& foe, TilePosition stand, int steps) const {
        TilePosition at = foe.Transform().ToTile();
        // Only the sign of the offset counts: from Z 3, X 2 against a foe at Z 3, X 4 the push
        // goes one tile in X at a time.
        const TilePosition step{.Z = std::clamp(at.Z - stand.Z, -1, 1), .X = std::clamp(at.X - stand.X, -1, 1)};
        float worth = 1;
        // A large foe is not moved in this reckoning, so its push is worth the bare 1 from above.
        // The edge of the map and an occupied tile also end the slide.
        while (steps-- > 0 && foe.Size() == GridSize{1, 1} && Map.PositionIsValid(at + step)) {
            at = at + step;
            if (Map[at].IsOccupied()) break;
            if (const auto* hazard = As<ObstaclePresenter>(Map[at].EnvironmentObject()))
                worth += static_cast<float>(std::min(hazard->Model().AttackDamage, foe.CurrentHp()));
        }
        return worth;
    }
    /// What the points that it saves could deal, if his next hands are like this one.
    float WorthOfCheapMagic(const IHandSlot& slot, int points) const {
        constexpr float kPointsEachTurn = 5;
        float others = 0, spells = 0, damage = 0, cost = 0;
        for (const auto& other : Hero.CardHandService().CardsInHand()) {
            // The card being judged is left out, for it will be gone from the hand when the others
            // are cast.
            if (other.Get() == &slot || !other->AbilityCard()) continue;
            ++others;
            const CardStatsModel& card = other->AbilityCard()->Stats();
            const bool isMagic = std::ranges::count(card.EffectAttributes, EffectAttribute::Magic) > 0;
            if (!isMagic || card.EffectType != EffectType::Attack) continue;
            ++spells;
            damage += static_cast<float>(card.MainValue);
            cost += static_cast<float>(card.Cost);
        }
        // Without an attack spell there is nothing to save on, and this also keeps the divisions
        // below from a zero count. A second casting while the status lasts is worth nothing.
        if (spells == 0 || Hero.HasStatus<UltimateMagicStatus>()) return 0;
        // Later turns count half: the fight may be over by then.
        const float laterTurns = static_cast<float>(slot.AbilityCard()->MainValue() - 1);
        // With 3 points left and a MainValue of 3 this is 3 + 0.5 * 5 * 2 = 8.
        const float spent = static_cast<float>(points) + 0.5f * kPointsEachTurn * laterTurns;
        // If 2 of 4 other cards are spells that cost 6 together, the average is 3, or 2 when made
        // cheaper. Half of the 8 points then pays for 2 casts, which save 2 points. If the two
        // deal 14, a point is worth 14 / 6, so the result is about 4.7.
        const float saved = spells / others * spent / std::max(1.f, cost / spells - 1);   // one for each spell
        return saved * damage / cost;
    }
    /// How many attacks he can still make with what he has in his hand.
    int AttacksLeft(const IHandSlot& besides, int points) const {
        std::vector<int> costs;
        for (const auto& slot : Hero.CardHandService().CardsInHand()) {
            if (slot.Get() != &besides && slot->AbilityCard() &&
                slot->AbilityCard()->Stats().EffectType == EffectType::Attack)
                costs.push_back(slot->AbilityCard()->Cost());
        }
        // Paying for the cheapest first gives the largest number of attacks. Costs of 1, 2 and 3
        // with 4 points leave 3, 1 and -2, so the count is 2.
        std::ranges::sort(costs);
        int count = 0;
        for (const int cost : costs) count += (points -= cost) >= 0;
        return count;
    }

    // Carries out at most one card, with the walk to its tile, or a change of hand, or the final
    // walk. It returns false after that final walk, and also when an interrupted walk to a card's
    // tile has used no points.
    Task<bool> Act(CancellationToken ct) override {
        const int round = Services.Get<TurnController>().HeroTurn().RoundNumber();
        // The mood is drawn once a round, so all calls in that round agree on whether he is
        // careless. The waiting post also ends with the round.
        if (round != _round) {
            _round = round;
            _lapse = _mood.Below(100) < Lapses;
            _post.reset();
        }
        const float caution = _lapse ? 0.f : Caution;
        const int tiles = Map.Width() * Map.Length();
        std::vector<Threat> threats;
        int fighters = 0;
        for (const auto& foe : Services.Get<EnemyLifecycleController>().Enemies()) {
            if (foe->IsDead()) continue;
            threats.push_back(Read(foe));
            // Special objects stay in the list for their damage, but do not count as opponents
            // whose fall ends the fight.
            fighters += !foe->Model().IsSpecialObject();
        }
        Grid ground(static_cast<std::size_t>(tiles), 0.f);
        for (const auto& view : Services.Get<WatchedScene>().Obstacles)
            for (const auto t : view->Marked) Add(ground, t, static_cast<float>(view->Damage));
        // What the marks and the reach of the foes cost on a tile.
        const auto danger = [&](TilePosition at, const std::vector<const EnemyController*>& gone) {
            // Overlapping obstacles count once, at their highest damage, while different foes add
            // up. Foes in gone are passed over: that is how a kill or a stun makes a tile better.
            float sum = ground[static_cast<std::size_t>(Index(at))];
            for (const auto& threat : threats) {
                if (std::ranges::find(gone, threat.Foe.Get()) != gone.end()) continue;
                sum += threat.Reach[static_cast<std::size_t>(Index(at))];
            }
            const auto missing = static_cast<float>(Hero.CurrentHp());
            // With 10 health left, an expected 9 costs 9 but an expected 10 costs 25, so he
            // accepts much to avoid a tile that could kill him.
            return sum >= missing ? sum + 15 : sum;   // that would be the end
        };
        // How far the nearest foe is, so that he goes to them when nothing else is to do.
        const auto approach = [&](TilePosition at) {
            // Without opponents each tile gets the same 20, and the term then has no influence on
            // the choice.
            float nearest = 20;
            for (const auto& threat : threats) {
                if (threat.Foe->Model().IsSpecialObject()) continue;
                const bool hunts = threat.Foe->CombatType() == CombatType::Melee;
                const float d = std::abs(threat.Foe->Transform().FloatPosition.X - static_cast<float>(at.X)) +
                                std::abs(threat.Foe->Transform().FloatPosition.Z - static_cast<float>(at.Z));
                // Melee foes count as one tile farther, since they come by themselves; so he is
                // drawn a little more towards the others.
                nearest = std::min(nearest, d + (hunts ? 1.f : 0.f));
            }
            // In round 5 Patience is 0.4, so a tile of distance costs 0.75. Later the pull grows
            // and can outweigh danger that kept him back before.
            return nearest * (0.35f + Patience());
        };
        const auto hazard = [&](TilePosition t) {
            auto* on = Map[t].EnvironmentObject();
            return on != nullptr;
        };
        // The best end of a turn from there with that many steps left.
        std::unordered_map<int, std::vector<TilePosition>> ways;
        const auto rest = [&](TilePosition from, int steps, const std::vector<const EnemyController*>& gone) {
            // The steps fit in the 16 values kept for each tile: index 19 with 3 steps gives 307.
            // More than 15 share a key, which is right because the search below is capped at 15
            // too.
            const int key = Index(from) * 16 + std::clamp(steps, 0, 15);
            auto found = ways.find(key);
            if (found == ways.end()) {
                std::vector<TilePosition> reach;
                if (steps > 0) Map.GetReachableArea(Hero.GetTransformForPosition(from), std::min(steps, 15), reach);
                std::erase_if(reach, hazard);
                // Added after the tiles with objects are removed, so there is a result even when
                // he stands on such a tile or cannot step away.
                reach.push_back(from);
                found = ways.emplace(key, std::move(reach)).first;
            }
            std::pair<float, TilePosition> best{1e9f, from};
            for (const auto t : found->second) {
                // The 0.05 keeps him from walking for no real benefit. The 4 ties him to the place
                // where he waits for his mine or bomb, unless staying is clearly worse.
                const float cost = caution * danger(t, gone) + approach(t) + (t == from ? 0.f : 0.05f) +
                                   (_post && t != *_post ? 4.f : 0.f);
                if (cost < best.first) best = {cost, t};
            }
            return best;
        };

        const int points = Hero.ActionPointsService().Point();
        const TilePosition here = Hero.Transform().ToTile();
        // The measure for all cards: the cost of the best resting place if he plays nothing and
        // may spend all his points on steps.
        const auto idle = rest(here, points, {});
        struct {
            // A choice must beat this score, so an empty Slot after the loops means that no card
            // was worth playing.
            float Score = 0.05f;
            Ref<IHandSlot> Slot;
            TileMapArea Area;
            TilePosition Stand;
            TileMapRectTransform To;
            bool Walk = false;
        } best;
        std::vector<TilePosition> stands;
        if (points > 0 && Hero.CanMove()) Map.GetReachableArea(Hero.Transform(), points, stands);
        std::erase_if(stands, hazard);
        // Put in after the filter and at the front: he can act from where he is whatever lies
        // there, and on equal scores the earlier place wins.
        stands.insert(stands.begin(), here);
        std::vector<std::pair<TilePosition, int>> reached;
        for (const auto t : stands) {
            const Path way = Map.GetPath(Hero.Transform(), Hero.GetTransformForPosition(t));
            if (t != here && !way.Valid) continue;
            bool trapped = false;
            if (t != here)
                for (const auto& p : way.Points) trapped |= hazard(p.ToTile());
            // Each tile of the path is charged as one point. Ways over a tile with an object are
            // left out even if their end is free, because he would have to walk through it.
            if (!trapped) reached.emplace_back(t, t == here ? 0 : static_cast<int>(way.Points.size()));
        }
        for (const auto& slot : Hero.CardHandService().CardsInHand()) {
            if (!slot->EnoughAp()) continue;
            const AbilityController& ability = Services.Get<AbilitiesHandler>().GetAbilityController(*slot);
            const CardType type = slot->AbilityCard()->Type();
            const int cost = ability.Cost(), main = slot->AbilityCard()->MainValue();
            const auto& aim = ability.AreaCalculator();
            // A trial aim at the default position. If the area covers every tile, neither aim nor
            // standing place matters, so such a card is tried once, from here, and skips the check
            // for a valid aim.
            const auto first = aim.GetAffectedArea(Map, Hero.Transform(), TileMapRectTransform(TilePosition{}));
            const bool wholeMap = static_cast<int>(first.TilesPositions.size()) == tiles;
            for (const auto& [stand, steps] : reached) {
                if (steps + cost > points || (wholeMap && stand != here)) continue;
                const TileMapRectTransform place = Hero.GetTransformForPosition(stand);
                const TileMapArea aims = wholeMap ? TileMapArea({here}) : aim.GetUseArea(Map, place);
                for (const auto at : aims.TilesPositions) {
                    const auto area = aim.GetAffectedArea(Map, place, TileMapRectTransform(at));
                    if (!wholeMap && !aim.IsValidToUse(Map, aims, area)) continue;
                    // What remains for steps after the card; rest uses it to see whether he can
                    // still get away.
                    int left = points - steps - cost;
                    std::vector<const EnemyController*> gone;
                    TilePosition after = stand;
                    int refund = 0;
                    float value = 0;
                    if (type == CardType::Healing) {
                        // With 4 health missing, a healing of 10 is worth 3.6; at full health it
                        // is worth nothing.
                        value = 0.9f * static_cast<float>(std::min(main, Hero.MaxHp() - Hero.CurrentHp()));
                    } else if (type == CardType::Shield) {
                        // Worth no more than the damage expected where he would end the turn. A
                        // shield of 5 against a danger of 3 gives 3.9 * 0.9, about 3.5.
                        value =
                            std::min(static_cast<float>(main), 1.3f * danger(rest(stand, left, gone).second, gone)) *
                            0.9f;
                    } else if (type == CardType::Concentration) {
                        // Worth more when at most one point would be left, so he tends to play it
                        // after his other cards.
                        value = points - cost <= 1 ? 4.f : 1.5f;
                    } else if (type == CardType::UltimateMagic) {
                        value = WorthOfCheapMagic(*slot, left);
                    } else if (type == CardType::Pray) {
                        const bool near = std::ranges::any_of(threats, [&](const Threat& threat) {
                            return !threat.Foe->Model().IsSpecialObject() &&
                                   Map.GetDistance(threat.Foe->Transform(), place) <= 2;
                        });
                        // Counts as main extra damage for every attack he can still pay for, and
                        // only with an opponent within 2 tiles.
                        if (near) value = static_cast<float>(main * AttacksLeft(*slot, left));
                    } else if (type == CardType::Blink) {
                        if (Map[at].IsOccupied() || hazard(at)) continue;
                        // The card has no value of its own. It wins only through gain, when
                        // resting from the new tile is better than anything he could walk to.
                        after = at;
                    } else if (type == CardType::Mine || type == CardType::Bomb) {
                        if (Map[at].IsOccupied() || at == stand) continue;
                        value = type == CardType::Mine
                                    ? WorthOfMine(threats, stand, at, main, gone)
                                    : WorthOfBomb(threats, stand, at, slot->AbilityCard()->Stats(), gone);
                        // Without this, one that nobody is expected to meet could still be chosen
                        // for a small gain.
                        if (value <= 0) continue;
                        left = 0;   // he has to wait for them there
                    } else {
                        const AbilityUseInfo use = ability.GetUseInfo(area);
                        const bool stuns = type == CardType::Charge || type == CardType::Stun ||
                                           type == CardType::SpearsLightning || type == CardType::Mockery;
                        const bool pushes = type == CardType::Kick || type == CardType::SeismoJump;
                        std::vector<std::pair<IDamageable*, int>> hits;
                        // Asks each target beforehand what the blow would do to it, so nothing is
                        // struck while choices are compared.
                        for (const auto& target : use.Damageables())
                            hits.emplace_back(target.Get(), target->GetPossibleDamage(use.DamageInfo));
                        if (hits.empty()) continue;
                        for (std::size_t i = 0; i < hits.size(); ++i) {
                            auto [target, damage] = hits[i];
                            if (target == static_cast<IDamageable*>(&Hero)) {
                                // His own health counts two and a half times as much as a foe's.
                                value -= 2.5f * static_cast<float>(damage);
                                continue;
                            }
                            auto* foe = As<EnemyController>(target);
                            if (!foe) continue;
                            const bool kills = damage >= foe->CurrentHp();
                            const auto blastKind = foe->Model().Type();
                            // Killing one of these sets off a blast, whose hits on the foes around
                            // it are credited to the card. Those it kills enter gone, so a later
                            // direct hit in this loop does not count them twice.
                            if (kills && (blastKind == EnemyType::Barrel || blastKind == EnemyType::DemonBomb ||
                                          blastKind == EnemyType::Bomb)) {
                                const auto blast = static_cast<float>(foe->Damage().Value());
                                for (const auto& threat : threats) {
                                    if (threat.Foe.Get() == foe || threat.Foe->Model().IsSpecialObject() ||
                                        !Near(threat.Foe, foe->Transform().ToTile()))
                                        continue;
                                    value += std::min(blast, static_cast<float>(threat.Foe->CurrentHp()));
                                    if (blast >= static_cast<float>(threat.Foe->CurrentHp())) {
                                        value += 1.5f * threat.Attack;
                                        gone.push_back(threat.Foe.Get());
                                    }
                                }
                                const auto me = foe->Transform().ToTile();
                                if (std::abs(me.X - stand.X) <= 1 && std::abs(me.Z - stand.Z) <= 1)
                                    value -= (4 * blast > static_cast<float>(Hero.CurrentHp()) ? 1.5f : 0.7f) * blast;
                            }
                            if (foe->Model().Type() == EnemyType::Wall) {
                                // Walls are poor targets early and good ones late, so that he
                                // breaks through in the end. A hit of 6 is worth about 1.5 in
                                // round 1 and about 6.7 in round 10.
                                value += 0.15f * static_cast<float>(std::min(damage, foe->CurrentHp())) *
                                         (1 + 8 * Patience());
                                continue;
                            }
                            if (foe->Model().IsSpecialObject()) continue;
                            if (std::ranges::find(gone, foe) != gone.end()) continue;
                            const auto attack = static_cast<float>(foe->Damage().Value());
                            value += static_cast<float>(std::min(damage, foe->CurrentHp())) *
                                     (blastKind == EnemyType::Chest ? 0.6f : 1.f);
                            if (blastKind == EnemyType::SkeletonPriest) value += 4;
                            if (kills) {
                                value += blastKind == EnemyType::Chest ? 3.f : 1.2f * attack;
                                gone.push_back(foe);
                            } else if (stuns && !foe->HasStatus<StunResistanceStatus>() &&
                                       !foe->HasStatus<StunStatus>()) {
                                gone.push_back(foe);
                                // The foe still strikes the hero here, so the relief is taken back
                                // for the tile he stands on.
                                if (type == CardType::Mockery) value -= ReachOf(threats, *foe, stand);
                                // Later turns count less: he may be dead by then.
                                if (type == CardType::Stun) value += 0.4f * attack * static_cast<float>(main - 1);
                            } else if (pushes) {
                                value += WorthOfPush(*foe, stand, type == CardType::Kick ? 2 : 1);
                                if (left > 0) value -= 3;   // he could still strike a neighbour
                            }
                        }
                        // The two points lower the price in the score, but are not added to the
                        // steps left for resting.
                        if (type == CardType::Feint && !gone.empty()) refund = 2;
                        if (type == CardType::TitansWrath) value -= 6;
                        // The charge carries him forward, so he rests from where it ends and not
                        // from where it began.
                        if (type == CardType::Charge) after = Before(stand, at);
                    }
                    int fallen = 0;   // whom this ends the fight with
                    for (const auto* foe : gone) fallen += !foe->Model().IsSpecialObject();
                    // The bonus is withheld when the value is -40 or less, so a ruinous blow is
                    // not made attractive by ending the fight.
                    if (fallen >= fighters && value > -40) value += 15;
                    // Positive when the card makes his rest safer or nearer, negative when its
                    // points would have been needed to get away. From 6 down to 2 is a gain of 4.
                    const float gain = idle.first - rest(after, left, gone).first;
                    const float spent = static_cast<float>(cost - refund) + 0.8f * static_cast<float>(steps);
                    // Worth per point, with steps a little cheaper than card points. A value of 6
                    // for a cost of 2 and one step gives 6 / 2.8, about 2.1. The floor of 0.5
                    // avoids dividing by zero for free cards.
                    float score = (value + gain) / std::max(spent, 0.5f);
                    if (value + gain <= 0.3f) continue;
                    // A draw of 0 lowers and one of 2000 raises the score by the full share: Noise
                    // 0.2 gives factors from 0.8 to 1.2.
                    score *= 1 + Noise * (static_cast<float>(_mood.Below(2001)) / 1000.f - 1);
                    if (score > best.Score) {
                        best.Score = score;
                        best.Slot = slot;
                        best.Area = area;
                        best.Stand = stand;
                    }
                }
            }
        }
        if (best.Slot) {
            const auto type = best.Slot->AbilityCard()->Type();
            // Later calls in this round read the post in rest, which makes leaving this tile
            // costly.
            if (type == CardType::Mine || type == CardType::Bomb) _post = best.Stand;
            if (best.Stand != here) {
                const bool stopped = co_await Hero.MoveByPathAsync(
                    Map.GetPath(Hero.Transform(), Hero.GetTransformForPosition(best.Stand)), ct);
                // The area was worked out for best.Stand, so it must not be used from any other
                // tile. The result then tells whether the walk used points.
                if (stopped || Hero.Transform().ToTile() != best.Stand || !best.Slot->EnoughAp())
                    co_return Hero.ActionPointsService().Point() < points;
                // The walk itself may have completed the level, and in that case the card stays
                // unplayed.
                if (co_await Services.Get<ILevelCompleteHandler>().TryCompleteLevelAsync()) co_return true;
            }
            co_await UseCard(best.Slot, best.Area, ct);
            co_return true;
        }
        // A new hand when he could still strike with it.
        if (points >= 4 && idle.second == here && Hero.CanDropCard() && !_dropped) {
            bool near = false;
            for (const auto& threat : threats)
                near |= !threat.Foe->Model().IsSpecialObject() &&
                        Map.GetDistance(threat.Foe->Transform(), Hero.Transform()) <= 2;
            if (near && Hero.TryDropHand()) {
                _dropped = true;
                co_return true;
            }
        }
        _dropped = false;
        if (idle.second != here && Hero.CanMove()) {
            co_await Hero.MoveByPathAsync(Map.GetPath(Hero.Transform(), Hero.GetTransformForPosition(idle.second)), ct);
        }
        co_return false;
    }

private:
    /// Grows with the turns, so that nobody waits for ever.
    float Patience() const {
        // Reaches 0.8 in round 10 and stays at 3 from round 38 on.
        return std::min(3.f, 0.08f * static_cast<float>(Services.Get<TurnController>().HeroTurn().RoundNumber()));
    }
    float ReachOf(const std::vector<Threat>& threats, const EnemyController& foe, TilePosition at) const {
        // The foe must have an entry in threats, for the result of the search is used without a
        // test.
        const auto own = std::ranges::find(threats, &foe, [](const Threat& threat) { return threat.Foe.Get(); });
        return own->Reach[static_cast<std::size_t>(Index(at))];
    }
    // True for the tile itself and its eight neighbours.
    static bool Touches(TilePosition one, TilePosition other) {
        return std::abs(one.X - other.X) <= 1 && std::abs(one.Z - other.Z) <= 1;
    }
    static bool Near(const Ref<EnemyController>& foe, TilePosition at) {
        const auto p = foe->Transform().FloatPosition;
        // The slack of 0.1 absorbs rounding. A small foe at 4 covers tiles 3 to 5; a large one
        // centred at 4.5 covers 3 to 6, the outer ones being 1.5 away.
        const float reach = foe->Size() == GridSize{1, 1} ? 1.1f : 1.6f;
        return std::abs(p.X - static_cast<float>(at.X)) <= reach && std::abs(p.Z - static_cast<float>(at.Z)) <= reach;
    }
    // Goes on from one tile to the next until the following one is occupied or off the map, so the
    // result is the last free tile before whatever stops him.
    TilePosition Before(TilePosition from, TilePosition aimed) const {
        const TilePosition step = (aimed - from).Normalized();
        while (Map.PositionIsValid(from + step) && !Map[from + step].IsOccupied()) from = from + step;
        return from;
    }
    bool _dropped = false, _lapse = false;
    // Differs from any round number of 0 or above, so the first Act draws a mood.
    int _round = -1;
    std::optional<TilePosition> _post;   // where he waits this turn for those who are to meet his mine or bomb
    // A generator of his own, seeded by one draw from the battle's. His later draws for mood and
    // noise therefore leave the battle's sequence alone, and the same battle seed gives the same
    // moods.
    Random _mood{static_cast<std::uint32_t>(Services.Get<Random>().Below(1 << 30))};
};

}   // namespace battle
