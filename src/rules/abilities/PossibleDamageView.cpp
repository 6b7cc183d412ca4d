#include "rules/abilities/PossibleDamageView.h"

#include "rules/abilities/AbilityController.h"
#include "rules/enemies/EnemyController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/view/IHeroView.h"

namespace battle {

void PossibleDamageView::ShowDamage(const TileMapArea& affectedArea, AbilityController& ability, CancellationToken ct) {
    HideDamage();
    if (ability.Damage() < 1) return;
    // The targets of the use itself: a charge hits who stands at the end of the line, a mockery spares some.
    const AbilityUseInfo useInfo = ability.GetUseInfo(affectedArea);
    for (const auto& target : useInfo.Damageables()) {
        if (auto* enemy = As<EnemyController>(target.Get())) {
            _effects.push_back(enemy->ShowPossibleDamage(useInfo.DamageInfo, ct));
        } else if (auto* hero = As<HeroPresenter>(target.Get())) {
            _effects.push_back(hero->HeroView().PlayEffectAsync("possible_hp", ct));
        }
    }
}

void PossibleDamageView::HideDamage() {
    for (const auto& effect : std::exchange(_effects, {})) effect->Dispose();
}

}   // namespace battle
