/*
 * Decides what happens when the hero enters a room, after his walk on the map. Fights are handed
 * to the observer; peaceful rooms draw an event, play it through the UI and apply its effect to
 * the run's progress. A room ends in one of two observer calls, StartBattle or PassLevel, and the
 * observer carries the run on from there. The task of StartLevel therefore lasts until that call
 * is done.
 */
#include "meta/run/DungeonEventPresenter.h"

#include <algorithm>
#include <array>

#include "base/RandomUtils.h"
#include "rules/records/ActionPoints.h"

namespace meta {
namespace {

constexpr float kTrapShare = 0.2f;   // of the full health
// Buff and debuff use the same status for the same number of turns; only the sign of the amount
// differs.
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
    // Reached only by a value without a case above, as each case returns.
    throw std::out_of_range("the room " + std::to_string(room->Id()) + " is of no kind that a run knows");
}

/// Its kind is drawn now, each time it is entered.
Task<> DungeonEventPresenter::PlayRandomRoom(Ref<IDungeonLevelModel> room) {
    using enum DungeonLevelType;
    // Tutorial, Boss and Random are left out, so the draw ends in a fight or a peaceful event and
    // does not come back here.
    const auto kind = RandomUtils::GetRandomElement(_random, std::array{Default, Hard, Peaceful});
    if (kind == Peaceful) co_return co_await PeacefulRoomEntry(room);
    // Tells the player what was drawn, which rooms of a fixed type do not need.
    co_await _uiNavigation.ShowFightAsync(false, kind == Hard, _ct);
    co_await _observer.StartBattle(room, kind == Hard);
}

Task<> DungeonEventPresenter::PeacefulRoomEntry(Ref<IDungeonLevelModel> room) {
    // Only the altar can change this, by waking a fight. PassLevel is skipped then, because the
    // battle brings its own result for the room.
    bool isPassed = true;
    switch (RandomUtils::GetRandomEnum<PeacefulRoomEvent>(_random)) {
        case PeacefulRoomEvent::Empty:
            co_await _uiNavigation.ShowEmptyRoomAsync(_ct);
            break;
        case PeacefulRoomEvent::Chest:
            co_await PlayChest(*room);
            break;
        case PeacefulRoomEvent::Altar:
            isPassed = co_await PlayAltar();
            break;
    }
    if (isPassed) co_await _observer.PassLevel(room);
    else co_await _observer.StartBattle(room, false);
}

Task<> DungeonEventPresenter::PlayChest(const IDungeonLevelModel& room) {
    // A chest left alone costs nothing, and the room still counts as passed.
    if (!co_await _uiNavigation.ShowChestRoom(_ct)) co_return;
    if (RandomUtils::GetRandomEnum<PeacefulChestEvent>(_random) == PeacefulChestEvent::ChestReward) {
        const Reward reward = _progressService.GetChestReward(room);
        _progressService.ApplyChestReward(reward);   // before it is shown: the game may end meanwhile
        co_await _uiNavigation.ShowChestRewardAsync(reward, _ct);
        co_return;
    }
    const auto health = _progressService.CurrentDungeon()->Health().Value();
    // The share is cut down to a whole number but is at least 1: a full health of 34 gives 6, and
    // one of 4 gives 1 instead of 0.
    const int damage = std::max(1, static_cast<int>(static_cast<float>(health.MaximumPoints) * kTrapShare));
    co_await _uiNavigation.ShowDamageAsync(damage, health.CurrentPoints, health.MaximumPoints, _ct);
    // Dealt after the screen that shows the health before the blow. It may kill the hero, which
    // PassLevel looks for next.
    _progressService.DealDamage(damage);
}

Task<bool> DungeonEventPresenter::PlayAltar() {
    // Walking past the altar passes the room.
    if (!co_await _uiNavigation.ShowAltarRoom(_ct)) co_return true;
    switch (RandomUtils::GetRandomEnum<AltarRoomEvent>(_random)) {
        case AltarRoomEvent::Heal: {
            const auto health = _progressService.CurrentDungeon()->Health().Value();
            // What is missing to full health, taken before the screen so that the number shown is
            // the number healed; 0 at full health.
            const int heal = health.MaximumPoints - health.CurrentPoints;
            co_await _uiNavigation.ShowHealAsync(heal, _ct);
            _progressService.DealHeal(heal);
            break;
        }
        case AltarRoomEvent::Buff: {
            const auto status = New<AltarApBuffStatus>(kAltarTurns, kAltarBuff);
            co_await _uiNavigation.ShowBuffAsync(status, _ct);
            _progressService.AddStatus(status);
            break;
        }
        case AltarRoomEvent::Debuff: {
            const auto status = New<AltarApBuffStatus>(kAltarTurns, kAltarDebuff);
            co_await _uiNavigation.ShowDebuffAsync(status, _ct);
            _progressService.AddStatus(status);
            break;
        }
        case AltarRoomEvent::Fight:
            co_await _uiNavigation.ShowFightAsync(true, false, _ct);
            // Makes PeacefulRoomEntry start a normal battle instead of passing the room.
            co_return false;
    }
    co_return true;
}

}   // namespace meta
