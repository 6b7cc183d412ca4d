#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "base/tasks/Task.h"
#include "rules/CardKey.h"
#include "rules/map/TileMapArea.h"

namespace battle {

/// What the player has seen or passed once and for all; the save keeps it under these names.
enum class TutorialFlag {
    BattleTutorialPassed,
    DungeonTutorialPassed,
    EndlessDungeonTutorialPassed,
    EnemyInfoTutorialPassed,
    StunCardTutorialPassed,
    WatchYourHealthMessageShown,
    DebuffMessageShown,
    GhoulBattleMessageShown,
    EndlessDungeonBattleMessageShown,
    // Between the fights
    DeckTutorialPassed,
    EndlessDungeonRewardReceived,
    FinishMessageShown,
    PriestBecomeUndeadMessageShown,
    EntryDungeonForkMessageShown,
    FirstChoiceTutorialMessageShown,
    FirstEnergyShortageMessageShown,
    HeroesPreviewShown
};

class ITutorialFlags : public virtual Object {
public:
    virtual bool IsSet(TutorialFlag flag) const = 0;
    virtual void Set(TutorialFlag flag) = 0;   // saves
};

/// What tutorials report, for analytics.
class ITutorialEvents : public virtual Object {
public:
    virtual void LogEvent(std::string_view name) = 0;
};

/// What a tutorial switches on for one battle.
struct TutorialConfig {
    bool ReviewDeath = false, ReviewDamage = false;
    bool RestrictUseCardWhenNoTargets = false;
};

/// The steps of a battle at which a tutorial may look on, hold the battle, or say no. Without a tutorial every answer
/// comes at once. Each step is awaited, except where a line says otherwise. A step that comes while the script is still
/// busy with the last one of its kind waits until the script asks for the next.
class ITutorialController : public virtual Object {
public:
    // Before the fight; none: the battle works them out itself
    virtual std::optional<std::vector<CardType>> StartHand() { return {}; }
    virtual std::optional<std::vector<CardKey>> StartDeck() { return {}; }

    // Turns
    virtual Task<> BeforeTurnStartAsync() = 0;
    virtual Task<> TurnStartAsync() = 0;
    /// The last step of a battle's start. Begin a script here and return: the player may act at once.
    virtual Task<> FirstPlayerTurnStartAsync() = 0;
    virtual Task<> EndTurnAsync() = 0;
    virtual Task<> EnemyTurnsEnded() = 0;   // not awaited
    virtual Task<> ArcherAimAsync(TilePosition tile) = 0;

    // Walking
    virtual Task<bool> CanMoveAsync(TilePosition tile) = 0;
    virtual Task<> MoveClickAsync() = 0;
    virtual Task<> ClickMoveEndAsync() = 0;
    virtual Task<> MoveDragAsync() = 0;
    virtual Task<> MoveDragEndAsync(bool moved) = 0;   // not awaited when the drag was cancelled
    virtual Task<> MoveAsync() = 0;                    // nobody asks yet
    virtual Task<> MoveEndAsync() = 0;

    // Cards. The end steps with false (cancelled) are not awaited.
    virtual Task<bool> CanUseCardAsync(TileMapArea affectedArea) = 0;
    virtual Task<> CardClickAsync() = 0;
    virtual Task<> CardClickEndAsync(bool used) = 0;
    virtual Task<> CardDragAsync() = 0;
    virtual Task<> CardDragEndAsync(bool used) = 0;
    virtual Task<> CardUseStartAsync() = 0;
    virtual Task<> CardUseEndAsync(bool used) = 0;
    virtual void ShowCardPopupInfoAsync(Ref<IBattleCardInfoPopup> popup) = 0;   // not awaited

    // The hero
    /// True: the hero is revived without an offer.
    virtual Task<bool> TryReviewDeath() = 0;
    virtual Task<bool> TryReviewDamage() = 0;
};

}   // namespace battle
