/*
 * Draws random rooms and checks the rules they must keep, repeating the draw where a single one
 * could pass by luck. The campaign tests feed CampaignLevelGenerator either the authored floors or
 * small ones built by hand, whose results can be worked out. The endless tests drive
 * RatingFightLevelGenerator with a stub user and either the game's settings or a single hand-made
 * entry. SomeRun supplies the templates, constants and chance.
 */
#include "meta/run/SomeRun.h"
#include "rules/map/Direction.h"

using namespace meta;

TEST(Rooms, have_a_way_to_every_enemy) {
    SomeRun game;
    for (const auto& dungeon : game.Dungeons.DungeonTemplates) {
        for (const auto& floor : dungeon.Floors) {
            for (int i = 0; i < 100; ++i) {
                const bool isHard = i % 2 == 0;
                const auto room =
                    CampaignLevelGenerator(false, floor, isHard, game.Rooms, game.Constants, game.Chance).GetTemplate();
                ASSERT_EQ(LevelGeneratorUtils::FindFault(room), "") << dungeon.Id << ", " << room.Id;
                // An elite is promised only where the floor adds random enemies; with a count of
                // zero, nothing is asked.
                if (isHard && floor.RandomEnemyCount > 0)
                    ASSERT_GE(std::ranges::count(room.SpawnInfos, EnemyMode::Elite, &SpawnInfo::EnemyMode), 1);
            }
        }
    }
}

TEST(Rooms, of_a_repeat_are_as_hard_as_their_floor) {
    SomeRun game;
    DungeonFloor floor{.DefaultEnemyLevel = 4,
                       .FirstLevelTemplate = "FirstFight",
                       .LevelTemplates = {"FirstFight"},
                       .EnemyTypes = {EnemyType::SkeletonWarrior, EnemyType::SkeletonArcher},
                       .RandomEnemyCount = 4};
    const auto generate = [&](bool isFirstPass) {
        return CampaignLevelGenerator(isFirstPass, floor, true, game.Rooms, game.Constants, game.Chance).GetTemplate();
    };
    // On the first pass neither the floor's level nor its four random enemies may touch the
    // authored spawns.
    const auto& authored = game.Rooms.Get("FirstFight");
    EXPECT_EQ(WriteJson(generate(true).SpawnInfos, -1), WriteJson(authored.SpawnInfos, -1));

    const auto room = generate(false);
    ASSERT_EQ(room.SpawnInfos.size(), authored.SpawnInfos.size() + 4);
    EXPECT_EQ(room.SpawnInfos[0].Level, authored.SpawnInfos[0].Level + 4);
    EXPECT_EQ(room.ObstaclesSpawns[0].Level, authored.ObstaclesSpawns[0].Level + 4);
    EXPECT_EQ(room.SpecialObjectSpawns[0].Level, authored.SpecialObjectSpawns[0].Level + 4);
    // Newcomers are appended after the authored foes, so the loop starts at the authored count. An
    // ordinary one gets 1 + 4 = 5, and an elite stands one level higher at 6.
    for (std::size_t i = authored.SpawnInfos.size(); i < room.SpawnInfos.size(); ++i)
        EXPECT_EQ(room.SpawnInfos[i].Level, room.SpawnInfos[i].EnemyMode == EnemyMode::Elite ? 6 : 5);
}

