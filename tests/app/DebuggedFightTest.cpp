#include "Fights.h"
#include "meta/debug/BattleDebugService.h"
#include "meta/debug/DebugService.h"

using namespace battle;

TEST(DebuggedFight, enemies_walk_on_command_but_not_off_the_map) {
    Fights fights;
    fights.Begin<Waiter>(Fights::Room({"...w...", ".......", ".......", "...H..."}));
    for (int i = 0; i < 8; ++i) fights.Loop.RunFrame(0.5f);
    auto& enemies = fights.Battle->Get<EnemyLifecycleController>();
    const auto enemy = enemies.Enemies().front();
    engine::DebugOptions options;
    meta::DebugService values;
    const auto service = New<meta::BattleDebugService>(options, values, enemies, fights.Battle->Get<ITileMap>(),
                                                       fights.Loop, fights.Battle->Get<CancellationSource>().Token());
    values.Values.StepLength = 2;
    const TilePosition before = enemy->Transform().ToTile();
    const TilePosition after{.Z = before.Z, .X = before.X + 2};
    service->MakeStep({9, 0});
    service->MakeStep({1, 0});
    // In his own turn he comes back to the hero.
    for (int i = 0; i < 100 && enemy->Transform().ToTile() != after; ++i) fights.Loop.RunFrame(0.02f);
    EXPECT_EQ(enemy->Transform().ToTile(), after);
}
