/*
 * Plays whole campaigns and prints what they come to on average. PlayedYear leads through the days
 * and calls back PlayRun, which prepares the player, plays one run of the next dungeon and notes
 * it in Conquests. TellCampaign does this for players with the seeds 1, 2, 3 and so on, and adds
 * up their notes by dungeon.
 */
#include "Campaign.h"

#include <fmt/format.h>

#include "meta/PlayedYear.h"

namespace balance {
namespace {

using namespace meta;

constexpr int kDungeons = 14;   // without the first lesson
constexpr int kRunsPerDay = 8, kMostDays = 60;

/// How he first came to a dungeon, and how many runs it took him to win it.
struct Conquest {
    // Day, HeroLevel and LevelsOfDeck are those of the first run, won or not. FirstWon is 0 or 1
    // for one player; in TellCampaign the fields hold sums over players.
    int Runs = 0, FirstWon = 0, Day = 0, HeroLevel = 0, LevelsOfDeck = 0;
};

class Campaign final : public PlayedYear {
public:
    Campaign(PlayerKind player, std::uint32_t seed) : PlayedYear(kRunsPerDay, {}, seed), _player(player) {}

    // Ends with the last dungeon won or after the last day, whichever comes first.
    void Play() {
        do PlayDay();
        while (Day() < kMostDays && Wealth().Passed < kDungeons);
    }

    std::map<std::string, Conquest> Conquests;   // by the dungeon

private:
    void PlayRun() override {
        IDungeonModel& dungeon = NextDungeon();
        if (dungeon.Passed()) return;   // it was the last one
        // Comes before the deck and the levels are read, so that they show what he really takes
        // into the run. The defeats in a row are passed on too.
        _quartermaster.Prepare(*Game->Services, dungeon.Def().Id, _defeats);
        const std::vector<DeckDef> decks{OwnDeck()};
        Conquest& conquest = Conquests[dungeon.Def().Id];
        // The entry is created with zeros on the first visit, so a count of 1 marks the first run.
        if (++conquest.Runs == 1) {
            conquest.Day = Day();
            conquest.HeroLevel = Game->Get<IExperienceLevelService>().CurrentLevel();
            for (const int level : decks.front().Levels) conquest.LevelsOfDeck += level;
        }
        // The name of the class is needed: the override above hides the base's overload that takes
        // a dungeon.
        const bool won = PlayedYear::PlayRun(dungeon, [&](IDungeonInProgressModel&) {
            const OpenRun run{Game->Get<IDungeonProgressService>(), Game->Get<LevelTemplates>(),
                              Game->Get<IConstantBalanceService>(), Game->Get<IRewardService>(), Chance};
            return PlayRooms(run, decks, _player, [](const auto&) {}).Won;
        });
        conquest.FirstWon += won && conquest.Runs == 1;
        _defeats = won ? 0 : _defeats + 1;
    }
    void Spend() override {}   // before the next run

    // Cards and Levels run side by side: the level at an index belongs to the card at the same
    // index.
    DeckDef OwnDeck() {
        DeckDef deck;
        for (const auto type : Game->Get<IDeckMetaService>().CurrentDeck().Cards) {
            deck.Cards.push_back(type);
            deck.Levels.push_back(Game->Get<IPlayerCardsService>().GetCardOrDefault(type)->GetStats().Level);
        }
        return deck;
    }

    const PlayerKind _player;
    const Quartermaster _quartermaster;
    int _defeats = 0;   // in a row
};

}   // namespace

void TellCampaign(PlayerKind player, const char* title, int players) {
    std::map<std::string, Conquest> sums;
    // How many players came to each dungeon. The averages divide by this, not by all players, so
    // late dungeons tell only of those who got there.
    std::map<std::string, int> counts;
    int runs = 0, winners = 0;
    for (int i = 0; i < players; ++i) {
        Campaign campaign(player, static_cast<std::uint32_t>(i + 1));
        campaign.Play();
        winners += campaign.Wealth().Passed == kDungeons;
        for (const auto& [dungeon, one] : campaign.Conquests) {
            Conquest& sum = sums[dungeon];
            sum.Runs += one.Runs;
            sum.FirstWon += one.FirstWon;
            sum.Day += one.Day;
            sum.HeroLevel += one.HeroLevel;
            sum.LevelsOfDeck += one.LevelsOfDeck;
            ++counts[dungeon];
            runs += one.Runs;
        }
    }
    // Needs at least one player, or this divides by zero.
    fmt::print("{}: {} of {} win the campaign, {} runs each\n", title, winners, players, runs / players);
    for (const auto& [dungeon, sum] : sums) {
        const int count = counts[dungeon];
        // A tenth of the deck's levels is the mean for ten cards: a sum of 35 prints as 3.5. If 7
        // of 20 players won at first try, that prints as 35%. Day and hero level lose their
        // fractions.
        fmt::print("  {}  day {:2} | hero {:2}, cards {:3.1f} | first try {:3}% | {:4.1f} runs\n", dungeon,
                   sum.Day / count, sum.HeroLevel / count, 0.1 * sum.LevelsOfDeck / count, 100 * sum.FirstWon / count,
                   1.0 * sum.Runs / count);
    }
    std::fflush(stdout);
}

}   // namespace balance
