// How hard the dungeons are: plays whole runs without a picture, with the decks that players have when they first come
// there. Run it after a change of content/balance or of a dungeon.
#include <fmt/format.h>

#include "Campaign.h"
#include "Cards.h"
#include "Runs.h"
#include "Tower.h"
#include "Year.h"
#include "base/log/CrashReporter.h"
#include "platform/assets/ContentPaths.h"

using namespace balance;

namespace {

// Goes to the normal output when no words are given, and to the error output after a WrongWords.
constexpr std::string_view kHelp =
    "balance all [TRIES]              each dungeon, by three kinds of players\n"
    "balance DUNGEON [TRIES] [again]  one of them; again: as it is when it was passed before\n"
    "balance run DUNGEON [SEED]       one run, told step by step\n"
    "balance cards DUNGEON [TRIES] [CARD...]  what two copies of a card are worth there, to a careful player\n"
    "balance tower [TRIES]            the endless mode from rating 0 to 1,000, by three kinds of players\n"
    "balance campaign [PLAYERS]       from an empty purse to the last boss, by four kinds of players\n"
    "balance rooms [COUNT]            draws so many rooms for each floor and looks for a fault\n"
    "balance year [DAYS]              what a player has who never pays, for 1, 4 and 16 runs a day\n";

// Several entries can share a dungeon and a name. They come back together in the order of the
// file, or as an empty list if none fits.
std::vector<DeckDef> DecksOf(const std::vector<DeckDef>& all, const std::string& dungeon, const std::string& name) {
    std::vector<DeckDef> decks;
    for (const auto& deck : all) {
        if (deck.Dungeon == dungeon && deck.Name == name) decks.push_back(deck);
    }
    return decks;
}

// Plays every deck name of the dungeon with each kind of player and prints one line for each pair.
// All of them get the same seeds from 1 to `tries`, so the lines can be compared and a second call
// repeats the same seeds.
void Measure(const std::string& dungeon, int tries, bool again) {
    const auto all = ReadDecks();
    std::vector<std::string> names;
    for (const auto& deck : all) {
        // A name is taken once even if it has several entries, or its line would be printed again
        // for each of them.
        if (deck.Dungeon == dungeon && !std::ranges::count(names, deck.Name)) names.push_back(deck.Name);
    }
    if (names.empty()) throw WrongWords("tools/balance/Decks.json has no deck for " + dungeon);
    for (const auto& name : names) {
        const auto decks = DecksOf(all, dungeon, name);
        for (const auto& [player, title] : {std::pair{PlayerKind::Careful, "careful"},
                                            {PlayerKind::Headlong, "headlong"},
                                            {PlayerKind::Auto, "auto"}}) {
            int won = 0;
            std::map<int, std::vector<RoomOutcome>> floors;
            for (int i = 0; i < tries; ++i) {
                const auto outcome =
                    Play(dungeon, decks, player, static_cast<std::uint32_t>(i + 1), again, [](const auto&) {});
                won += outcome.Won;
                // Fights are gathered by floor over all tries, so the shares of a floor refer to
                // the fights that took place there and not to the number of runs.
                for (const auto& fight : outcome.Fights) floors[fight.Floor].push_back(fight);
            }
            fmt::print("{:17}{:7}{:9}won {:3}%", dungeon, name, title, 100 * won / tries);
            for (const auto& [floor, fights] : floors) {
                // Health above 0 after a fight means that it was passed. Of 20 fights with 15
                // passed and 900 health in all, the line shows 75% and a health of 60. Rounds are
                // averaged over lost fights too.
                int rounds = 0, health = 0, passed = 0;
                for (const auto& fight : fights) {
                    rounds += fight.Rounds;
                    health += fight.Health;
                    passed += fight.Health > 0;
                }
                const int count = static_cast<int>(fights.size());
                fmt::print(" | {:3}% {:2} turns {:2}%", 100 * passed / count, rounds / count,
                           passed ? health / passed : 0);
            }
            fmt::print("\n");
            // Each line takes many runs, so it is pushed out at once even when the output goes to
            // a file or a pipe.
            std::fflush(stdout);
        }
    }
}

/// What the players met on the way to this rating, on average.
void TellStage(const char* player, std::size_t rating, const std::vector<TowerStage>& reached, int tries) {
    // Adds up one field over all the players who got this far; the field is chosen by a pointer to
    // member.
    const auto sum = [&reached](int TowerStage::*what) {
        int all = 0;
        for (const auto& one : reached) all += one.*what;
        return all;
    };
    // Not zero, because MeasureTower makes an entry only when it has a stage to put in.
    const int count = static_cast<int>(reached.size());
    // Turns and health are averaged over battles won, and the 1 keeps that division valid if there
    // were none. With 3 players, 40 battles and 30 victories, the line says 13 battles and 75%
    // won.
    const int battles = sum(&TowerStage::Battles), won = std::max(sum(&TowerStage::Won), 1);
    fmt::print("{:9}rating {:4} | {:3} of {} players | day {:3} | {:3} battles, won {:3}% | {:2} turns, health {:2}% |",
               player, rating, count, tries, sum(&TowerStage::Day) / count, battles / count,
               100 * sum(&TowerStage::Won) / battles, sum(&TowerStage::Turns) / won, sum(&TowerStage::Health) / won);
    fmt::print(" {:6} coins, {:4} gems, {:4} cards\n", sum(&TowerStage::Soft) / count, sum(&TowerStage::Hard) / count,
               sum(&TowerStage::Cards) / count);
}

void MeasureTower(int tries) {
    const auto all = ReadDecks();
    // The tower opens when the first world is passed.
    const auto first = std::ranges::find(all, "Dungeon1.1", &DeckDef::Dungeon);
    std::vector<DeckDef> decks;
    // The order of the file matters: only entries from the first one of that dungeon onwards are
    // taken. If the dungeon is not there, the list stays empty.
    std::copy_if(first, all.end(), std::back_inserter(decks), [](const auto& deck) { return deck.Name == "blades"; });
    for (const auto& [player, title] : {std::pair{PlayerKind::Careful, "careful"},
                                        {PlayerKind::Average, "average"},
                                        {PlayerKind::Headlong, "headlong"}}) {
        std::map<std::size_t, std::vector<TowerStage>> climbs;   // by the rating that was reached
        for (int i = 0; i < tries; ++i) {
            const auto climb = ClimbTower(decks, player, static_cast<std::uint32_t>(i + 1));
            // Stage 0 is filed under rating 100 and stage 9 under 1,000. A climb that ends early
            // adds nothing to the later ratings, which TellStage shows as fewer players.
            for (std::size_t stage = 0; stage < climb.size(); ++stage)
                climbs[100 * (stage + 1)].push_back(climb[stage]);
        }
        for (const auto& [rating, reached] : climbs) TellStage(title, rating, reached, tries);
        std::fflush(stdout);
    }
}

/// Draws the rooms of repeats, hard ones too.
int FindFaults(int count) {
    meta::SomeRun game;
    int faults = 0;
    for (const auto& dungeon : game.Dungeons.DungeonTemplates) {
        for (std::size_t floor = 0; floor < dungeon.Floors.size(); ++floor) {
            for (int i = 0; i < count; ++i) {
                // The third argument changes with each draw, so both settings are tried on every
                // floor. Of 5 draws, 3 get true and 2 get false.
                meta::CampaignLevelGenerator generator(false, dungeon.Floors[floor], i % 2 == 0, game.Rooms,
                                                       game.Constants, game.Chance);
                const auto room = generator.GetTemplate();
                const std::string fault = meta::LevelGeneratorUtils::FindFault(room);
                if (fault.empty()) continue;
                ++faults;
                fmt::print("{} floor {}, {}: {}\n", dungeon.Id, floor, room.Id, fault);
            }
        }
        fmt::print("{}: {} floors, {} rooms each\n", dungeon.Id, dungeon.Floors.size(), count);
    }
    // The sum over all dungeons, from which main makes the exit code.
    return faults;
}

}   // namespace