TEST(Rooms, of_a_repeat_mix_the_newcomers_and_keep_them_away_from_hero_and_foes) {
    SomeRun game;
    // A limit of 50 on four newcomers of two types has to give exactly two archers in each room.
    const SomeConstants constants{{"MaxSimilarEnemyCount", "50"}};
    const DungeonFloor floor{.LevelTemplates = {"FirstFight"},
                             .EnemyTypes = {EnemyType::SkeletonWarrior, EnemyType::SkeletonArcher},
                             .RandomEnemyCount = 4};
    const auto isBeside = [](TilePosition a, TilePosition b, int steps) {
        return std::abs(a.X - b.X) + std::abs(a.Z - b.Z) <= steps;
    };
    for (int i = 0; i < 100; ++i) {
        const auto room =
            CampaignLevelGenerator(false, floor, false, game.Rooms, constants.All, game.Chance).GetTemplate();
        // Both spans look into room and live no longer than it does. The split counts on the
        // template having four foes of its own, so that eight entries fall into two halves.
        const auto newcomers = std::span(room.SpawnInfos).last(4), authored = std::span(room.SpawnInfos).first(4);
        EXPECT_EQ(std::ranges::count(newcomers, EnemyType::SkeletonArcher, &SpawnInfo::EnemyType), 2);
        for (const auto& enemy : newcomers) {
            // A newcomer stands at least three steps from the hero and two from an authored foe,
            // counted without diagonals.
            EXPECT_FALSE(isBeside(enemy.TilePosition, room.HeroSpawns.front(), 2));
            for (const auto& other : authored) EXPECT_FALSE(isBeside(enemy.TilePosition, other.TilePosition, 1));
        }
    }
}

namespace {

// The setters do nothing, so a test changes the rating through Points itself.
struct User final : public virtual IUserService {
    const ReactiveProperty<std::string>& Nickname() const override { return Name; }
    const ReactiveProperty<int>& Rating() const override { return Points; }
    void SetNickname(std::string) override {}
    void AddRating(int) override {}
    const std::string& CloudDocumentId() const override { return Name.Value(); }
    void SetCloudDocumentId(std::string) override {}
    ReactiveProperty<std::string> Name;
    ReactiveProperty<int> Points;
};

}   // namespace

TEST(Rooms, of_the_endless_mode_follow_the_rating) {
    User user;
    SomeRun game;
    LevelGeneratorSettingsContainer settings;
    const std::string file = "content/config/EndlessLevels.json";
    ReadJsonInto(settings, platform::ReadWholeFile(file, file), file);
    // At rating 30, for example, the level is 2 and exactly one enemy is of level 3; at 20 none
    // is.
    struct {
        int Rating, Level, SpecialLevel, Higher;   // so many enemies are a level above
    } const cases[] = {{0, 1, 1, 0}, {20, 2, 1, 0}, {30, 2, 1, 1}, {140, 2, 2, 0}, {160, 3, 2, 0}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.Rating);
        user.Points.Set(expected.Rating);
        RatingFightLevelGenerator generator(user, settings, game.Chance);
        EXPECT_EQ(generator.Level(), expected.Level);
        EXPECT_EQ(generator.SpecialObjectsLevel(), expected.SpecialLevel);
        for (int i = 0; i < 200; ++i) {
            const auto room = generator.GetTemplate();
            ASSERT_EQ(LevelGeneratorUtils::FindFault(room), "");
            ASSERT_EQ(std::ranges::count(room.SpawnInfos, expected.Level + 1, &SpawnInfo::Level), expected.Higher);
        }
    }
}

TEST(Rooms, of_the_endless_mode_have_no_dragon_that_looks_at_the_nearer_wall) {
    SomeRun game;
    const User user;
    LevelGeneratorSettingsContainer settings;
    settings.RatingFights = {{.AvailableEnemyTypes = {EnemyType::SkeletonWarrior},
                              .AvailableObstacles = {ObstacleType::Wall, ObstacleType::FireDragon},
                              .Size = {5, 7},
                              .NumberOfImpassableObjects = {4, 4},
                              .NumberOfSpecialObjects = {0, 0}}};
    for (int i = 0; i < 200; ++i) {
        const auto room = RatingFightLevelGenerator(user, settings, game.Chance).GetTemplate();
        for (const auto& dragon : room.ObstaclesSpawns) {
            EXPECT_EQ(dragon.ObstacleType, ObstacleType::FireDragon);
            // The middle of a 5 by 7 room is (2, 3). The product is positive when the dragon looks
            // away from it: at X = 4 a step of +1 gives 1 * 2 = 2 and fails, a step of -1 gives -2
            // and passes. On the middle line both ways give 0 and are allowed.
            const auto at = dragon.TilePosition, ahead = battle::DirectionExtensions::ToGridStep(dragon.Direction);
            EXPECT_LE(ahead.X * (at.X - 2) + ahead.Z * (at.Z - 3), 0) << at.ToString();
        }
    }
}
