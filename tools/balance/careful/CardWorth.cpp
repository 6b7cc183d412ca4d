/*
 * Puts a number on one way to use a card, in points of health. WorthOf looks up the card's type in
 * kKinds and calls the method of Scales that the row names: Strikes for blows, with a Blow telling
 * what is special, or a method of its own for the rest. Besides the value, the method fills in
 * where he ends up, what points he has left and which foes need no longer be feared. The price of
 * the rest of the turn is not counted here; the caller weighs it from those fields.
 */
#include "CardWorth.h"

#include <fmt/format.h>

#include <algorithm>

#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/abilities/AbilityController.h"
#include "rules/abilities/CardHandService.h"
#include "rules/enemies/IAIController.h"
#include "rules/hazards/Obstacles.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/ITileMap.h"
#include "rules/map/TileMapAreaUtils.h"
#include "rules/records/ActionPoints.h"
#include "rules/records/Stun.h"

namespace battle {

namespace {

constexpr float kOwnWoundCosts = 2.5f;   // for each point
constexpr float kKillWorth = 1.2f;       // of the blows that it spares him
constexpr float kKillByBlastWorth = 1.5f;
constexpr float kPriestWorth = 4;   // he would heal the others
constexpr float kChestWorth = 3, kChestBlowWorth = 0.6f;
constexpr float kWallBlowWorth = 0.15f;   // nothing falls with it but the way that it bars

float Points(int value) { return static_cast<float>(value); }

/// What sets one blow apart from another.
struct Blow {
    bool Stuns = false;
    bool Runs = false;     // ends before whom he strikes
    bool Taunts = false;   // who is taunted strikes at once
    int Pushes = 0;        // tiles
    int Refund = 0;        // points for a kill
    float Price = 0;       // what it takes from him
};

// Serves for one choice and one call: Worth moves the outcome out, so nothing may be asked of the
// object afterwards. The situation and the choice are held by reference and must outlive it.
class Scales {
public:
    Scales(const Situation& now, const Choice& choice)
        : _now(now), _choice(choice), _card(choice.Ability.Card()), _main(_card.MainValue()) {
        _outcome.Rest = choice.Stand.Tile;
        // A step costs one point: with 6 points, 2 steps and a card for 3, one is left.
        _outcome.PointsLeft = now.Hero().ActionPointsService().Point() - choice.Stand.Steps - choice.Ability.Cost();
    }

    using Result = std::optional<Outcome>;

    // On himself

    Result Heals() {
        const HeroPresenter& hero = _now.Hero();
        // Only health that he lacks counts: a card of 10 is worth 3.6 when 4 are missing, and
        // nothing at full health.
        return Worth(0.9f * Points(std::min(_main, hero.MaxHp() - hero.CurrentHp())));
    }
    Result Shields() {
        const TilePosition rest = _now.BestRest(_outcome.Rest, _outcome.PointsLeft, {}).Tile;
        // A shield is worth no more than the blows it may meet, with some room to spare: 10 points
        // against a danger of 4 count as 0.9 * 5.2 = 4.68.
        return Worth(0.9f * std::min(Points(_main), 1.3f * _now.Danger(rest, {})));
    }
    Result Concentrates() {   // when there is little else to do with what is left
        // Adding the steps back gives the points left after the card alone, so the walk does not
        // make it look like a last resort.
        return Worth(_outcome.PointsLeft + _choice.Stand.Steps <= 1 ? 4.f : 1.5f);
    }
    Result Prays() {
        // Worth(0) is not the same as none: the choice stays in the running and can still win by
        // the place where he stands.
        if (!_now.IsFoeNear(_now.Hero().GetTransformForPosition(_choice.Stand.Tile))) return Worth(0);
        // A prayer of 3 with two attacks still to pay for is worth 6.
        return Worth(Points(_main * AttacksLeft()));
    }
    /// The points that it saves, if his next hands are like this one.
    Result MakesMagicCheap() {
        constexpr float kPointsEachTurn = 5;
        float others = 0, spells = 0, damage = 0, cost = 0;
        for (const IAbilityCard* other : OtherCards()) {
            ++others;
            const CardStatsModel& card = other->Stats();
            const bool isMagic = std::ranges::count(card.EffectAttributes, EffectAttribute::Magic) > 0;
            if (!isMagic || card.EffectType != EffectType::Attack) continue;
            ++spells;
            damage += Points(card.MainValue);
            cost += Points(card.Cost);
        }
        // Also guards the divisions below, for one spell means at least one other card.
        if (spells == 0 || _now.Hero().HasStatus<UltimateMagicStatus>()) return Worth(0);
        // Later turns count half: the fight may be over by then.
        const float spent = Points(_outcome.PointsLeft) + 0.5f * kPointsEachTurn * Points(_main - 1);
        const float saved = spells / others * spent / std::max(1.f, cost / spells - 1);   // one for each spell
        // Damage for each point turns saved points into health. Say 2 of 4 other cards are spells,
        // costing 6 and dealing 16 together, with 4 points left and a main value of 3: spent is 4
        // + 5 = 9, saved is 0.5 * 9 / 2 = 2.25, and the worth is 6.
        return Worth(saved * damage / cost);
    }

