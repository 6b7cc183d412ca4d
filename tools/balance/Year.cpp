/*
 * Plays a year for players with 1, 4 and 16 runs, and prints one table row for each day worth
 * telling. PlayedYear does the playing and asks ChanceToWin how likely a victory is with the deck
 * of the moment. The faults that it gathers are printed below each player's rows, and their number
 * over all three is the result.
 */
#include "Year.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <numeric>

#include "Runs.h"
#include "meta/PlayedYear.h"

namespace balance {
namespace {

/// With a deck like those of Decks.json a player wins three times in five. Each level that is missing costs him as much
/// as a weaker card does in `balance DUNGEON`.
int ChanceToWin(const std::vector<DeckDef>& decks, const std::string& dungeon, int levelsOfDeck) {
    const auto fitting = std::ranges::find(decks, dungeon, &DeckDef::Dungeon);
    // A dungeon without a deck of its own gets the even measure, whatever his levels.
    if (fitting == decks.end()) return 60;
    const int expected = std::accumulate(fitting->Levels.begin(), fitting->Levels.end(), 0);
    // Five levels short give 60 - 20 = 40. Fourteen short would give 4 and are held at 5; nine
    // above would give 96 and are held at 95.
    return std::clamp(60 + 4 * (levelsOfDeck - expected), 5, 95);
}

}   // namespace

int TellYear(int days) {
    constexpr std::array kTold{1, 7, 30, 90, 365};
    const auto decks = ReadDecks();
    std::size_t faults = 0;
    fmt::print("{:>4} {:>4} {:>8} {:>6} {:>6} {:>6} {:>7} {:>7} {:>6} {:>13} {:>13} {:>5}\n", "runs", "day", "dungeons",
               "level", "cards", "deck", "heroes", "coins", "gems", "coins earned", "gems earned", "rest");
    for (const int runs : {1, 4, 16}) {
        meta::PlayedYear year(
            runs, [&](const std::string& dungeon, int levels) { return ChanceToWin(decks, dungeon, levels); });
        while (year.Day() < days) {
            year.PlayDay();
            // The last day is told even when it is not in the list: 100 days end with a row for
            // day 100.
            if (std::ranges::count(kTold, year.Day()) == 0 && year.Day() != days) continue;
            const auto owned = year.Wealth();
            fmt::print("{:4} {:4} {:8} {:6} {:6} {:6.1f} {:7} {:7} {:6} {:13} {:13} {:4}m\n", runs, year.Day(),
                       owned.Passed, owned.Level, owned.Kinds, owned.LevelsOfDeck / 10.f, owned.Heroes, owned.Soft,
                       owned.Hard, owned.SoftEarned, owned.HardEarned, owned.MinutesToRest);
            // A year takes a while, and output into a pipe or file would otherwise wait in the
            // buffer.
            std::fflush(stdout);
        }
        for (const auto& fault : year.Faults) fmt::print("{} runs, {}\n", runs, fault);
        faults += year.Faults.size();
    }
    return static_cast<int>(faults);
}

}   // namespace balance
