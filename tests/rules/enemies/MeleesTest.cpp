/*
 * Plays up to 150 random melees, each built from its seed, and checks that no turn hangs and that
 * nothing is left over. PlayRandomMelee draws a map and, before each turn, kicks a random enemy
 * without waiting for the result. The test around it gathers logged errors and compares the counts
 * of objects and routines once the fights are gone.
 */
#include "base/log/EngineLog.h"
#include "rules/EnemyType.h"
#include "rules/enemies/Skirmish.h"

namespace battle {
namespace {

Task<> Pause(Frames& frames, CancellationToken ct) { co_await frames.DelayAsync(0.15f, ct); }

/// Anybody against anybody, among mines and ice, with hits from outside.
void PlayRandomMelee(std::uint32_t seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    Random chance(seed);
    std::vector<std::string> rows(9, std::string(7, '.'));
    const auto put = [&](char mark) {
        // One short of the 9 rows and 7 columns, because z + 1 and x + 1 are read as well. A mark
        // that finds its place taken is dropped; the hero comes first, on an empty map, and is
        // sure of his.
        const auto z = static_cast<std::size_t>(chance.Below(8)), x = static_cast<std::size_t>(chance.Below(6));
        // Kings and their like take two by two tiles.
        if (rows[z][x] == '.' && rows[z][x + 1] == '.' && rows[z + 1][x] == '.' && rows[z + 1][x + 1] == '.') {
            rows[z + 1][x] = mark;   // the lower row of the drawing has the lower Z
            // Blanks keep later marks off a big one's other three tiles, and Begin passes over
            // them.
            if (mark == 'K' || mark == 'L' || mark == 'G') rows[z][x] = rows[z][x + 1] = rows[z + 1][x + 1] = ' ';
        }
    };
    put('H');
    for (int i = 0; i < 6; ++i) put(Skirmish::Kinds[chance.Below(static_cast<int>(std::size(Skirmish::Kinds)))].first);
    for (int i = 0; i < 4; ++i) put(chance.Below(2) == 0 ? '*' : '~');

    // The fight keeps views into these strings, so rows must last until Begin has read them.
    Skirmish fight({rows.begin(), rows.end()});
    for (const auto& [mark, type] : Skirmish::Kinds) fight.Table[type].AttackPoints = 1 + chance.Below(2);
    fight.Table[EnemyType::SkeletonArcher].CombatType = CombatType::Range;
    // Hits overlap when their reactions take time.
    fight.Scene.OnHit = [&] { return chance.Below(2) == 0 ? Task<>::Done() : Pause(fight.Loop, fight.Battle.Token()); };
    fight.Begin();
    for (int turn = 1; turn <= 12 && !fight.Won; ++turn) {
        const auto enemies = fight.Roster().Enemies();
        if (!enemies.empty()) {
            const auto victim = enemies[static_cast<std::size_t>(chance.Below(static_cast<int>(enemies.size())))];
            const auto hit = [] { return DamageInfo(4, {}, EffectAttribute::Physic); };
            Forget(victim->TryMoveAndDamage(hit, fight.Hero->Transform(), {}, 1), "a kick");
        }
        fight.EnemyTurn();
        // A turn that hangs uses up the 300 frames of EnemyTurn and leaves the round behind.
        ASSERT_TRUE(fight.Won || fight.Round() == turn) << fight.Drawing() << " " << fight.Scene.Story;
    }
}

TEST(Melees, of_all_kinds_end_every_turn_and_leave_nothing_behind) {
    Object::DeleteReleased();
    const std::size_t objects = Object::AliveCount();
    std::string failures;
    const auto listening = EngineLog::Listen([&](const EngineLog::Line& line) {
        if (line.Level == LogLevel::Exception || line.Level == LogLevel::Error) failures += line.Message + "\n";
    });
    for (std::uint32_t seed = 1; seed <= 150 && !HasFatalFailure(); ++seed) PlayRandomMelee(seed);
    Object::DeleteReleased();
    EXPECT_EQ(failures, "");
    EXPECT_EQ(Routine::AliveCount(), 0u);
    EXPECT_EQ(Object::AliveCount(), objects);
}

}   // namespace
}   // namespace battle