    // On a tile

    Result Jumps() {
        if (_now.Map()[_choice.Aim].IsOccupied() || _now.HasHazard(_choice.Aim)) return {};
        _outcome.Rest = _choice.Aim;
        // The leap itself gives nothing. Its gain shows when the caller weighs the rest of the
        // turn from the new tile.
        return Worth(0);
    }
    /// The first who comes over the tile steps on it.
    Result LaysMine() {
        if (!CanLay()) return {};
        for (const auto& threat : _now.Threats()) {
            if (std::ranges::count(_now.WalkOf(threat, _choice.Stand.Tile), _choice.Aim))
                return WaitFor(0.9f * WorthOfHit(threat));
        }
        return {};
    }
    /// It goes off when all have come to him, the sooner the surer.
    Result LaysBomb() {
        if (!CanLay()) return {};
        float worth = 0;
        for (const auto& threat : _now.Threats()) {
            if (!threat.IsFighter()) continue;
            const auto walk = _now.WalkOf(threat, _choice.Stand.Tile);
            // A foe that does not walk is taken where it stands, any other at the last tile of its
            // walk.
            const auto end = walk.empty() ? threat.Foe->Transform() : threat.Foe->GetTransformForPosition(walk.back());
            if (Touches(end, _choice.Aim)) worth += WorthOfHit(threat);
        }
        if (Touches(_now.Hero().GetTransformForPosition(_choice.Stand.Tile), _choice.Aim))
            worth -= kOwnWoundCosts * Points(_main);
        // Near his own bomb he pays 2.5 for each point: two foes hit for 6 each bring 12, his own
        // wound costs 15, and WaitFor turns the -3 down.
        return WaitFor(worth * (_card.Stats().AdditionValue1 > 1 ? 0.5f : 0.8f));
    }

    // On others

    Result Strikes(const Blow& blow) {
        const AbilityUseInfo use = _choice.Ability.GetUseInfo(_choice.Area);
        const auto targets = use.Damageables();
        // An area without anybody in it is no choice at all, whatever the walk there might be good
        // for.
        if (targets.empty()) return {};
        float worth = -blow.Price;
        for (const auto& target : targets) {
            const int damage = target->GetPossibleDamage(use.DamageInfo);
            if (target == &_now.Hero()) worth -= kOwnWoundCosts * Points(damage);
            else if (auto* foe = As<EnemyController>(target.Get())) worth += WorthOfBlow(*foe, damage, blow);
        }
        // Rid also holds foes that are only stunned. No row has both Stuns and Refund now; one
        // that did would be refunded for a stun as well.
        if (!_outcome.Rid.empty()) _outcome.Refund = blow.Refund;
        if (blow.Runs) _outcome.Rest = EndOfRun();
        return Worth(worth);
    }

private:
    Result Worth(float value) {
        _outcome.Value = value;
        return std::move(_outcome);
    }
    /// He has to be there when they come.
    Result WaitFor(float value) {
        if (value <= 0) return {};
        // With no points left the caller cannot reckon with a walk away from the trap. A trap that
        // is worth nothing is no choice.
        _outcome.PointsLeft = 0;
        return Worth(value);
    }

    std::vector<const IAbilityCard*> OtherCards() const {
        std::vector<const IAbilityCard*> cards;
        for (const auto& slot : _now.Hero().CardHandService().CardsInHand()) {
            if (slot->AbilityCard() && slot->AbilityCard() != &_card) cards.push_back(slot->AbilityCard());
        }
        return cards;
    }
    /// How many attacks he can still make with what he has in his hand.
    int AttacksLeft() const {
        std::vector<int> costs;
        for (const IAbilityCard* card : OtherCards()) {
            if (card->Stats().EffectType == EffectType::Attack) costs.push_back(card->Cost());
        }
        std::ranges::sort(costs);
        int count = 0, points = _outcome.PointsLeft;
        // Cheapest first gives the greatest number: with 4 points and costs of 1, 2 and 3, the
        // first two fit and the third leaves -2.
        for (const int cost : costs) count += (points -= cost) >= 0;
        return count;
    }
    // The map shows him where he is now, not at the tile he would walk to, so that tile needs a
    // check of its own.
    bool CanLay() const { return !_now.Map()[_choice.Aim].IsOccupied() && _choice.Aim != _choice.Stand.Tile; }

