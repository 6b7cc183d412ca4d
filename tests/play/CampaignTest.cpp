// The whole campaign: from an empty folder to the last boss of the last world. The hero fights alone; between the
// dungeons the player makes the best of what he has won. That takes too long for every day (see README.md).
#include <fmt/format.h>

#include "meta/Quartermaster.h"
#include "meta/worlds/Worlds.h"
#include "play/Beginner.h"

namespace {

constexpr float kPatience = 300;   // seconds: a fight in which he does nothing

class Adventurer : public Beginner {
public:
    explicit Adventurer(std::uint32_t seed) : Beginner(seed, {180, 390}) { LetsHeroFight = true; }

    /// A deck, what his coins can make of it, and a rest until there is light enough.
    void Prepare(const std::string& dungeon, int defeats) {
        _quartermaster.Prepare(Program().Host().Module().Services(), dungeon, defeats);
        while (!Service<meta::IEnergyService>().EnoughEnergyToBattle()) {
            Clock().Advance(base::TimeSpan::FromHours(1));
            Wait(1);
        }
    }

private:
    const meta::Quartermaster _quartermaster;
};

}   // namespace

TEST(Campaign, DISABLED_can_be_won_by_a_player_who_only_makes_decks) {
    Adventurer player(1);
    const auto begin = player.Clock().Now();
    const auto next = [&] { return player.Service<meta::IUniverseService>().LastOpenWorld().LastOpenDungeon(); };
    ASSERT_TRUE(player.GoOnUntil([&] { return player.Sees("MetaNavigationScreen/Marker"); }, kPatience)) << player.Last;
    ASSERT_TRUE(player.ComesHome(kPatience)) << "after " << player.Last;
    int tries = 0;
    for (int run = 1; !next()->Passed(); ++run) {
        const std::string dungeon = next()->Def().Id;
        ASSERT_LT(tries, 25) << "he cannot win " << dungeon;
        player.Prepare(dungeon, tries);
        player.Last.clear();
        ASSERT_TRUE(player.GoOnUntil([&] { return player.Last == "DungeonInfoScreen/Enter"; })) << player.Last;
        player.Wait(2);
        ASSERT_TRUE(player.ComesHome(kPatience)) << "in " << dungeon << " after " << player.Last;
        const bool isWon = player.Service<meta::IUniverseService>().IsDungeonPassed(dungeon);
        tries = isWon ? 0 : tries + 1;
        fmt::print(stderr, "run {}: {} {}, day {}, level {}, {} coins\n", run, dungeon, isWon ? "won" : "lost",
                   (player.Clock().Now() - begin).Ticks / base::TimeSpan::FromDays(1).Ticks + 1,
                   player.Service<meta::IExperienceLevelService>().CurrentLevel(),
                   player.Service<meta::ICurrencyService>().Soft().Value());
        std::fflush(stderr);
    }
    EXPECT_EQ(next()->Def().Id, "Dungeon2.5");
}
