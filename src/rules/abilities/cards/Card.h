#pragma once
// What the file of a card is written with. Each kind of card lies in the file of its name and has a row in
// AbilityKinds.cpp.
#include "rules/abilities/AbilityController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/AbilityAreas.h"
#include "rules/view/IHeroView.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace battle {

/// The marks on the tiles that a card is about to hit. They go with this object, or earlier.
class DamageMarks {
public:
    DamageMarks(IPlayerMarkersPresenter& markers, const TileMapArea& area) : _markers(&markers) {
        markers.ShowDamage(area);
    }
    DamageMarks(const DamageMarks&) = delete;
    ~DamageMarks() { Hide(); }
    void Hide() {
        if (_markers) std::exchange(_markers, nullptr)->HideDamage();
    }

private:
    IPlayerMarkersPresenter* _markers;
};

}   // namespace battle
