/*
 * Builds the samples of a dungeon run: the map, the popups above it and the results. StartRun
 * brings the player's progress to a chosen room through the real progress service, MapOf opens the
 * map on that run, and Playing and OverMap wrap such a map to add a movement or a popup. Run and
 * Gifts take the place of the gameplay and choice services, and have to be registered before the
 * screen that uses them is opened. Everything happens inside the Open functions, so a sample can
 * be opened for a fresh player each time.
 */
#pragma once
#include "meta/run/Screens.h"
#include "meta/worlds/Worlds.h"
#include "rules/CardType.h"
#include "samples/SamplePlayer.h"

namespace samples {

/// A run that waits for the player on its map, and remembers what he wanted.
struct Run final : virtual meta::IDungeonGameplay {
    // Keeps the id alone, so the room itself is not held after the call.
    void StartLevel(Ref<meta::IDungeonLevelModel> room) override { Entered = room->Id(); }
    void Exit() override { Left = true; }
    bool BattleTutorialAhead() const override { return LessonAhead; }
    bool DungeonTutorialAhead() const override { return LessonAhead; }

    // Stays -1 until a room is entered.
    int Entered = -1;
    bool Left = false, LessonAhead = false;
};

/// Three gifts between two floors, and the one that was taken.
struct Gifts final : virtual meta::IChoiceService {
    // Makes new objects at every call: two calls give equal gifts, but not the same ones, so they
    // can't be compared by reference.
    std::vector<Ref<meta::IChoiceStatus>> GetModels() override {
        return {New<battle::HealingStatus>(30),
                New<battle::RandomCardStatus>(battle::CardKey{battle::CardType::FireBall, 1}),
                New<battle::RandomUpgradeStatus>()};
    }
    void ApplyStatus(Ref<meta::IChoiceStatus> choice) override { Taken.push_back(choice->GetType()); }
    // Names the same card as the second gift of GetModels, in an object of its own.
    Ref<meta::IChoiceStatus> Held() const override {
        return New<battle::RandomCardStatus>(battle::CardKey{battle::CardType::FireBall, 1});
    }
    void RegisterLastChoice() override {}
    void TryReapplyLastChoice() override {}
    // A value is either a number or a text, and the type of the gift decides which: healing gives
    // 12, a random card gives its name. An upgrade falls through to the empty list.
    std::vector<std::variant<int, std::string>> GetDescriptionValues(const meta::IChoiceStatus& choice) const override {
        if (choice.GetType() == battle::ChoiceType::Healing) return {12};
        if (choice.GetType() == battle::ChoiceType::RandomCardInDeck) return {"Fire Ball"};
        return {};
    }
    std::string GetUsedChoices() const override { return ""; }
    void ClearAnalyticsData() override {}

