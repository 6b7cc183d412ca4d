#pragma once
#include "rules/records/Status.h"

namespace battle {

/// What the hero can hold. He must have his view, health and points when he makes it; he then adds the run's statuses.
class HeroStatusPresenter final : public StatusPresenter {
public:
    HeroStatusPresenter(HeroPresenter& hero, INotificationView& toasts, IBattleSounds& sounds,
                        IEnemyDeathTrigger& deaths);
};

}   // namespace battle
