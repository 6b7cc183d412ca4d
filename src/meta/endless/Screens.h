#pragma once
// What opens over the tower's page.
#include <boost/describe/enum.hpp>

#include "engine/ui/ScreenUtils.h"

namespace screens {
class EndlessDungeonLeaderboardScreenPresenter;
class EndlessDungeonPopupPresenter;
class EndlessDungeonRewardScreenPresenter;
class EndlessDungeonUpdateRewardScreenPresenter;
}   // namespace screens

namespace meta {

/// Why the player is told of the cooldown.
enum class CooldownPopupType { BeforeFight = 0, RewardNotAvailable = 1 };
BOOST_DESCRIBE_ENUM(CooldownPopupType, BeforeFight, RewardNotAvailable)
/// A reward waits while he wants to fight on.
enum class WaitingRewardAnswer { Close = 0, TakeReward = 1, StartBattle = 2 };

using engine::ScreenOf;
inline constexpr ScreenOf<screens::EndlessDungeonPopupPresenter, WaitingRewardAnswer()> EndlessDungeonPopup;
/// True: fight now, for the rating alone.
inline constexpr ScreenOf<screens::EndlessDungeonUpdateRewardScreenPresenter, bool(CooldownPopupType type)>
    EndlessDungeonUpdateRewardScreen;
inline constexpr ScreenOf<screens::EndlessDungeonRewardScreenPresenter, void()> EndlessDungeonRewardScreen;
inline constexpr ScreenOf<screens::EndlessDungeonLeaderboardScreenPresenter, void()> EndlessDungeonLeaderboardScreen;

}   // namespace meta
