#include "meta/run/DungeonEventPresenter.h"

#include <algorithm>

#include "base/Random.h"
#include "rules/records/ActionPoints.h"

namespace meta {
namespace {

constexpr float kTrapShare = 0.2f;   // of the full health
constexpr int kAltarTurns = 2, kAltarBuff = 5, kAltarDebuff = -3;

}   // namespace

Task<> DungeonEventPresenter::StartLevel(Ref<IDungeonLevelModel> room) {
    co_await _uiNavigation.DungeonScreen().PlayStartLevelAnimationAsync(room);
    switch (room->LevelType()) {
        case DungeonLevelType::Tutorial:
        case DungeonLevelType::Default:
        case DungeonLevelType::Boss:
            co_return co_await _observer.StartBattle(room, false);
        case DungeonLevelType::Hard:
            co_return co_await _observer.StartBattle(room, true);
        case DungeonLevelType::Peaceful:
            co_return co_await PeacefulRoomEntry(room);
        case DungeonLevelType::Random:
            co_return co_await PlayRandomRoom(room);
    }
    throw std::out_of_range("the room " + std::to_string(room->Id()) + " is of no kind that a run knows");
}

/// Its kind is drawn now, each time it is entered.
Task<> DungeonEventPresenter::PlayRandomRoom(Ref<IDungeonLevelModel> room) {
    enum { Fight, HardFight, Peace, Count };
    const int kind = _random.Range(0, Count);
    if (kind == Peace) co_return co_await PeacefulRoomEntry(room);
    co_await FightScreen.AskAsync(_uiNavigation.Navigation(), _ct, false, kind == HardFight);
    co_await _observer.StartBattle(room, kind == HardFight);
}

Task<> DungeonEventPresenter::PeacefulRoomEntry(Ref<IDungeonLevelModel> room) {
    enum { Empty, Chest, Altar, Count };
    bool isPassed = true;
    switch (_random.Range(0, Count)) {
        case Empty:
            co_await EmptyRoomScreen.AskAsync(_uiNavigation.Navigation(), _ct);
            break;
        case Chest:
            co_await PlayChest(*room);
            break;
        case Altar:
            isPassed = co_await PlayAltar();
            break;
    }
    if (isPassed) co_await _observer.PassLevel(room);
    else co_await _observer.StartBattle(room, false);
}

Task<> DungeonEventPresenter::PlayChest(const IDungeonLevelModel& room) {
    auto& navigation = _uiNavigation.Navigation();
    if (!co_await ChestScreen.AskAsync(navigation, _ct)) co_return;
    enum { Trap, Treasure, Count };
    if (_random.Range(0, Count) == Treasure) {
        const Reward reward = _progressService.GetChestReward(room);
        _progressService.ApplyChestReward(reward);   // before it is shown: the game may end meanwhile
        co_await ChestRewardScreen.AskAsync(navigation, _ct, reward);
        co_return;
    }
    const auto health = _progressService.CurrentDungeon()->Health().Value();
    const int damage = std::max(1, static_cast<int>(static_cast<float>(health.MaximumPoints) * kTrapShare));
    co_await DamageScreen.AskAsync(navigation, _ct, damage, health.CurrentPoints, health.MaximumPoints);
    _progressService.DealDamage(damage);
}

Task<bool> DungeonEventPresenter::PlayAltar() {
    auto& navigation = _uiNavigation.Navigation();
    if (!co_await AltarScreen.AskAsync(navigation, _ct)) co_return true;
    enum { Heal, Buff, Debuff, Fight, Count };
    switch (_random.Range(0, Count)) {
        case Heal: {
            const auto health = _progressService.CurrentDungeon()->Health().Value();
            const int heal = health.MaximumPoints - health.CurrentPoints;
            co_await HealScreen.AskAsync(navigation, _ct, heal);
            _progressService.DealHeal(heal);
            break;
        }
        case Buff: {
            const auto status = New<AltarApBuffStatus>(kAltarTurns, kAltarBuff);
            co_await DungeonBuffScreen.AskAsync(navigation, _ct, status);
            _progressService.AddStatus(status);
            break;
        }
        case Debuff: {
            const auto status = New<AltarApBuffStatus>(kAltarTurns, kAltarDebuff);
            co_await DungeonDebuffScreen.AskAsync(navigation, _ct, status);
            _progressService.AddStatus(status);
            break;
        }
        case Fight:
            co_await FightScreen.AskAsync(navigation, _ct, true, false);
            co_return false;
    }
    co_return true;
}

}   // namespace meta
