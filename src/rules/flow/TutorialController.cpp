/*
 * Answers whether a card may be used and shows the messages about wounds and death, waiting until
 * each is closed. The config switches are asked first, so a review that is off returns false at
 * once and touches nothing. Both reviews keep the health hint up through a scoped object, so it
 * also goes away when the wait ends in an exception.
 */
#include "rules/flow/TutorialController.h"

#include <algorithm>

#include "rules/map/ITileMap.h"
#include "rules/view/IBattleScreen.h"

namespace battle {

namespace {

/// Points at the hero's health while it lives.
class HealthHint {
public:
    explicit HealthHint(IBattleScreen& screen) : _screen(screen) { _screen.ShowHealthHint(); }
    // A copy would hide the hint when it goes, though the original still needs it.
    HealthHint(const HealthHint&) = delete;
    ~HealthHint() { _screen.HideHealthHint(); }

private:
    IBattleScreen& _screen;
};

}   // namespace

void TutorialController::ShowCardPopupInfoAsync(Ref<IBattleCardInfoPopup> popup) {
    Forget(Tell(CardPopup, std::move(popup)), "the tutorial's card popup");
}

DefaultTutorialController::DefaultTutorialController(IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen,
                                                     ITileMap& tileMap, ITutorialFlags& tutorialFlags,
                                                     ITutorialEvents& events, TutorialConfig config,
                                                     CancellationToken ct)
    : UINavigation(uiNavigation),
      _battleScreen(battleScreen),
      _tileMap(tileMap),
      _tutorialFlags(tutorialFlags),
      _events(events),
      _config(config),
      _ct(std::move(ct)) {}

Task<bool> DefaultTutorialController::CanUseCardAsync(TileMapArea affectedArea) {
    const bool allowed = co_await TutorialController::CanUseCardAsync(affectedArea);
    if (!allowed || !_config.RestrictUseCardWhenNoTargets) co_return allowed;
    co_return std::ranges::any_of(affectedArea.TilesPositions, [this](TilePosition tile) {
        // Validity is asked before the lookup, so a tile of the area that is off the map is never
        // looked up. One occupied tile is enough; an empty area is refused.
        return _tileMap.PositionIsValid(tile) && _tileMap[tile].IsOccupied();
    });
}

Task<bool> DefaultTutorialController::TryReviewDeath() {
    if (!_config.ReviewDeath) co_return false;
    {
        const HealthHint hint(_battleScreen);
        co_await UINavigation.ShowTutorialMessage("HpMessage", _ct)->Closed();
    }
    _events.LogEvent("tutorial_death");
    co_return true;
}

Task<bool> DefaultTutorialController::TryReviewDamage() {
    if (!_config.ReviewDamage || _tutorialFlags.IsSet(TutorialFlag::WatchYourHealthMessageShown)) co_return false;
    const HealthHint hint(_battleScreen);
    {
        const ScopedUse enemyTurnStaysHidden(_battleScreen.ShowingTurnEffectGate().Use());
        co_await UINavigation.ShowTutorialMessage("WatchYourHealth", _ct)->Closed();
    }
    // Set only after the message has closed: a wait that throws leaves the flag unset, and the
    // next wound shows the message again.
    _tutorialFlags.Set(TutorialFlag::WatchYourHealthMessageShown);
    co_return true;
}

}   // namespace battle