    bool IsGone(const EnemyController& foe) const { return std::ranges::count(_outcome.Rid, &foe) > 0; }
    // A hit that kills pays the health that was left and the blows it spares: 8 against a health
    // of 5 and an attack of 4 gives 5 + 4.8 = 9.8. The foe then goes into Rid.
    float WorthOfHit(const Threat& threat) {
        const int health = threat.Foe->CurrentHp();
        if (_main < health) return Points(_main);
        _outcome.Rid.push_back(threat.Foe.Get());
        return Points(health) + kKillWorth * threat.Attack;
    }

    float WorthOfBlow(const EnemyController& foe, int damage, const Blow& blow) {
        const bool kills = damage >= foe.CurrentHp();
        // Damage beyond what the foe has left is worth nothing.
        const float dealt = Points(std::min(damage, foe.CurrentHp()));
        // Reckoned before the returns below, so that an object which is no fighter still counts
        // for what its blast does.
        float worth = kills && foe.Mind().BlastArea() ? WorthOfBlast(foe) : 0;
        const EnemyType type = foe.Model().Type();
        if (type == EnemyType::Wall) return worth + kWallBlowWorth * dealt * (1 + 8 * _now.Patience());
        // A foe that an earlier target's blast has already put into Rid must not be paid for
        // twice.
        if (foe.Model().IsSpecialObject() || IsGone(foe)) return worth;

        const float attack = Points(foe.Damage().Value());
        worth += dealt * (type == EnemyType::Chest ? kChestBlowWorth : 1);
        if (type == EnemyType::SkeletonPriest) worth += kPriestWorth;
        if (kills) {
            // A chest pays a flat 3 when it breaks, as no attack is spared: one with 5 health left
            // gives 0.6 * 5 + 3 = 6.
            worth += type == EnemyType::Chest ? kChestWorth : kKillWorth * attack;
            _outcome.Rid.push_back(&foe);
        } else if (blow.Stuns && !foe.HasStatus<StunResistanceStatus>() && !foe.HasStatus<StunStatus>()) {
            worth += WorthOfStun(foe, attack, blow);
            // A stunned foe goes into Rid like a dead one, so the danger of the coming turn is
            // reckoned without it.
            _outcome.Rid.push_back(&foe);
        } else if (blow.Pushes > 0) {
            worth += WorthOfPush(foe, blow.Pushes);
        }
        return worth;
    }
    /// Later turns count less: he may be dead by then.
    float WorthOfStun(const EnemyController& foe, float attack, const Blow& blow) const {
        // The taunted foe's blow comes now, so its danger is charged here; the entry in Rid keeps
        // it from being charged again for the rest.
        if (blow.Taunts) return -_now.DangerOf(foe, _choice.Stand.Tile);
        // The first turn is already paid for through Rid. A stun of 3 turns on an attack of 5 adds
        // 0.4 * 5 * 2 = 4; other cards that stun add nothing more.
        return _card.Type() == CardType::Stun ? 0.4f * attack * Points(_main - 1) : 0;
    }
    /// What lies on the tiles over which it is thrown.
    float WorthOfPush(const EnemyController& foe, int steps) const {
        float worth = _outcome.PointsLeft > 0 ? -2.f : 1.f;   // he could still strike a neighbour
        TilePosition at = foe.Transform().ToTile();
        const TilePosition way = at - _choice.Stand.Tile;
        // Makes a single step away from him, also slantwise: a way of 2 and 0 becomes 1 and 0.
        const TilePosition step{.Z = std::clamp(way.Z, -1, 1), .X = std::clamp(way.X, -1, 1)};
        // Only foes of one tile are taken to move. The flight ends at the edge of the map or
        // before an occupied tile.
        while (steps-- > 0 && foe.Size() == GridSize{1, 1} && _now.Map().PositionIsValid(at + step)) {
            at = at + step;
            if (_now.Map()[at].IsOccupied()) break;
            if (const auto* hazard = As<ObstaclePresenter>(_now.Map()[at].EnvironmentObject()))
                worth += Points(std::min(hazard->Model().AttackDamage, foe.CurrentHp()));
        }
        return worth;
    }
    /// What else falls with a barrel.
    float WorthOfBlast(const EnemyController& source) {
        const int blast = source.Damage().Value();
        const TileMapArea area = source.Mind().BlastArea()->GetArea(_now.Map(), source.Transform(), true);
        float worth = 0;
        for (const auto& threat : _now.Threats()) {
            const EnemyController& foe = *threat.Foe;
            if (&foe == &source || !threat.IsFighter() || !_now.Map().IsAreaContainTileOfObject(foe.Transform(), area))
                continue;
            worth += Points(std::min(blast, foe.CurrentHp()));
            if (blast < foe.CurrentHp()) continue;
            // A blast of 6 on a foe with 4 health and an attack of 5 gives 4 + 7.5 = 11.5.
            worth += kKillByBlastWorth * threat.Attack;
            _outcome.Rid.push_back(&foe);
        }
        if (!area.Contains(_choice.Stand.Tile)) return worth;
        // His own wound weighs more once the blast takes over a quarter of his health: a blast of
        // 6 costs 9 at 20 health, but 4.2 at 30.
        return worth - Points(blast) * (4 * blast > _now.Hero().CurrentHp() ? 1.5f : 0.7f);
    }
    // He runs straight towards the aim until the next tile is occupied or off the map, so he stays
    // put when a foe is right beside him.
    TilePosition EndOfRun() const {
        TilePosition at = _choice.Stand.Tile;
        const TilePosition step = (_choice.Aim - at).Normalized();
        while (_now.Map().PositionIsValid(at + step) && !_now.Map()[at + step].IsOccupied()) at = at + step;
        return at;
    }

