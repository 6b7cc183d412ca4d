#pragma once
// The endless mode as the rest of the game sees it.
#include <string>
#include <vector>

#include "engine/ui/ScreenUtils.h"
#include "meta/Fwd.h"
#include "rules/BattleRun.h"

namespace screens {
class EndlessDungeonScreenPresenter;
}

namespace meta {

class EndlessDungeonGameplay;   // one battle, as a flow: ends with an EndlessBattleResult

struct EndlessBattleResult {
    bool Win = false;
    int Rating = 0;   // the change that the battle earned
    battle::DungeonRewards Rewards;
    int TurnsLeft = 0, MaxTurns = 0;

    struct Log {   // for analytics
        int Moves = 0, Hp = 0;
        std::string PopularAbility;
        std::vector<std::pair<CardType, int>> UsedAbilities;   // in the order of their first use
    } LogStruct;
};

class IEndlessDungeonService : public virtual Object {
public:
    virtual bool IsUnlocked() const = 0;
    /// Empty: no dungeon opens it, and no lesson leads there.
    virtual std::string DungeonIdWhenUnlock() const = 0;
    virtual void HandleUncompletedBattle() = 0;   // on every arrival in the lobby
    /// Gives what a battle has earned and shows it.
    virtual Task<> ProcessResult(EndlessBattleResult result, engine::IPrecedentNavigation& navigation,
                                 CancellationToken ct) = 0;
};

/// The tower's page as the lesson about it leads through it.
class IEndlessDungeonScreenPresenter : public virtual engine::IScreen {
public:
    virtual Task<> WaitForPlay() = 0;   // the battle begins right afterwards
    virtual Task<> WaitForReceiveReward() = 0;
    virtual void ShowVictoriesHint() = 0;
    virtual void HideVictoriesHint() = 0;
};
inline constexpr engine::ScreenOf<screens::EndlessDungeonScreenPresenter, void()> EndlessDungeonScreen;

/// The tower is shut.
class NoEndless final : public virtual IEndlessDungeonService {
public:
    bool IsUnlocked() const override { return false; }
    std::string DungeonIdWhenUnlock() const override { return {}; }
    void HandleUncompletedBattle() override {}
    Task<> ProcessResult(EndlessBattleResult, engine::IPrecedentNavigation&, CancellationToken) override {
        return Task<>::Done();
    }
};

}   // namespace meta