// The named commands are tried first, and any other first word is taken for a dungeon. So "run"
// without a dungeon ends in Measure, which finds no deck of that name and throws WrongWords, and
// the help appears.
int main(int count, char** words) try {
    const base::CrashReporter reporter(base::CrashReporter::Settings::BesideProgram());
    // Anything below an error would be printed between the lines of the tables.
    base::EngineLog::SetFilter(base::LogLevel::Error);
    // What the tests share reads tables and decks from the project's folder.
    std::filesystem::current_path(platform::ContentPaths::Find().Content.parent_path());
    const std::vector<std::string> asked(words + 1, words + count);
    // A missing word gives the default. atoi makes 0 of a word that is no number, so such words
    // are refused together with 0 and negative numbers.
    const auto number = [&](std::size_t place, int otherwise) {
        if (asked.size() <= place) return otherwise;
        const int given = std::atoi(asked[place].c_str());
        if (given < 1) throw WrongWords(asked[place] + ": give a number from 1 on");
        return given;
    };
    if (asked.empty()) {
        fmt::print("{}", kHelp);
    } else if (asked[0] == "tower") {
        MeasureTower(number(1, 5));
    } else if (asked[0] == "rooms") {
        // The exit code is 1 if there was a fault and 0 otherwise, so a script can tell.
        return FindFaults(number(1, 10'000)) > 0;
    } else if (asked[0] == "campaign") {
        for (const auto& [player, title] : {std::pair{PlayerKind::Careful, "careful"},
                                            {PlayerKind::Average, "average"},
                                            {PlayerKind::Headlong, "headlong"},
                                            {PlayerKind::Auto, "auto"}})
            TellCampaign(player, title, number(1, 10));
    } else if (asked[0] == "year") {
        return TellYear(number(1, 365)) > 0;
    } else if (asked[0] == "run" && asked.size() > 1) {
        const auto all = ReadDecks();
        // The first entry for the dungeon decides the name of the deck, and DecksOf then gathers
        // all the entries with that name.
        const auto deck = std::ranges::find(all, asked[1], &DeckDef::Dungeon);
        if (deck == all.end()) throw WrongWords("tools/balance/Decks.json has no deck for " + asked[1]);
        // One run by a careful player, with seed 1 unless another is given. Unlike in Measure, the
        // callback prints what it is told.
        Play(asked[1], DecksOf(all, asked[1], deck->Name), PlayerKind::Careful,
             static_cast<std::uint32_t>(number(2, 1)), false, [](const auto& line) { fmt::print("{}\n", line); });
    } else if (asked[0] == "cards" && asked.size() > 1) {
        // The cards begin at the fourth word. With only a dungeon given, count - 1 is 2, which is
        // the end of the list, so no cards are passed instead of reading beyond it.
        MeasureCards(asked[1], number(2, 100), {asked.begin() + std::min<std::ptrdiff_t>(3, count - 1), asked.end()});
    } else if (asked[0] == "all") {
        // A dungeon without a deck throws in Measure and ends the whole round there.
        for (const auto& dungeon : meta::SomeRun().Dungeons.DungeonTemplates) Measure(dungeon.Id, number(1, 20), false);
    } else {
        // "again" counts only as the third word. Directly after the dungeon it would be read as
        // the number of tries and refused.
        Measure(asked[0], number(1, 20), asked.size() > 2 && asked[2] == "again");
    }
} catch (const WrongWords& mistake) {
    fmt::print(stderr, "{}\n\n{}", mistake.what(), kHelp);
    return 1;
}
