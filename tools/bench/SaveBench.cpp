#include <benchmark/benchmark.h>

#include "base/Json.h"
#include "engine/game/EnumUtils.h"
#include "meta/save/SaveDocument.h"
#include "meta/worlds/State.h"
#include "rules/CardType.h"

using namespace meta;

namespace {

/// Everything won, all decks made and a long run under way: the largest save that a player can have.
MetaState GrownSave() {
    MetaState save;
    const auto kinds = engine::EnumUtils::GetValuesExcept({battle::CardType::None});
    for (const auto type : kinds) save.DecksState.CardStates.push_back({.Type = type, .CardAll = 300, .Level = 9});
    for (int i = 0; i < 12; ++i)
        save.DecksState.Decks.push_back({.Cards = {kinds.begin(), kinds.begin() + 10}, .Id = i, .Name = "A deck"});
    for (const char* world : {"World1", "World2", "World3", "World4"}) {
        auto& dungeons = save.UniverseState.GetOrCreate(world).DungeonStates;
        for (int i = 0; i < 10; ++i) dungeons.push_back({.Id = "Dungeon", .Pass = true, .MinTurnsMade = 40});
    }
    save.UniverseState.CurrentInProgress = New<DungeonInProgressState>();
    save.UniverseState.CurrentInProgress->LevelStates.resize(30);
    return save;
}

/// What a save costs the frame: the file itself is written by another thread.
void WriteSave(benchmark::State& state) {
    const MetaState save = GrownSave();
    std::size_t size = 0;
    for (auto _ : state) size = WriteJson(save).size();
    state.counters["characters"] = static_cast<double>(size);
}
BENCHMARK(WriteSave)->Unit(benchmark::kMillisecond);

}   // namespace
