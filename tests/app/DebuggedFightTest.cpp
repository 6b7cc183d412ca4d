/*
 * Tries the developers' battle commands on running battles: steps and effects on an enemy, and
 * switches on the hero. Each test begins a battle through Fights, builds a BattleDebugService on
 * that battle's container with Debug, sets values in a DebugService and then runs frames or the
 * whole battle. The battle has to be begun first, because Debug takes its parts from
 * fights.Battle.
 */
#include "Fights.h"
#include "meta/DebugService.h"
#include "meta/debug/BattleDebugService.h"

using namespace battle;

namespace {

/// What the developers' menu of the present battle works on.
Ref<meta::BattleDebugService> Debug(Fights& fights, engine::DebugOptions& options, meta::DebugService& values) {
    Container& battle = *fights.Battle;
    return New<meta::BattleDebugService>(options, values, battle.Get<EnemyLifecycleController>(),
                                         battle.Get<HeroPresenter>(), battle.Get<ITileMap>(), fights.Loop,
                                         Lazy<BattleGameplay>(battle));
}

}   // namespace

TEST(DebuggedFight, enemies_walk_on_command_but_not_off_the_map) {
    Fights fights;
    fights.Begin<Waiter>(Fights::Room({"...w...", ".......", ".......", "...H..."}));
    // Four seconds of game time, so that the enemy is there: front() must not be called on an
    // empty list.
    for (int i = 0; i < 8; ++i) fights.Loop.RunFrame(0.5f);
    const auto enemy = fights.Battle->Get<EnemyLifecycleController>().Enemies().front();
    engine::DebugOptions options;
    meta::DebugService values;
    const auto service = Debug(fights, options, values);
    values.Values.StepLength = 2;
    const TilePosition before = enemy->Transform().ToTile();
    // With a step length of 2 the command {9, 0} asks for 18 tiles in a room 7 wide and must do
    // nothing, while {1, 0} leads two tiles along X, from 3 to 5 if he still stands where the room
    // put him.
    const TilePosition after{.Z = before.Z, .X = before.X + 2};
    service->MakeStep({9, 0});
    service->MakeStep({1, 0});
    // In his own turn he comes back to the hero.
    for (int i = 0; i < 100 && enemy->Transform().ToTile() != after; ++i) fights.Loop.RunFrame(0.02f);
    EXPECT_EQ(enemy->Transform().ToTile(), after);
}

TEST(DebuggedFight, whatever_is_tried_on_the_enemies_they_are_whole_again_afterwards) {
    Fights fights;
    fights.Begin<Waiter>(Fights::Room({"...w...", ".......", ".......", "...H..."}));
    for (int i = 0; i < 8; ++i) fights.Loop.RunFrame(0.5f);
    const auto enemy = fights.Battle->Get<EnemyLifecycleController>().Enemies().front();
    engine::DebugOptions options;
    meta::DebugService values;
    const auto service = Debug(fights, options, values);
    // Health is compared after each effect, the death effect included, so one that leaves a mark
    // is not covered up by the next. Each gets 2.5 seconds before it is stopped.
    for (const auto effect : {meta::TestEffectType::AbilityEffect, meta::TestEffectType::BlockEffect,
                              meta::TestEffectType::DeathEffect, meta::TestEffectType::HitEffect}) {
        values.Values.TestEffectType = effect;
        service->StartAnimation();
        for (int i = 0; i < 5; ++i) fights.Loop.RunFrame(0.5f);
        service->StopAnimation();
        EXPECT_EQ(enemy->CurrentHp(), enemy->MaxHp());
    }
    EXPECT_EQ(fights.Errors, std::vector<std::string>());
}

TEST(DebuggedFight, all_switches_reach_the_hero_and_no_card_breaks_a_number) {
    for (std::uint32_t seed = 1; seed <= 12; ++seed) {
        SCOPED_TRACE(seed);
        // The seed feeds the generator that draws both deck and room, so a failing seed from the
        // trace can be run again alone.
        Fights fights(seed);
        fights.ShuffleDeck();
        fights.Begin<Gambler>(fights.RandomRoom());
        engine::DebugOptions options;
        meta::DebugService values;
        // Set before the service is built, so it has to take up a value that already stands; the
        // two switches below change while it exists.
        values.TestModeEnable();   // before the battle
        const auto service = Debug(fights, options, values);
        values.Values.FreeCard.Set(true);   // and during it
        values.Values.SuperDamageCard.Set(true);
        const auto& hero = fights.Battle->Get<HeroPresenter>();
        EXPECT_TRUE(hero.Immortality && hero.ActionPointsService().InfinityAP());
        // No frame runs after the switch, so the cost of whatever the hand holds must fall at
        // once. A slot without an ability card gives null and is passed over.
        for (const auto& slot : hero.CardHandService().CardsInHand())
            if (const auto* card = slot->AbilityCard()) EXPECT_EQ(card->Cost(), 0);
        // An immortal hero cannot be counted on to lose, but Gambler surrenders after round 40,
        // and Finish throws if the battle still goes on. It also lets go of Battle, so hero is not
        // used afterwards.
        fights.Finish();
        EXPECT_EQ(fights.Errors, std::vector<std::string>());
    }
}