    std::vector<battle::ChoiceType> Taken;
};

/// So many rooms of a dungeon are passed, each time through the first open door; the hero is hurt and has found things.
inline Ref<meta::IDungeonInProgressModel> StartRun(SamplePlayer& player, std::string_view dungeon, int passed) {
    auto& progress = player.Services->Get<meta::IDungeonProgressService>();
    // The entry has to come first, because CurrentDungeon is asked for the run that it begins.
    progress.DungeonEntry(Ref(player.Services->Get<meta::IUniverseService>().GetDungeon(dungeon)));
    const auto run = progress.CurrentDungeon();
    // Winning a room is what makes a further one available, so the search starts anew in each
    // round. The found room is dereferenced at once: passed must not be larger than the number of
    // rooms that can be won one after another.
    for (int i = 0; i < passed; ++i) {
        const auto room = *std::ranges::find_if(run->Levels(), &meta::IDungeonLevelModel::Available);
        progress.OnStartLevel(*room);
        // The second room alone gives 2 as its middle reward. With passed = 3 the middle values
        // are 0, 2 and 0, and with passed = 1 the loop ends before the 2. The hero has 28 left
        // after whichever room was last.
        progress.ApplyLevelResult(*room,
                                  {.Win = true, .CurrentHp = 28, .LevelRewards = {{113, i == 1 ? 2 : 0, 1}, {}}});
    }
    return run;
}

inline Sample MapOf(std::string name, std::string dungeon, int passed, bool lessonAhead = false) {
    return {std::move(name), [=](SamplePlayer& player) {
                // The flag is set and the object registered before the map opens, so a map that
                // asks about the lesson while it is being built already gets the right answer.
                const auto gameplay = New<Run>();
                gameplay->LessonAhead = lessonAhead;
                player.Services->Instance<Run, meta::IDungeonGameplay>(gameplay);
                // StartRun is an argument of Open and is therefore finished before the screen is
                // opened.
                return meta::DungeonScreen.Open(player.Module(), {}, StartRun(player, dungeon, passed));
            }};
}

/// The map while it plays something.
inline Sample Playing(std::string name, const Sample& opened, std::function<Task<>(meta::IDungeonScreen&)> play) {
    // The sample is captured as a copy, so a temporary such as the result of MapOf may be passed.
    return {std::move(name), [=](SamplePlayer& player) {
                const auto map = opened.Open(player);
                // One frame goes by before the movement is asked for, so play meets a map that has
                // been through a frame.
                player.Frames.RunFrame(0);
                // The task is let go and not awaited: the caller gets the map back while it still
                // moves.
                Forget(play(dynamic_cast<meta::IDungeonScreen&>(*map)), "a map that moves");
                return map;
            }};
}

/// Over the map, as in the game.
inline Task<> EndTogether(Ref<engine::IScreen> popup, Ref<engine::IScreen> map) {
    // Both screens are held by value in the coroutine, which keeps them alive until the popup has
    // ended. Only then does the map go.
    co_await popup->ResultTask().EndAsync();
    map->Dispose();
}
template <class Screen, class... Args>
Sample OverMap(std::string name, const Screen& screen, Args... args) {
    // The arguments are copied, but the screen is kept by reference and has to outlive the sample.
    // The popup is what is returned, so whoever closes it closes the map too, through EndTogether.
    return {std::move(name), [&screen, args...](SamplePlayer& player) -> Ref<engine::IScreen> {
                const auto map = MapOf("", "Dungeon0.4", 3).Open(player);
                player.Frames.RunFrame(0);
                const auto popup = screen.Open(player.Module(), {}, args...);
                Forget(EndTogether(popup, map), "a popup over the map");
                return popup;
            }};
}

inline std::vector<Sample> RunSamples() {
    const meta::DungeonResultModel result{.Name = "KEY_DUNGEON0_4_NAME",
                                          .Rewards = {{1240, 12, 5}, {}},
                                          .CardRewardForPass = 4,
                                          .Win = true,
                                          .LevelsCountCompleted = 6,
                                          .TurnsCountMade = 41};
    // Both start as copies of the won result and change a few fields. What is not set below stays:
    // the lost run still shows 6 levels and 41 turns.
    auto lost = result, endless = result;
    lost.Win = false;
    lost.Rewards = {{340, 0, 3}, {}};
    endless.Name = "KEY_ENDLESS_DUNGEON";
    endless.Rating = 1284;
    endless.RatingToAdd = 26;
    return {
        MapOf("Run", "Dungeon0.4", 3),
        MapOf("Run begun", "Dungeon0.2", 1),
        MapOf("Run mines", "Dungeon1.1", 2),
        MapOf("Run long", "Dungeon2.3", 4),
        Playing("Run taught", MapOf("", "TutorialDungeon0", 1, true),
                [](auto& map) {
                    // The hint returns nothing to wait for, so a finished task is handed back to
                    // satisfy Playing.
                    map.ShowNextLevelHint();
                    return Task<>::Done();
                }),
        Playing("Boss taught", MapOf("", "Dungeon0.1", 1),
                [](auto& map) {
                    map.ShowBossLevelHint();
                    return Task<>::Done();
                }),
        {"Run passed",
         [](SamplePlayer& player) {
             // The map opens with one room passed, and the progress moves on only afterwards,
             // right before the animation is asked for. Passing that room in MapOf would leave no
             // change to happen while the map is open.
             return Playing("", MapOf("", "Dungeon0.2", 1),
                            [&player](auto& map) {
                                auto& progress = player.Services->template Get<meta::IDungeonProgressService>();
                                progress.LevelPassWithoutBattle(*progress.CurrentDungeon()->Levels()[1]);
                                return map.PlayProgressAnimationAsync();
                            })
                 .Open(player);
         }},
        Playing("Run won", MapOf("", "Dungeon0.1", 3), [](auto& map) { return map.PlayOpenChestAsync(6); }),
        {"Choice",
         [](SamplePlayer& player) {
             // Must come before OverMap opens the popup, so that the three gifts are there when it
             // asks for them.
             player.Services->Single<Gifts, meta::IChoiceService>();
             return OverMap("", meta::ChoicePopupScreen).Open(player);
         }},
        {"Result won", [result](SamplePlayer& p) { return meta::DungeonResultScreen.Open(p.Module(), {}, result); }},
        {"Result lost", [lost](SamplePlayer& p) { return meta::DungeonResultScreen.Open(p.Module(), {}, lost); }},
        {"Result endless",
         [endless](SamplePlayer& p) { return meta::DungeonResultScreen.Open(p.Module(), {}, endless); }},
        OverMap("Altar", meta::AltarScreen),
        OverMap("Chest", meta::ChestScreen),
        OverMap("Chest reward", meta::ChestRewardScreen, meta::Reward{120, 3, 2}),
        OverMap("Trap", meta::DamageScreen, 8, 28, 40),
        OverMap("Heal", meta::HealScreen, 12),
        OverMap("Buff", meta::DungeonBuffScreen, Ref<battle::IChangeApStatus>(New<battle::AltarApBuffStatus>(2, 5))),
        OverMap("Debuff", meta::DungeonDebuffScreen,
                Ref<battle::IChangeApStatus>(New<battle::AltarApBuffStatus>(2, -3))),
        OverMap("Empty room", meta::EmptyRoomScreen),
        OverMap("Fight announced", meta::FightScreen, false, false),
        OverMap("Fight hard", meta::FightScreen, false, true),
        OverMap("Fight altar", meta::FightScreen, true, false)};
}

}   // namespace samples
