/*
 * Plays the hero's turn one card at a time. Each Act looks at the fight afresh, scores every use
 * of every card he can pay for, and follows the best by worth for each point spent. When nothing
 * is worth its price he tries for a new hand, and failing that walks to where the foes hurt least
 * and stops. Temper bends this through caution, lapses and noise; _round, _lapse, _post and
 * _hasDropped are what he remembers between calls.
 */
#include "Careful.h"

#include "rules/CardType.h"

namespace battle {

namespace {

// Better to keep the points than to spend them on next to nothing: a smaller gain scores zero, and
// a plan has to beat the least score.
constexpr float kLeastGain = 0.3f, kLeastScore = 0.05f;
constexpr float kEndOfFightWorth = 15;
constexpr float kHopeless = -40;     // he would not survive the end of it
constexpr float kStepCosts = 0.8f;   // of a point
constexpr int kPointsForNewHand = 4;

/// All ways to use the card now.
std::vector<Choice> ChoicesOf(const Situation& now, const AbilityController& ability) {
    const ITileMap& map = now.Map();
    const HeroPresenter& hero = now.Hero();
    const auto& aim = ability.AreaCalculator();
    const int points = hero.ActionPointsService().Point();
    const auto areaAt = [&](const TileMapRectTransform& from, TilePosition tile) {
        return aim.GetAffectedArea(map, from, TileMapRectTransform(tile));
    };
    const TilePosition here = hero.Transform().ToTile();
    auto everything = areaAt(hero.Transform(), {});
    // A card that hits the whole map wherever it is aimed needs one choice only, from where he
    // stands.
    if (everything.TilesPositions.size() == map.Tiles().size()) {   // nothing to aim at
        return {{ability, {here}, here, std::move(everything)}};
    }
    std::vector<Choice> choices;
    for (const auto& stand : now.Stands()) {
        if (stand.Steps + ability.Cost() > points) continue;
        const TileMapRectTransform place = hero.GetTransformForPosition(stand.Tile);
        // Aims are taken from the tile he would walk to, not from where he is now.
        const TileMapArea aims = aim.GetUseArea(map, place);
        for (const auto tile : aims.TilesPositions) {
            auto area = areaAt(place, tile);
            if (aim.IsValidToUse(map, aims, area)) choices.push_back({ability, stand, tile, std::move(area)});
        }
    }
    return choices;
}

}   // namespace

Careful::Careful(Container& services)
    : Player(services), _mood(static_cast<std::uint32_t>(services.Get<Random>().Below(1 << 30))) {
    if (const auto* temper = services.TryGet<Temper>()) _temper = *temper;
}

void Careful::BeginTurn() {
    const int round = Services.Get<TurnController>().HeroTurn().RoundNumber();
    // Act runs many times in a round, but the lapse is drawn once, so he does not change his mind
    // between two cards.
    if (round == _round) return;
    _round = round;
    _lapse = _mood.Below(100) < _temper.Lapses;
    _post.reset();
}

Task<bool> Careful::Act(CancellationToken ct) {
    BeginTurn();
    // In a lapse caution is 0, so danger weighs nothing in his choices.
    const Situation now(Services, _lapse ? 0 : _temper.Caution, _post);
    if (Plan plan = BestPlan(now); plan.Slot) co_return co_await Follow(std::move(plan), ct);
    const TilePosition here = Hero.Transform().ToTile();
    const TilePosition rest = now.BestRest(here, Hero.ActionPointsService().Point(), {}).Tile;
    if (TryNewHand(now, rest)) co_return true;
    if (rest != here && Hero.CanMove()) co_await Hero.MoveByPathAsync(rest, ct);
    co_return false;
}

Careful::Plan Careful::BestPlan(const Situation& now) {
    // What the turn's end would cost if he did nothing more. Each choice is measured against it.
    const float idle = now.BestRest(Hero.Transform().ToTile(), Hero.ActionPointsService().Point(), {}).Cost;
    Plan best{.Score = kLeastScore};
    for (const auto& slot : Hero.CardHandService().CardsInHand()) {
        if (!slot->EnoughAp()) continue;
        for (auto& choice : ChoicesOf(now, Services.Get<AbilitiesHandler>().GetAbilityController(*slot))) {
            const float score = Score(now, choice, idle);
            if (score > best.Score) best = {score, slot, choice.Stand.Tile, std::move(choice.Area)};
        }
    }
    return best;
}

float Careful::Score(const Situation& now, const Choice& choice, float restOfIdleTurn) {
    const auto outcome = WorthOf(now, choice);
    if (!outcome) return 0;
    const bool endsFight = std::ranges::all_of(now.Threats(), [&](const Threat& threat) {
        return !threat.IsFighter() || std::ranges::count(outcome->Rid, threat.Foe.Get()) > 0;
    });
    const float rest = now.BestRest(outcome->Rest, outcome->PointsLeft, outcome->Rid).Cost;
    const float gain =
        outcome->Value + restOfIdleTurn - rest + (endsFight && outcome->Value > kHopeless ? kEndOfFightWorth : 0);
    if (gain <= kLeastGain) return 0;
    // A value of 6 that lowers the rest from 5 to 2 gains 9; a card for 2 after one step spends
    // 2.8, which makes about 3.2 a point. If it ends the fight, 15 more make it about 8.6.
    const float spent = static_cast<float>(choice.Ability.Cost() - outcome->Refund) +
                        kStepCosts * static_cast<float>(choice.Stand.Steps);
    // The draw runs from -1 to 1, so a noise of 0.3 scales the score by 0.7 to 1.3.
    const float mood = 1 + _temper.Noise * (static_cast<float>(_mood.Below(2001)) / 1000.f - 1);
    // The floor keeps a card whose refund covers its cost from dividing by zero.
    return mood * gain / std::max(spent, 0.5f);
}

/// False when there is no sense in going on.
Task<bool> Careful::Follow(Plan plan, CancellationToken ct) {
    const CardType type = plan.Slot->AbilityCard()->Type();
    if (type == CardType::Mine || type == CardType::Bomb) _post = plan.Stand;
    if (plan.Stand != Hero.Transform().ToTile()) {
        const int points = Hero.ActionPointsService().Point();
        const bool isStopped =
            co_await Hero.MoveByPathAsync(Map.GetPath(Hero.Transform(), Hero.GetTransformForPosition(plan.Stand)), ct);
        // If the walk went wrong, he plans anew only if it cost him points. Otherwise the same
        // plan could come up again without end.
        if (isStopped || Hero.Transform().ToTile() != plan.Stand || !plan.Slot->EnoughAp())
            co_return Hero.ActionPointsService().Point() < points;
        if (co_await Services.Get<ILevelCompleteHandler>().TryCompleteLevelAsync()) co_return true;
    }
    co_await UseCard(plan.Slot, std::move(plan.Area), ct);
    co_return true;
}

/// When he could still strike with it.
bool Careful::TryNewHand(const Situation& now, TilePosition rest) {
    const bool wants = !_hasDropped && rest == Hero.Transform().ToTile() &&
                       Hero.ActionPointsService().Point() >= kPointsForNewHand && Hero.CanDropCard() &&
                       now.IsFoeNear(Hero.Transform());
    // The call after a drop finds the flag set, refuses and clears it. So he never drops two hands
    // in a row, but may do so again later.
    _hasDropped = wants && Hero.TryDropHand();
    return _hasDropped;
}

}   // namespace battle
