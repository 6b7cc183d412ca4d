/*
 * Chooses the hero's next action by trying out candidates: a card he can pay, a tile to stand on
 * and a tile to aim at from there. `ChooseAsync` runs the search over several frames, `Value`
 * rates what a candidate achieves, `ApCost` what it costs, and the best ratio wins. An action
 * without a slot means that no card was worth playing; `AutoBattle` then takes its path from
 * `ChooseWalk`. The planner only computes, and the caller walks and plays the card.
 */
#include "rules/input/AutoBattlePlanner.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "rules/CardType.h"
#include "rules/EnumText.h"
#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/AbilityController.h"
#include "rules/abilities/CardHandService.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/AbilityAreas.h"
#include "rules/map/AreaCalculators.h"
#include "rules/map/Health.h"
#include "rules/map/TileMapAreaUtils.h"
#include "rules/records/Stun.h"

namespace battle {

namespace {

// A smaller number spreads the search over more frames, a larger one makes each of them longer.
constexpr int kCandidatesPerFrame = 300;
constexpr float kThreatDistance = 4;   // tiles between the centres

bool IsType(const Ref<IHandSlot>& slot, CardType type) {
    return slot->AbilityCard() && slot->AbilityCard()->Type() == type;
}

// Stunning is worth 60% of the enemy's attack, so 6 for an attack of 10, and nothing if he resists
// it.
float StunBonus(const EnemyController& enemy) {
    return enemy.HasStatus<StunResistanceStatus>() ? 0.0f : static_cast<float>(enemy.Model().AttackDamage()) * 0.6f;
}

}   // namespace

std::string AutoBattleAction::ToString() const {
    // An action may have no slot, and a slot may have no card; both are printed as `None`.
    const auto* card = Slot ? Slot->AbilityCard() : nullptr;
    return fmt::format("{}: {}, {}: {}, {}: {}, {}: {}, {}: {}, {}: {}, {}: {}\r \n {}: {}\r \n {}: {} \r \n {}",
                       "EffectPreCost", EffectPerCost(), "TotalDamage", TotalDamage, "Slot",
                       EnumText(card ? card->Type() : CardType::None), "TilePosition", TilePosition.ToString(),
                       "UseAreaTilesPosition", UseAreaTilesPosition.ToString(), "EffectPreCost", EffectPerCost(),
                       "ApCost", ApCost, "Path", Path.ToString(), "EffectedArea", AffectedArea.ToString(), EffectInfo);
}

// What stays the same for all candidates of one slot. `Ability` is only a reference, so a `Card`
// must not outlive the controller.
struct AutoBattlePlanner::Card {
    const AbilityController& Ability;
    CardType Type;
    int Cost;
    bool WholeMap;   // neither the standing tile nor the aim matters
};

AutoBattlePlanner::AutoBattlePlanner(HeroPresenter& hero, ITileMap& tileMap, AbilitiesHandler& abilitiesHandler,
                                     Frames& frames)
    : _hero(hero),
      _tileMap(tileMap),
      _abilitiesHandler(abilitiesHandler),
      _frames(frames),
      _bombArea(New<AroundTargetAffectedAreaCalculator>(New<CircumferenceAreaCalculator>(3))) {}

Task<AutoBattleAction> AutoBattlePlanner::ChooseAsync(CancellationToken ct) {
    AutoBattleAction best;
    int candidates = 0;
    std::vector<TilePosition> standingTiles;
    const auto hand = _hero.CardHandService().CardsInHand();
    // The search is suspended between frames, so it walks over its own copy, whose references also
    // keep the slots alive.
    const std::vector<Ref<IHandSlot>> slots(hand.begin(), hand.end());
    for (const auto& slot : slots) {
        co_await _frames.NextAsync(ct);
        // Blink cards only shorten walks.
        if (!slot->EnoughAp() || IsType(slot, CardType::Blink)) continue;
        const AbilityController& ability = _abilitiesHandler.GetAbilityController(*slot);
        const AbilityAreaCalculator& calculator = ability.AreaCalculator();
        const auto everything =
            static_cast<std::size_t>(_tileMap.Width()) * static_cast<std::size_t>(_tileMap.Length());
        // A trial use from where he stands shows whether the card covers the map. If the area has
        // as many tiles as the map, a single candidate is enough: his own tile and one fixed aim.
        const auto first =
            calculator.GetAffectedArea(_tileMap, _hero.Transform(), TileMapRectTransform(TilePosition{}));
        const Card card{ability, slot->AbilityCard()->Type(), ability.Cost(),
                        first.TilesPositions.size() == everything};

        // The vector is shared by all cards. A card for the whole map skips the call that fills it
        // and would otherwise inherit the tiles of the card before.
        standingTiles.clear();
        // He must still be able to pay for the card on arrival: with 5 points and a cost of 2 he
        // may walk 3 steps.
        const int steps = std::max(0, _hero.ActionPointsService().Point() - card.Cost);
        if (!card.WholeMap) _tileMap.GetReachableArea(_hero.Transform(), steps, standingTiles);
        standingTiles.push_back(_hero.Transform().ToTile());
        for (const TilePosition tile : standingTiles) {
            const TileMapRectTransform stand = _hero.GetTransformForPosition(tile);
            const Path path = _tileMap.GetPath(_hero.Transform(), stand);
            if (!path.Valid) continue;
            const TileMapArea aims =
                card.WholeMap ? TileMapArea({TilePosition::ZeroPosition}) : calculator.GetUseArea(_tileMap, stand);
            for (const TilePosition aim : aims.TilesPositions) {
                // The count runs on across cards and tiles, and includes aims that are rejected
                // below.
                if (++candidates % kCandidatesPerFrame == 0) co_await _frames.NextAsync(ct);
                // By the time he throws it he stands on `tile`, so that tile is ruled out along
                // with the occupied ones.
                if (card.Type == CardType::Bomb && (aim == tile || _tileMap[aim].IsOccupied())) continue;
                const TileMapRectTransform target(aim);
                AutoBattleAction action{.Slot = slot,
                                        .AffectedArea = calculator.GetAffectedArea(_tileMap, stand, target),
                                        .Path = {},
                                        .TilePosition = tile,
                                        .UseAreaTilesPosition = aim,
                                        .ApCost = ApCost(card, static_cast<int>(path.Points.size())),
                                        .EffectInfo = {}};
                if (!card.WholeMap && !calculator.IsValidToUse(_tileMap, aims, action.AffectedArea)) continue;
                // A bomb is rated by the wider `_bombArea` around its target, while `AffectedArea`
                // keeps the area that is handed to the ability.
                action.TotalDamage = card.Type == CardType::Bomb
                                         ? Value(card, _bombArea->GetAffectedArea(_tileMap, stand, target), tile)
                                         : Value(card, action.AffectedArea, tile);
                // Only a strictly better candidate replaces the best, so the earliest of equals
                // stays. The path is copied for winners alone, and after the move, which would
                // overwrite it.
                if (action.EffectPerCost() > best.EffectPerCost()) {
                    best = std::move(action);
                    best.Path = path;
                }
            }
        }
    }
    co_return best;
}

float AutoBattlePlanner::Value(const Card& card, const TileMapArea& area, TilePosition standing) const {
    const int mainValue = card.Ability.Card().MainValue();
    const auto effect = [&](bool stuns = false) {
        return Effect(card.Ability.GetUseInfo(area), area, standing, stuns);
    };
    switch (card.Type) {
        case CardType::Charge:
            return effect(true);
        case CardType::Healing:
            // Only missing health counts: healing 10 with 4 missing is worth 4, and at full health
            // 0.
            return mainValue < 0 ? 0.0f : static_cast<float>(std::min(mainValue, _hero.MaxHp() - _hero.CurrentHp()));
        case CardType::Concentration:
            return static_cast<float>(mainValue);
        case CardType::Stun: {
            float sum = 0;
            for (const auto& enemy : TileMapAreaUtils::GetAllType<EnemyController>(area, _tileMap)) {
                sum += StunBonus(*enemy);
            }
            return sum;
        }
        case CardType::UltimateMagic:
            return MagicInHand();
        case CardType::Shield:
            return IsFighterNear() ? static_cast<float>(mainValue) : 0.0f;
        case CardType::Bomb:
            return 0.7f * effect();
        default:
            return effect();
    }
}

/// What a hit on the area is worth: the enemies' part, less what the hero takes himself.
float AutoBattlePlanner::Effect(const AbilityUseInfo& use, const TileMapArea& area, TilePosition standing,
                                bool stuns) const {
    // The standing tile matters here, not the present one: he is hurt if the area covers the place
    // he would act from. Each point he takes weighs 2.5, so 4 points cancel 10 of the gain.
    const int self = area.Contains(standing) ? std::max(0, _hero.GetPossibleDamage(use.DamageInfo)) : 0;
    float sum = 0;
    for (const auto& enemy : TileMapAreaUtils::GetAllType<EnemyController>(area, _tileMap)) {
        if (enemy->Model().IsSpecialObject()) continue;
        sum += EnemyValue(*enemy, use.DamageInfo) + (stuns ? StunBonus(*enemy) : 0.0f);
    }
    return sum - 2.5f * static_cast<float>(self);
}

// Adds up three parts. A melee or mixed enemy with attack 10 and health 8, less than 4 tiles away,
// gives 15 for the threat; a hit of 12 adds 8, as the excess is not counted, and 20 for the kill,
// 43 in all. A hit of 5 gives 15 + 5 = 20. The distance is taken from where the hero is now, not
// from the candidate's tile.
float AutoBattlePlanner::EnemyValue(const EnemyController& enemy, const DamageInfo& damageInfo) const {
    const int attack = enemy.Model().AttackDamage();
    const int damage = enemy.GetPossibleDamage(damageInfo), health = enemy.CurrentHp();
    const GridPoint distance = enemy.Transform().FloatPosition - _hero.Transform().FloatPosition;
    const bool comesClose = enemy.CombatType() == CombatType::Melee || enemy.CombatType() == CombatType::Mixed;
    const bool threatens = comesClose && std::hypot(distance.X, distance.Z) < kThreatDistance;
    const float threat = threatens ? static_cast<float>(attack) * 1.5f : 0.0f;
    const float dealt = damage < 0 ? 0.0f : static_cast<float>(std::min(damage, health));
    const float kill = damage >= health ? static_cast<float>(attack * 2) : 0.0f;
    return threat + dealt + kill;
}

/// What ultimate magic is worth, which makes magic cheaper: his points, and half of what the magic cards do that he can
/// pay now.
float AutoBattlePlanner::MagicInHand() const {
    const int points = _hero.ActionPointsService().Point();
    float magic = 0;
    for (const auto& slot : _hero.CardHandService().CardsInHand()) {
        const IAbilityCard* card = slot->AbilityCard();
        if (!card || card->Cost() > points) continue;
        const auto& attributes = card->Stats().EffectAttributes;
        if (std::ranges::find(attributes, EffectAttribute::Magic) != attributes.end())
            magic += static_cast<float>(card->MainValue());
    }
    return static_cast<float>(points) + 0.5f * magic;
}

bool AutoBattlePlanner::IsFighterNear() const {
    return std::ranges::any_of(std::array{CombatType::Melee, CombatType::Mixed}, [&](CombatType type) {
        const auto fighter =
            _tileMap.GetClosestTarget(_hero.Transform(), Faction::Villain, type, CrossAreaCalculator(2));
        // Two points of path are still near, three are not.
        return fighter.IsFound() && fighter.Path.Achieved && fighter.Path.Points.size() <= 2;
    });
}

float AutoBattlePlanner::ApCost(const Card& card, int steps) const {
    int blinkSaving = 0;
    for (const auto& slot : _hero.CardHandService().CardsInHand()) {
        if (!IsType(slot, CardType::Blink)) continue;
        // Only the first blink card in the hand counts, and it cannot save more steps than the
        // walk has. A card of cost 2 after 4 steps, with a blink of 3, is priced at 6 - 2.7 = 3.3.
        blinkSaving = std::clamp(slot->AbilityCard()->MainValue(), 0, steps);
        break;
    }
    const float surcharge = card.Type == CardType::TitansWrath ? 1.2f : 0.0f;   // it takes its toll later
    return surcharge + (static_cast<float>(card.Cost + steps) + static_cast<float>(blinkSaving) * -0.9f);
}

// Tries its goals in a fixed order: approach an archer who has no guard, else retreat from the
// closest melee enemy, else approach a mixed one. An empty path means that he stays where he is.
Path AutoBattlePlanner::ChooseWalk() const {
    const CrossAreaCalculator beside(1);
    const TileMapRectTransform& from = _hero.Transform();
    const auto archer = _tileMap.GetClosestTarget(from, Faction::Villain, CombatType::Range, beside);
    if (archer.IsFound() && archer.Path.Achieved && archer.Path.Exist()) {
        // The guard is sought from the end of the path, where the hero would stand. One within 2
        // points of path makes the archer not worth approaching.
        const auto guard =
            _tileMap.GetClosestTarget(archer.Path.Points.back(), Faction::Villain, CombatType::Melee, beside);
        const bool guarded = guard.IsFound() && guard.Path.Achieved && guard.Path.Points.size() < 3;
        if (!guarded) return archer.Path;
    }
    const auto fighter = _tileMap.GetClosestTarget(from, Faction::Villain, CombatType::Melee, beside);
    if (fighter.IsFound()) return _tileMap.GetRetreatPath(from, fighter.TileMapObject->Transform(), 10, 5);
    // Those who also strike from afar need not come: he would stand still until he is dead.
    const auto spitter = _tileMap.GetClosestTarget(from, Faction::Villain, CombatType::Mixed, beside);
    const bool isFar = spitter.IsFound() && _tileMap.GetDistance(from, spitter.TileMapObject->Transform()) > 1;
    return isFar && spitter.Path.Achieved ? spitter.Path : Path();
}

}   // namespace battle
