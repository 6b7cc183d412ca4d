/*
 * Answers when the apply button is clicked, and opens the address behind a link that is pressed in
 * the text.
 */
#include "screens/lobby/PolicyScreen.h"

#include <algorithm>
#include <stdexcept>

#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/RichTextAsyncUtils.h"
#include "platform/device/IDevice.h"

namespace screens {

void PolicyScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().ApplyButton, [this] { Answer(); }, VisibilityCt());
    engine::RichTextAsyncUtils::OnPointerDownForEach(
        *View().PolicyText, [this](const platform::PointerEvent& at) { OpenLink(at.Position); }, VisibilityCt());
}

void PolicyScreenPresenter::OpenLink(glm::vec2 pixel) {
    const std::string_view id = View().PolicyText->LinkAt(pixel);
    // A press that hits no link ends here and is no error.
    if (id.empty()) return;
    const auto& links = View().Links;
    const auto link = std::ranges::find(links, id, &PolicyScreen::PolicyLink::Id);
    // An id without an entry in Links throws, while an entry with an empty Url is passed over
    // quietly.
    if (link == links.end()) throw std::runtime_error("Not found link info for " + std::string(id));
    if (!link->Url.empty()) _device.OpenAddress(link->Url);
}

}   // namespace screens