    const Situation& _now;
    const Choice& _choice;
    const IAbilityCard& _card;
    const int _main;
    Outcome _outcome;
};

// A row sets one of the two methods. WorthOf takes OnOthers if it is there and otherwise calls
// Otherwise unchecked, so a row with neither must not exist; Blows and Acts see to that.
struct Kind {
    CardType Type;
    Scales::Result (Scales::*OnOthers)(const Blow&) = nullptr;
    Blow How = {};
    Scales::Result (Scales::*Otherwise)() = nullptr;
};

constexpr Kind Blows(CardType type, Blow how = {}) { return {type, &Scales::Strikes, how}; }
constexpr Kind Acts(CardType type, Scales::Result (Scales::*worth)()) { return {.Type = type, .Otherwise = worth}; }

// A row with nothing but a type is a plain blow, judged by damage and kills alone.
constexpr Kind kKinds[] = {
    Blows(CardType::BasicAttack),
    Blows(CardType::StrongAttack),
    Blows(CardType::MassiveAttack),
    Blows(CardType::Exile),
    Blows(CardType::MagicArrow),
    Blows(CardType::Grenade),
    Blows(CardType::FireBall),
    Blows(CardType::Charge, {.Stuns = true, .Runs = true}),
    Blows(CardType::Stun, {.Stuns = true}),
    Blows(CardType::SpearsLightning, {.Stuns = true}),
    Blows(CardType::Mockery, {.Stuns = true, .Taunts = true}),
    Blows(CardType::Kick, {.Pushes = 2}),
    Blows(CardType::SeismoJump, {.Pushes = 1}),
    Blows(CardType::Feint, {.Refund = 2}),
    Blows(CardType::TitansWrath, {.Price = 6}),
    Acts(CardType::Healing, &Scales::Heals),
    Acts(CardType::Shield, &Scales::Shields),
    Acts(CardType::Concentration, &Scales::Concentrates),
    Acts(CardType::Pray, &Scales::Prays),
    Acts(CardType::UltimateMagic, &Scales::MakesMagicCheap),
    Acts(CardType::Blink, &Scales::Jumps),
    Acts(CardType::Mine, &Scales::LaysMine),
    Acts(CardType::Bomb, &Scales::LaysBomb),
};

}   // namespace

std::optional<Outcome> WorthOf(const Situation& now, const Choice& choice) {
    const CardType type = choice.Ability.Card().Type();
    const auto kind = std::ranges::find(kKinds, type, &Kind::Type);
    if (kind == std::end(kKinds)) {
        throw std::invalid_argument(
            fmt::format("tools/balance/careful/CardWorth.cpp: kKinds has no row for {}; say there what it is worth",
                        EnumText(type)));
    }
    Scales scales(now, choice);
    return kind->OnOthers ? (scales.*kind->OnOthers)(kind->How) : (scales.*kind->Otherwise)();
}

}   // namespace battle
