#include <benchmark/benchmark.h>

#include "app/Fights.h"
#include "rules/turns/TurnController.h"

using namespace battle;

namespace {

/// Fights for ten rounds and gives up.
class TenRounds final : public Fighter {
public:
    using Fighter::Fighter;

private:
    Task<bool> Act(CancellationToken ct) override {
        if (Services.Get<TurnController>().HeroTurn().RoundNumber() < 10) return Fighter::Act(std::move(ct));
        Services.Get<BattleGameplay>().Surrender();
        return Task<bool>::FromResult(true);
    }
};

/// Whole battles, from the empty room to the result, without a picture.
void Fight(benchmark::State& state) {
    Fights fights;
    fights.Run->Hero->CurrentHp = fights.Run->Hero->MaxHp = 100000;
    const LevelTemplate room = Fights::Room(
        {"a..w..a", ".......", "..w.w..", "...w...", ".#...#.", ".......", ".......", "...H...", "......."}, 50);
    for (auto _ : state) {
        if (fights.Play<TenRounds>(room).Win) state.SkipWithError("The battle was too short");
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Fight)->Unit(benchmark::kMillisecond);

/// The same with any cards, enemies, hazards and moves. Each battle is another one.
void RandomFight(benchmark::State& state) {
    Fights fights;
    for (auto _ : state) {
        fights.ShuffleDeck();
        benchmark::DoNotOptimize(fights.Play<Gambler>(fights.RandomRoom()));
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(RandomFight)->Unit(benchmark::kMillisecond);

}   // namespace
