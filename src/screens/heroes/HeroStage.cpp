#include "screens/heroes/HeroStage.h"

#include "looks/UnitLooks.h"
#include "meta/heroes/Heroes.h"

namespace screens {

constexpr std::string_view kRole = "hero";   // as the scene names him

static void ShowIn(platform::Scenery& scene, const meta::SkinModel& skin, const battle::UnitLooks& looks) {
    scene.SetFigure(kRole, looks.Hero({skin.Hero().Id(), skin.Id()}).Figure);
}

void HeroStage::SetHero(const meta::SkinModel& skin) {
    _turn = 0;
    ShowIn(*_scene, skin, _looks);
    _scene->SetTurn(kRole, 0);
}

void HeroStage::OnDrag(const platform::PointerEvent& event) {
    _turn += event.Delta.x * _dragRotateSpeed;
    _scene->SetTurn(kRole, _turn);
}

void ChosenHero::Update() { ShowIn(*Owner().Get<platform::Scenery>(), _heroes.CurrentHero().CurrentSkin(), _looks); }

}   // namespace screens
