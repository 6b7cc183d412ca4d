/*
 * Numbers the kinds of enemy and registers their names with Boost.Describe, through which
 * `EnumText` and `TryParseEnum` convert between value and name.
 */
#pragma once
// The numbers stand in saves, tables and level templates: never change or reuse one.
#include <boost/describe/enum.hpp>

namespace battle {

enum class EnemyType {
    SkeletonWarrior = 0,
    SkeletonArcher = 1,
    SkeletonPriest = 2,
    SkeletonBerserk = 3,
    UndeadKing = 4,
    GhoulFighter = 5,
    GhoulMiner = 6,
    GhoulWarden = 7,
    RottingGhoul = 8,
    MineLord = 9,
    Chest = 10,
    Barrel = 11,
    TutorialMelee = 12,
    TutorialRange = 13,
    ZombieMurderer = 14,
    Bomb = 15,
    SkeletonWizard = 16,
    DemonImp = 17,
    DemonLord = 18,
    DemonGrunt = 19,
    DemonBomb = 20,
    DemonFatty = 21,
    DemonFattyBoss = 22,
    Wall = 23,
    // The numbers run from 0 to 24 without a gap, so 25 is the next free one.
    SkeletonArcherFire = 24
};
// A member left out here still compiles, but `EnumText` then gives its number and `TryParseEnum`
// rejects its name.
BOOST_DESCRIBE_ENUM(EnemyType, SkeletonWarrior, SkeletonArcher, SkeletonPriest, SkeletonBerserk, UndeadKing,
                    GhoulFighter, GhoulMiner, GhoulWarden, RottingGhoul, MineLord, Chest, Barrel, TutorialMelee,
                    TutorialRange, ZombieMurderer, Bomb, SkeletonWizard, DemonImp, DemonLord, DemonGrunt, DemonBomb,
                    DemonFatty, DemonFattyBoss, Wall, SkeletonArcherFire)

}   // namespace battle
