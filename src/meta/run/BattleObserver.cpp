/*
 * Turns the events of a battle into calls on the run's progress, the personal offers and
 * analytics. At the end a victory goes to the progress first, then a story may be shown, and the
 * social network hears of the level last. That order matters because the two waits in the middle
 * can be cancelled with `_ct`, and what is behind them may then not run.
 */
#include "meta/run/BattleObserver.h"

#include "base/tasks/Frames.h"
#include "meta/balance/IPlayerStatsModel.h"
#include "meta/shop/Offers.h"
#include "meta/worlds/ComicsUtils.h"
#include "platform/services/Analytics.h"
#include "rules/EnumText.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/Health.h"

namespace meta {

Task<> BattleObserver::BeforeBattleFinish(BattleResult result) {
    if (result.Win) {   // whoever closes the game now has won all the same
        _progress.BattleWon(result);
        // The last kill may heal him, which takes a moment.
        _healing =
            _hero.HealthService().HealthChangedEvent().Subscribe([this, result](const HealthPointsPack&) mutable {
                // The lambda has its own copy of the result, so it can still change the health and
                // report the victory again when the coroutine is over.
                result.CurrentHp = _hero.CurrentHp();
                _progress.BattleWon(result);
            });
    }
    const std::string& dungeon = _dungeon.Def().Id;
    const std::string comics = EnumText(ComicsEnum::KillingTheKing);
    // A player who has already watched the story goes on without either wait.
    if (result.Win && dungeon == "Dungeon0.4" && _room.LevelType() == DungeonLevelType::Boss &&
        !_comicsService.IsComicsWatched(comics)) {
        constexpr float kRestSeconds = 1.2f;   // the last foe falls and the hand leaves before the story begins
        co_await _frames.DelayAsync(kRestSeconds, _ct);
        co_await ComicsUtils::ShowComics(_navigation, comics, _ct);
    }
    if (!_socialNetwork.IsInitialized()) co_return;
    // Room ids count from 0: the first room is sent as Level 1 and location 0.
    _socialNetwork.LogEvent("level_achieved", {},
                            {{"Level", _room.Id() + 1},
                             {"location", _room.Id()},
                             {"result", result.Text()},
                             {"PlayerLevel", _player.CurrentLevel()},
                             {"DungeonNumber", dungeon}});
}

void BattleObserver::Resurrect(bool forHard) {
    if (!forHard) return;
    _analytics.LogEvent("ingame_resurrect_buy", {{"EnemiesLeft", static_cast<int>(_enemies.Enemies().size())},
                                                 {"WorldId", _dungeon.World().Def().Id},
                                                 {"DungeonId", _dungeon.Def().Id},
                                                 {"RoomNumber", _room.FloorId()},
                                                 {"LevelType", EnumText(_room.LevelType())}});
}

void BattleObserver::SaveProgress() {
    _progress.UpdateHealth(_hero.CurrentHp(), _hero.MaxHp());
    _progress.SaveRewards();
}

void BattleObserver::LevelComplete(const BattleResult& result) {
    // The offers hear of defeats, too; the progress is told only of a victory.
    _personalOffers.OnLevelComplete(result.Win);
    if (result.Win) _progress.OnTurnEnd();
}

}   // namespace meta
