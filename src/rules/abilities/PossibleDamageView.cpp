#include "rules/abilities/PossibleDamageView.h"

#include "rules/abilities/IAbilityController.h"
#include "rules/enemies/IEnemyController.h"
#include "rules/hero/IHeroPresenter.h"

namespace battle {

void PossibleDamageView::ShowDamage(const TileMapArea& affectedArea, IAbilityController& ability,
                                    CancellationToken ct) {
    HideDamage();
    if (ability.Damage() < 1) return;
    // The targets of the use itself: a charge hits who stands at the end of the line, a mockery spares some.
    const AbilityUseInfo useInfo = ability.GetUseInfo(affectedArea);
    for (const auto& target : useInfo.Damageables()) {
        if (auto* enemy = As<IEnemyController>(target.Get())) {
            _effects.push_back(enemy->ShowPossibleDamage(useInfo.DamageInfo, ct));
        } else if (auto* hero = As<IHeroPresenter>(target.Get())) {
            _effects.push_back(hero->HeroView().PlayEffectAsync("possible_hp", ct));
        }
    }
}

void PossibleDamageView::HideDamage() {
    for (const auto& effect : std::exchange(_effects, {})) effect->Dispose();
}

}   // namespace battle
