/*
 * Prepares what the player brings into any battle and runs the battle behind a loading cover.
 * Settings and HeroOf read the current constants, settings, deck and hero on each call, so a
 * change between two battles shows in the next. Play takes the finished models and returns the
 * result of BattleGameplay::Fight.
 */
#include "meta/fight/PlayersFight.h"

#include "base/Container.h"
#include "engine/ui/Screen.h"
#include "meta/Screens.h"
#include "meta/balance/Constants.h"
#include "meta/cards/Collection.h"
#include "meta/fight/BattleGameplay.h"
#include "meta/heroes/Heroes.h"
#include "meta/player/Player.h"

namespace meta {

battle::BattleSettings PlayersFight::Settings() const {
    const auto& constants = _constants.Values();
    return {.DefaultBattleSpeed = _pace.DefaultBattleSpeed,
            .ClickHoldingThreshold = constants.ClickHoldingThreshold,
            .ClickHoldingDuration = constants.ClickHoldingDuration,
            .UseConfirms = _settings.UseConforms()};
}

// Health comes from the caller and not from the hero, so a run can carry wounds from one battle to
// the next.
Ref<battle::HeroModel> PlayersFight::HeroOf(std::vector<Ref<IStatus>> statuses, battle::HealthPointsPack health) const {
    const auto hero = New<battle::HeroModel>();
    hero->Statuses = std::move(statuses);
    hero->CurrentHp = health.CurrentPoints;
    hero->MaxHp = health.MaximumPoints;
    for (const auto& card : _deckMetaService.DeckCards()) hero->DeckModel.push_back(card);
    auto& chosen = _heroService.CurrentHero();
    hero->Look = {chosen.Id(), chosen.CurrentSkin().Id()};
    return hero;
}

Task<BattleResult> PlayersFight::Play(Ref<Container> services, Ref<battle::BattleModel> battle,
                                      Ref<battle::HeroModel> hero, CancellationToken ct) {
    const auto cover = PreloadingScreen.Open(_navigation, ct);
    // The fight is called before the first wait, and its result is awaited only after the cover
    // has gone. Awaiting it earlier would leave the cover up for the whole battle.
    const auto result = BattleGameplay::Fight(_navigation, std::move(services), std::move(battle), std::move(hero), ct);
    co_await engine::WaitShowAsync(cover);
    cover->Dispose();
    co_return co_await result;
}

}   // namespace meta
