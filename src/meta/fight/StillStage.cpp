/*
 * Supplies a battle with a scene and a screen that need no real picture, one screen object
 * answering for several interfaces.
 */
#include "meta/fight/StillStage.h"

#include "base/Container.h"
#include "rules/still/StillScene.h"

namespace battle {

void StillStage::Prepare(Container& battle, engine::PrecedentContext&) {
    const auto screen = New<StillScreen>();
    // The answer is handed over here, so it must be set before the battle starts.
    screen->Resurrection = Resurrection;
    battle.Instance<StillScreen, IBattleScreen, IBattleScreenHints, INotificationView, IBattleUiNavigation,
                    IAbilityConfirmPresenter>(screen);
    battle.Instance<StillScene, IBattleScene>(New<StillScene>());
}

}   // namespace battle
