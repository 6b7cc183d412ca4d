/*
 * Draws a row of skill icons and opens a popup for the one that is tapped. `Show` fills `_skills`,
 * and the handlers from `Bind` find a skill by its index at the tap, so one `Bind` serves later
 * heroes too.
 */
#include "screens/heroes/SkillIcons.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/UiRenderOnTopSession.h"
#include "looks/StatusRow.h"
#include "platform/scene/SceneObject.h"

namespace screens {

void SkillIcons::Show(std::span<const Ref<meta::SkillModel>> skills) {
    _skills.assign(skills.begin(), skills.end());
    for (std::size_t i = 0; i < _buttons.size(); ++i) {
        // With 5 buttons and 3 skills, buttons 3 and 4 are hidden.
        _buttons[i]->Owner().SetActive(i < _skills.size());
        if (i >= _skills.size()) continue;
        if (const auto* look = _looks.Find(_skills[i]->Status->ClassName())) _icons[i]->SetSprite(look->Icon);
    }
}

void SkillIcons::Bind(engine::IPrecedentNavigation& navigation, CancellationToken ct) {
    for (std::size_t i = 0; i < _buttons.size(); ++i) {
        engine::OnClickForeach(
            *_buttons[i], [this, i, &navigation, ct] { return Tell(i, navigation, ct); }, ct);
    }
}

Task<> SkillIcons::Tell(std::size_t index, engine::IPrecedentNavigation& navigation, CancellationToken ct) {
    // After `Unbind` the icons can still be tapped, but the list is empty.
    if (index >= _skills.size()) co_return;
    const auto place = _buttons[index]->Owner().Place().Position();
    engine::UiRenderOnTopSession bright(*_layers[index]);
    const Task<> told =
        meta::HeroSkillInfoPopup.AskAsync(navigation, ct, _skills[index]->Description, {place.x, place.y});
    // Waits without raising, so the icon leaves the top layer first. Then only a failure is passed
    // on; a cancelled popup ends quietly.
    co_await told.EndAsync();
    bright.Dispose();
    if (told.Status() == TaskStatus::Failed) co_await told;
}

void HeroSkillInfoPopupScreenPresenter::Show(std::string description, glm::vec2 place) {
    View().Description->SetTerm(std::move(description));
    auto& panel = View().Panel->Place();
    // Only the height follows the icon; the panel keeps its own x.
    panel.SetPosition({panel.Position().x, place.y, 0});
    engine::OnClickForeach(
        *View().BackgroundButton, [this] { Answer(); }, VisibilityCt());
}

}   // namespace screens
