#pragma once
#include "rules/input/Inputs.h"

namespace base {
class Container;
}

namespace battle {

/// The modes of a player with fingers, made from the battle's services.
class InputsFactory final : public virtual IInputsFactory {
public:
    explicit InputsFactory(Container& battle) noexcept : _battle(battle) {}

    Ref<IMoveInput> ClickMove() override;
    Ref<IMoveInput> DragMove() override;
    Ref<ICardInput> ClickCard() override;
    Ref<ICardInput> DragCard() override;

private:
    Container& _battle;
};

}   // namespace battle
