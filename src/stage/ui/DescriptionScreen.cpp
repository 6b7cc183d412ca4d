/*
 * Fills a popup from a `DescriptionModel` and lets go of its effect again when it hides. Showing
 * writes the texts and the picture, switches each optional panel on or off by whether the model
 * has its figure, hands the statuses to a fixed set of lines and then binds both buttons to one
 * answer. Each panel is set both ways, so its state does not depend on what the view showed
 * before.
 */
#include "stage/ui/DescriptionScreen.h"

#include <fmt/format.h>

#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/ScreenPool.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"

namespace battle {

void DescriptionScreenPresenter::Show(DescriptionModel about) {
    DescriptionScreen& view = View();
    view.Title->SetText(_texts.Text(about.Title));
    view.Description->SetText(_texts.Text(about.Description));
    view.Image->SetSprite(about.Image);
    // An empty `SpecialTitle` means a plain entry; its object is then switched off and the text
    // left untouched.
    const bool isElite = !about.SpecialTitle.empty();
    view.SpecialTitle->Owner().SetActive(isElite);
    if (isElite) view.SpecialTitle->SetText(_texts.Text(about.SpecialTitle));
    if (!about.ParticlesId.empty()) _handler = view.Particles->ShowEffect(about.ParticlesId, _pool);

    view.HpPanel->SetActive(about.Hp.has_value());
    if (about.Hp) view.Hp->SetText(fmt::format("<sprite name=heart> {}/{}", about.Hp->first, about.Hp->second));
    const auto fill = [](platform::SceneObject& panel, platform::Text& text, const std::string& icon,
                         const std::optional<int>& figure) {
        panel.SetActive(figure.has_value());
        if (figure) text.SetText(fmt::format("<sprite name={}> {}", icon, *figure));
    };
    fill(*view.DamagePanel, *view.Damage, about.DamageIcon, about.Damage);
    fill(*view.SpeedPanel, *view.Speed, "boot", about.Speed);
    fill(*view.TimerPanel, *view.Timer, "timer", about.Timer);
    ShowStatuses(about.Statuses);

    _audio.Play(view.InfoTapEvent, VisibilityCt());
    for (const auto& button : {view.Close, view.Elsewhere}) {
        engine::OnClickForeach(
            *button, [this] { Answer(); }, VisibilityCt());
    }
}

void DescriptionScreenPresenter::Hide() {
    // Clearing the reference makes a second call do nothing, and a model without `ParticlesId`
    // leaves nothing to dispose.
    if (_handler) _handler->Dispose();
    _handler = nullptr;
}

void DescriptionScreenPresenter::ShowStatuses(const std::vector<HeldStatus>& held) {
    DescriptionScreen& view = View();
    std::size_t used = 0;
    for (const HeldStatus& status : held) {
        const StatusLook* look = _looks.Find(status.ClassName);
        // A status without a look takes up no line. With three lines and five statuses, the second
        // of them without a look, the first, third and fourth are shown.
        if (!look || used == view.Lines.size()) continue;
        view.Lines[used]->SetActive(true);
        view.Pills[used]->Show(*look, status.TurnsLeft);
        view.Names[used++]->SetText(_texts.Text(look->Name));
    }
    for (; used < view.Lines.size(); ++used) view.Lines[used]->SetActive(false);
}

}   // namespace battle
