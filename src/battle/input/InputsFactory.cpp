/*
 * Picks the concrete class for each way of playing and has the battle's container make it. Callers
 * see the shared interfaces, so a click and a drag can stand in for each other wherever a move or
 * a card input is wanted.
 */
#include "battle/input/InputsFactory.h"

#include "base/Container.h"
#include "battle/abilities/AbilitiesHandler.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/IHeroPresenter.h"
#include "battle/flow/ITutorialController.h"
#include "battle/flow/LevelEnd.h"
#include "battle/input/AreaInteractor.h"
#include "battle/input/CardUseInputs.h"
#include "battle/input/HeroMoveInputs.h"
#include "battle/input/IPlayerMarkersPresenter.h"
#include "battle/map/ITileMap.h"
#include "battle/ui/IBattleScreen.h"

namespace battle {

Ref<IMoveInput> InputsFactory::ClickMove() { return _battle.Make<HeroClickMoveInput>(); }
Ref<IMoveInput> InputsFactory::DragMove() { return _battle.Make<HeroDragMoveInput>(); }
Ref<ICardInput> InputsFactory::ClickCard() { return _battle.Make<CardClickUseInput>(); }
Ref<ICardInput> InputsFactory::DragCard() { return _battle.Make<CardDragUseInput>(); }

}   // namespace battle
