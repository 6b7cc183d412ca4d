#pragma once
#include <functional>

#include "rules/Fwd.h"

namespace battle {

class IBattleProgressCounter;
class IBossNotification;
class ICardHandReadOnly;
struct HeroLook;

/// What the HUD shows of one battle. Everything outlives its binding.
struct BattleUiModel {
    IPlayerInput& PlayerInput;
    IActionPointsRead& ActionPoints;   // the hero's
    IHealthServiceReadOnly& Health;
    ICardHandReadOnly& CardHand;
    const HeroLook& Look;                // whose face is shown
    std::function<bool()> CanDropCard;   // he has the points for a new hand
    int DropCost = 0;

    const IStatusable* Statuses = nullptr;   // whose are shown
    IBattleProgressCounter* ProgressCounter = nullptr;
    std::function<IBossNotification*()> BossNotification;   // made when it is first asked for; may answer none
    bool AutoBattleAvailable = false;
    std::function<void()> Pause;   // opens what stands over a waiting fight
};

}   // namespace battle
