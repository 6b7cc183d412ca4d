#include "meta/run/SomeRun.h"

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
    const auto& authored = game.Rooms.Get("FirstFight");
    EXPECT_EQ(WriteJson(generate(true).SpawnInfos, -1), WriteJson(authored.SpawnInfos, -1));

    const auto room = generate(false);
    ASSERT_EQ(room.SpawnInfos.size(), authored.SpawnInfos.size() + 4);
    EXPECT_EQ(room.SpawnInfos[0].Level, authored.SpawnInfos[0].Level + 4);
    for (std::size_t i = authored.SpawnInfos.size(); i < room.SpawnInfos.size(); ++i)
        EXPECT_EQ(room.SpawnInfos[i].Level, room.SpawnInfos[i].EnemyMode == EnemyMode::Elite ? 6 : 5);
}

TEST(Rooms, of_the_endless_mode_follow_the_rating) {
    struct User final : public virtual IUserService {
        const ReactiveProperty<std::string>& Nickname() const override { return Name; }
        const ReactiveProperty<int>& Rating() const override { return Points; }
        void SetNickname(std::string) override {}
        void AddRating(int) override {}
        const std::string& CloudDocumentId() const override { return Name.Value(); }
        void SetCloudDocumentId(std::string) override {}
        ReactiveProperty<std::string> Name;
        ReactiveProperty<int> Points;
    } user;
    SomeRun game;
    LevelGeneratorSettingsContainer settings;
    const std::string file = "content/config/EndlessLevels.json";
    ReadJsonInto(settings, platform::ReadWholeFile(file, file), file);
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
