#pragma once
#include "battle/input/Inputs.h"

namespace battle {

/// Nobody touches the screen: each way of playing with the finger waits until it is replaced.
class StillInputs final : public virtual IInputsFactory {
public:
    Ref<IMoveInput> ClickMove() override;
    Ref<IMoveInput> DragMove() override;
    Ref<ICardInput> ClickCard() override;
    Ref<ICardInput> DragCard() override;
};

}   // namespace battle
