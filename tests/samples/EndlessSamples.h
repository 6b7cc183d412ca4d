/*
 * Builds the samples of the endless dungeon. The tower function prepares rating and booster
 * progress and opens the main screen; overTower opens a second screen above it and ties the two
 * together, so that the lower one goes when the upper one ends. The functions for cooldown and
 * leaderboard add the state their own screen needs.
 */
#pragma once
#include "meta/endless/Endless.h"
#include "meta/endless/Screens.h"
#include "meta/player/Player.h"
#include "meta/player/Screens.h"
#include "platform/services/Cloud.h"
#include "samples/SamplePlayer.h"

namespace samples {

// Takes both screens by value, so the waiting task keeps them alive until the upper one has ended.
inline Task<> CloseWith(Ref<engine::IScreen> screen, Ref<engine::IScreen> below) {
    co_await screen->ResultTask().EndAsync();
    below->Dispose();
}

inline std::vector<Sample> EndlessSamples() {
    // A resting tower gets one win and opens its booster, and the number of wins passed in is
    // ignored. Otherwise the tutorial flag is set and the wins are added one by one.
    const auto tower = [](int wins, bool rests) {
        return [=](SamplePlayer& player) {
            auto& boosters = player.Services->Get<meta::IEndlessBattleBoosterService>();
            player.Services->Get<meta::IUserService>().AddRating(384);
            if (rests) {
                boosters.ProcessLevelResult(battle::LevelResult::Win);
                boosters.OpenCurrentBooster();
            } else {
                player.Services->Get<meta::ITutorialService>().Set(battle::TutorialFlag::EndlessDungeonRewardReceived);
                for (int i = 0; i < wins; ++i) boosters.ProcessLevelResult(battle::LevelResult::Win);
            }
            return meta::EndlessDungeonScreen.Open(player.Module(), {});
        };
    };
    const auto overTower = [tower](auto open, int wins = 2) {
        return [=](SamplePlayer& player) {
            // The declarators run from left to right, so the tower is open before the screen that
            // belongs above it.
            const Ref<engine::IScreen> below = tower(wins, false)(player), screen = open(player);
            Forget(CloseWith(screen, below), "the tower");
            return screen;
        };
    };
    const auto cooldown = [](meta::CooldownPopupType type) {
        return [type](SamplePlayer& player) {
            // Opens the booster that the three wins given to the tower have prepared.
            player.Services->Get<meta::IEndlessBattleBoosterService>().OpenCurrentBooster();
            return meta::EndlessDungeonUpdateRewardScreen.Open(player.Module(), {}, type);
        };
    };
    const auto best = [](SamplePlayer& player) {
        static constexpr std::pair<const char*, int> kOthers[] = {
            {"Morwen", 3120},   {"Halvard", 2875}, {"Tinder", 2410}, {"Old Crow", 1270}, {"Sable", 1198},
            {"Brannoch", 1044}, {"Mothwing", 990}, {"Огарок", 873},  {"Dusk", 861},      {"Eira", 70}};
        for (const auto& [name, rating] : kOthers) {
            player.Services->Get<platform::IDocumentStore>()
                .WriteAsync("prod-leaderboard",
                            {name, {{"Nickname", std::string(name)}, {"Rating", std::int64_t{rating}}}})
                .GetResult();
        }
        auto& user = player.Services->Get<meta::IUserService>();
        user.SetNickname("Ysolde");
        // The tower below has already added 384, so a player starting from zero has 1284 and lands
        // fourth, between 2410 and 1270.
        user.AddRating(900);
        return meta::EndlessDungeonLeaderboardScreen.Open(player.Module(), {});
    };
    return {{"Endless", tower(2, false)},
            {"Endless ready", tower(3, false)},
            {"Endless rests", tower(0, true)},
            {"EndlessPopup", overTower(Plain("", meta::EndlessDungeonPopup).Open, 3)},
            {"Cooldown", overTower(cooldown(meta::CooldownPopupType::BeforeFight), 3)},
            {"Cooldown reward", overTower(cooldown(meta::CooldownPopupType::RewardNotAvailable), 3)},
            {"Leagues", overTower(Plain("", meta::EndlessDungeonRewardScreen).Open)},
            {"Leaderboard", overTower(best)},
            Plain("Nickname", meta::NicknameScreen)};
}

}   // namespace samples
