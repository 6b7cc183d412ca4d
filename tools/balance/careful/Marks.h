/*
 * Stands in for the screen in fights that nobody watches, and keeps what a player would have seen
 * marked. MarkedStage puts a MarkedScene into the battle's container; the scene hands out views,
 * and the game's calls to show or hide danger fill and empty their lists. A player such as Careful
 * can then judge by the same marks.
 */
#pragma once
// A fight without a picture that remembers the tiles which it would mark as dangerous.
#include "meta/fight/StillStage.h"
#include "rules/still/StillScene.h"
#include "rules/still/StillScreen.h"

namespace battle {

// All kinds of warning share one list: the latest one shown replaces the others, and hiding any of
// them clears it.
class MarkedEnemyView final : public StillEnemyView {
public:
    using StillEnemyView::StillEnemyView;
    // Copied, because a span does not own its tiles.
    void ShowDelayDamage(std::span<const TilePosition> tiles) override { Marked.assign(tiles.begin(), tiles.end()); }
    void TryHideDelayDamage() override { Marked.clear(); }
    void ShowFireballDelayDamage(const TileMapArea& area) override { Marked = area.TilesPositions; }
    void HideFireballDelayDamage() override { Marked.clear(); }
    void ShowDamageArea(const TileMapArea& area) override { Marked = area.TilesPositions; }
    void TryHideDamageArea() override { Marked.clear(); }

    std::vector<TilePosition> Marked;
};

class MarkedObstacleView final : public StillObstacleView {
public:
    using StillObstacleView::StillObstacleView;
    void ShowDelayDamage(std::span<const TilePosition> tiles) override { Marked.assign(tiles.begin(), tiles.end()); }
    void TryHideDelayDamage() override { Marked.clear(); }

    std::vector<TilePosition> Marked;
    int Damage = 0;   // as he would guess it
};

class MarkedScene final : public StillScene {
public:
    Ref<IEnemyView> GetView(EnemyType type, EnemyMode mode) override {
        // The plain view is made only to learn its size.
        return New<MarkedEnemyView>(StillScene::GetView(type, mode)->Size());
    }
    Ref<IObstacleView> GetView(const ObstacleSpawnInfo& info) override {
        auto view = New<MarkedObstacleView>(info.Direction);
        // A guess from the level alone: level 3 gives 8.
        view->Damage = 5 + info.Level;
        // Nothing here takes views out again, so they live as long as the scene, and a reader has
        // to expect some with no tiles marked.
        Obstacles.push_back(view);
        return view;
    }
    using StillScene::GetView;

    std::vector<Ref<MarkedObstacleView>> Obstacles;
};

class MarkedStage final : public StillStage {
public:
    void Prepare(Container& battle, engine::PrecedentContext&) override {
        const auto screen = New<StillScreen>();
        screen->Resurrection = Resurrection;
        battle.Instance<StillScreen, IBattleScreen, IBattleScreenHints, INotificationView, IBattleUiNavigation,
                        IAbilityConfirmPresenter>(screen);
        // Registered under both types: the game asks for IBattleScene, while whoever wants the
        // marks asks for MarkedScene. Each fight gets a new one, so no marks are left over from
        // the last.
        battle.Instance<MarkedScene, IBattleScene>(New<MarkedScene>());
    }
};

}   // namespace battle
