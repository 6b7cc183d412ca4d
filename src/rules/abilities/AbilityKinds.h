#pragma once
#include "base/Object.h"
#include "rules/Enums.h"
#include "rules/Fwd.h"

namespace battle {

struct AbilityServices;

/// Which of a card's values it deals, before the hero's buffs.
enum class CardDamage { None, MainValue, AdditionValue };

/// One kind of card as battles play it.
struct AbilityKind {
    CardType Type;
    CardDamage Damage;
    Ref<AbilityController> (*Make)(const AbilityServices& services);
};

/// None for what is no card: `None` itself and the currencies.
const AbilityKind* FindAbilityKind(CardType type) noexcept;

}   // namespace battle
