/*
 * Turns a request for a gesture into a newly made mode: the battle's container builds the concrete
 * class, and the caller sees only the interface. PlayerInputController makes the result current
 * through InputsController and starts it with the token it gets back.
 */
#include "rules/input/InputsFactory.h"

#include "base/Container.h"
#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/PossibleDamageView.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/AreaInteractor.h"
#include "rules/input/CardUseInputs.h"
#include "rules/input/HeroMoveInputs.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/ITutorialController.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace battle {

Ref<IMoveInput> InputsFactory::ClickMove() { return _battle.Make<HeroClickMoveInput>(); }
Ref<IMoveInput> InputsFactory::DragMove() { return _battle.Make<HeroDragMoveInput>(); }
Ref<ICardInput> InputsFactory::ClickCard() { return _battle.Make<CardClickUseInput>(); }
Ref<ICardInput> InputsFactory::DragCard() { return _battle.Make<CardDragUseInput>(); }

}   // namespace battle
