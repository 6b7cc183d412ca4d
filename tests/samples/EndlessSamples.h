#pragma once
#include "meta/endless/Endless.h"
#include "meta/endless/Screens.h"
#include "meta/player/Player.h"
#include "meta/player/Screens.h"
#include "platform/services/Cloud.h"
#include "samples/SamplePlayer.h"

namespace samples {

inline std::vector<Sample> EndlessSamples() {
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
    const auto cooldown = [](meta::CooldownPopupType type) {
        return [type](SamplePlayer& player) {
            auto& boosters = player.Services->Get<meta::IEndlessBattleBoosterService>();
            boosters.ProcessLevelResult(battle::LevelResult::Win);
            boosters.OpenCurrentBooster();
            return meta::EndlessDungeonUpdateRewardScreen.Open(player.Module(), {}, type);
        };
    };
    const auto best = [](SamplePlayer& player) {
        static constexpr std::pair<const char*, int> kOthers[] = {
            {"Morwen", 3120}, {"Halvard", 2875}, {"Tinder", 2410}, {"Old Crow", 1270}, {"Sable", 1198}, {"Огарок", 873}};
        for (const auto& [name, rating] : kOthers) {
            player.Services->Get<platform::IDocumentStore>().WriteAsync(
                "prod-leaderboard", {name, {{"Nickname", std::string(name)}, {"Rating", std::int64_t{rating}}}}).GetResult();
        }
        auto& user = player.Services->Get<meta::IUserService>();
        user.SetNickname("Ysolde");
        user.AddRating(1284);
        return meta::EndlessDungeonLeaderboardScreen.Open(player.Module(), {});
    };
    return {{"Endless", tower(2, false)},
            {"Endless ready", tower(3, false)},
            {"Endless rests", tower(0, true)},
            Plain("EndlessPopup", meta::EndlessDungeonPopup),
            {"Cooldown", cooldown(meta::CooldownPopupType::BeforeFight)},
            {"Cooldown reward", cooldown(meta::CooldownPopupType::RewardNotAvailable)},
            Plain("Leagues", meta::EndlessDungeonRewardScreen),
            {"Leaderboard", best},
            Plain("Nickname", meta::NicknameScreen)};
}

}   // namespace samples
