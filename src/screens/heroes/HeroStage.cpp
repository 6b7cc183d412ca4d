#include "screens/heroes/HeroStage.h"

#include "battle/view/units/UnitLooks.h"
#include "meta/heroes/Heroes.h"

namespace screens {

constexpr std::string_view kRole = "hero";   // as the scene names him

void HeroStage::SetHero(const meta::SkinModel& skin) {
    _turn = 0;
    _scene->SetFigure(kRole, _looks.Hero({skin.Hero().Id(), skin.Id()}).Figure);
    _scene->SetTurn(kRole, 0);
}

void HeroStage::OnDrag(const platform::PointerEvent& event) {
    _turn += event.Delta.x * _dragRotateSpeed;
    _scene->SetTurn(kRole, _turn);
}

}   // namespace screens
