/*
 * Puts a hero's figure on a stage and keeps his turn, with one live session at a time.
 */
#include "screens/heroes/HeroStageRender.h"

#include "looks/UnitLooks.h"
#include "meta/heroes/Heroes.h"

namespace screens {

void HeroStageRenderSession::SetHero(const meta::SkinModel& hero) {
    ShowHero(*_stage, hero, _looks);
    _turn = 0;
    // Adds nothing, but writes the angle 0 to the stage.
    RotateHorizontal(0);
}

void HeroStageRenderSession::RotateHorizontal(float degrees) {
    // Drags add up: 30 and then -10 leave him at 20 degrees.
    _turn += degrees;
    _stage->SetTurn(kHeroRole, _turn);
}

Ref<HeroStageRenderSession> HeroStageRenderService::StartRender(platform::Scenery& stage, const meta::SkinModel* hero) {
    // Letting go of the reference is not enough, since the service holds one too: only `Dispose`
    // makes room.
    if (_session && !_session->IsDisposed()) throw HeroRenderSessionMultipleRequest();
    _session = New<HeroStageRenderSession>(stage, _looks);
    if (hero) _session->SetHero(*hero);
    return _session;
}

void ShowHero(platform::Scenery& scene, const meta::SkinModel& skin, const battle::UnitLooks& looks) {
    scene.SetFigure(kHeroRole, looks.Hero({skin.Hero().Id(), skin.Id()}).Figure);
}

}   // namespace screens
