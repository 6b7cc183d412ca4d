/*
 * Turns the steps of a battle into traffic on typed channels. Plain steps go through Tell, which
 * sends a value and drops the reply; the move and card questions send `true` along and return the
 * channel's bool to the caller. The channels are protected so that a derived script can reach
 * them, while Tell is private and keeps the sending here. DefaultTutorialController adds its own
 * condition to the card answer and replaces the two reviews.
 */
#pragma once
#include "rules/turns/ITutorialController.h"
#include "rules/turns/SyncProcessingChannel.h"

namespace battle {

class IBattleUiNavigation;

/// Puts each step of the battle as a question on a channel of its own. A script derives from it, takes the channels
/// that it cares about, and overrides what it wants to decide itself.
class TutorialController : public virtual ITutorialController {
public:
    Task<> BeforeTurnStartAsync() override { return Tell(BeforeTurnStart); }
    // Final, unlike the other turn steps, so a script can react to it only through the TurnStart
    // channel.
    Task<> TurnStartAsync() final { return Tell(TurnStart); }
    // It has no channel, so a script that cares about this step must override it.
    Task<> FirstPlayerTurnStartAsync() override { return Task<>::Done(); }
    Task<> EndTurnAsync() override { return Tell(TurnEnd); }
    Task<> EnemyTurnsEnded() override { return Tell(EnemiesTurnEnded); }
    Task<> ArcherAimAsync(TilePosition tile) override { return Tell(ArcherAim, tile); }

    Task<bool> CanMoveAsync(TilePosition tile) override { return CanMove.ProcessAsync(tile, true); }
    Task<> MoveClickAsync() override { return Tell(MoveClick); }
    Task<> ClickMoveEndAsync() override { return Tell(MoveClickEnd); }
    Task<> MoveDragAsync() override { return Tell(MoveDrag); }
    Task<> MoveDragEndAsync(bool moved) override { return Tell(MoveDragEnd, moved); }
    Task<> MoveAsync() override { return Tell(MoveStart); }
    Task<> MoveEndAsync() override { return Tell(MoveEnd); }

    Task<bool> CanUseCardAsync(TileMapArea affectedArea) override {
        // The area is moved away here. An override that still needs it afterwards has to pass a
        // copy to this method, as DefaultTutorialController does.
        return CanUseCard.ProcessAsync(std::move(affectedArea), true);
    }
    Task<> CardClickAsync() override { return Tell(CardClick); }
    Task<> CardClickEndAsync(bool used) override { return Tell(CardClickEnd, used); }
    Task<> CardDragAsync() override { return Tell(CardDrag); }
    Task<> CardDragEndAsync(bool used) override { return Tell(CardDragEnd, used); }
    Task<> CardUseStartAsync() override { return Tell(CardUseStart); }
    Task<> CardUseEndAsync(bool used) override { return Tell(CardUseEnd, used); }
    void ShowCardPopupInfoAsync(Ref<IBattleCardInfoPopup> popup) final;

    // False says that nothing was reviewed, and it stays the answer until a derived class
    // overrides this.
    Task<bool> TryReviewDeath() override { return Task<bool>::FromResult(false); }
    Task<bool> TryReviewDamage() override { return Task<bool>::FromResult(false); }

protected:
    // Takes the place of void, so that steps without a value or an answer can use the same channel
    // template.
    struct Unit {};   // nothing to say
    template <class T>
    using Step = SyncProcessingChannel<T, Unit>;

    // Protected, so only derived classes can be made; EmptyTutorialController is the one that adds
    // nothing.
    TutorialController() = default;

    Step<Unit> BeforeTurnStart, TurnStart, TurnEnd, EnemiesTurnEnded;
    Step<TilePosition> ArcherAim;
    SyncProcessingChannel<TilePosition, bool> CanMove;
    Step<Unit> MoveClick, MoveClickEnd, MoveDrag, MoveStart, MoveEnd;
    Step<bool> MoveDragEnd;
    SyncProcessingChannel<TileMapArea, bool> CanUseCard;
    Step<Unit> CardClick, CardDrag, CardUseStart;
    Step<bool> CardClickEnd, CardDragEnd, CardUseEnd;
    Step<Ref<IBattleCardInfoPopup>> CardPopup;

private:
    template <class T>
    static Task<> Tell(Step<T>& step, T value = {}) {
        // The value lives in the coroutine's own frame across the wait, but the step is a
        // reference, so the controller must outlive the task.
        co_await step.ProcessAsync(std::move(value), Unit{});
    }
};

/// No tutorial.
class EmptyTutorialController final : public TutorialController {};

/// Reviews the hero's first wound and his deaths, and may refuse cards that would hit nothing: as its config says.
class DefaultTutorialController : public TutorialController {
public:
    DefaultTutorialController(IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen, ITileMap& tileMap,
                              ITutorialFlags& tutorialFlags, ITutorialEvents& events, TutorialConfig config,
                              CancellationToken ct);

    Task<bool> CanUseCardAsync(TileMapArea affectedArea) override;
    Task<bool> TryReviewDeath() override;
    Task<bool> TryReviewDamage() override;

protected:
    IBattleUiNavigation& UINavigation;

private:
    IBattleScreen& _battleScreen;
    ITileMap& _tileMap;
    ITutorialFlags& _tutorialFlags;
    ITutorialEvents& _events;
    TutorialConfig _config;
    CancellationToken _ct;
};

}   // namespace battle
