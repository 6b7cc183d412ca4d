/*
 * Passes skins and drags on to a render session, which lives from `Bind` to `Unbind` or until the
 * component is disabled. Without a session both are ignored.
 */
#include "screens/heroes/HeroStage.h"

#include "meta/heroes/Heroes.h"

namespace screens {

void HeroStage::Bind() { _session = _stages.StartRender(*_scene); }

void HeroStage::Unbind() {
    if (_session) _session->Dispose();
    _session = nullptr;
}

void HeroStage::OnDisable() {
    Dispose();
    // Frees the session for the next page, whose `StartRender` would raise otherwise.
    Unbind();
}

void HeroStage::SetHero(const meta::SkinModel& skin) {
    if (_session) _session->SetHero(skin);
}

void HeroStage::OnDrag(const platform::PointerEvent& event) {
    // At 0.3 a drag of 100 pixels turns him by 30 degrees.
    if (_session) _session->RotateHorizontal(event.Delta.x * _dragRotateSpeed);
}

void ChosenHero::Update() { ShowHero(*Owner().Get<platform::Scenery>(), _heroes.CurrentHero().CurrentSkin(), _looks); }

}   // namespace screens
