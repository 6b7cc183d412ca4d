/*
 * Places two buttons at a point of the screen and answers with the one pressed.
 */
#include "screens/fight/ConfirmScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "platform/ui/UserInterface.h"

namespace screens {

void ConfirmScreenPresenter::Show(glm::vec2 screenPoint) {
    platform::SceneObject& panel = *View().ButtonsPanel;
    const platform::SceneObject& page = *panel.Parent();
    glm::vec2 place = page.Place().PointToLocal({_ui.ToWorld(screenPoint), 0});
    // All of it stays on the screen, also for a tile at the edge.
    const platform::RectArea room = page.Rect()->Area(), area = panel.Rect()->Area();
    // With a room from -100 to 100 and a panel from -20 to 20, the place stays within -80 and 80,
    // so 95 becomes 80. The inner max keeps the bounds in order when the panel is larger than the
    // room.
    place = glm::clamp(place, room.Min - area.Min, glm::max(room.Min - area.Min, room.Max - area.Max));
    panel.Place().SetLocalPosition({place, 0});

    engine::OnClickForeach(
        *View().ConfirmButton, [this] { Answer(true); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CancelButton, [this] { Answer(false); }, VisibilityCt());
}

}   // namespace screens
