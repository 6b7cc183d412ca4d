#pragma once
#include "rules/input/Inputs.h"

namespace base {
class Container;
}

namespace battle {

/// Makes the modes of a player with fingers from the battle's services, a new one for each gesture.
class InputsFactory final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    explicit InputsFactory(Container& battle) noexcept : _battle(battle) {}

    Ref<IMoveInput> ClickMove();
    Ref<IMoveInput> DragMove();
    Ref<ICardInput> ClickCard();
    Ref<ICardInput> DragCard();

private:
    Container& _battle;
};

}   // namespace battle
