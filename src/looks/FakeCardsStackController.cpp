/*
 * Builds the pile from the template's own card and shifted copies of it. Initialize destroys its
 * earlier copies first, so it can be called again with another count or rarity.
 */
#include "looks/FakeCardsStackController.h"

#include <algorithm>

#include "looks/CardViewConfig.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Panel.h"

namespace battle {

void FakeCardsStackController::Initialize(int count, RarityValue rarity) {
    DestroyInstances();
    const std::string& frame = _config.GetRarityConfig(rarity).CardBackground;
    _stack->Get<platform::Panel>()->SetStyle(frame);
    // A count of 3 makes two copies, at twice the shift and then at once the shift. With 1 or 0 no
    // copy is made.
    for (int behind = std::min(count, _maxCountInStack) - 1; behind > 0; --behind) {
        platform::SceneObject& card = _templates.Copy(*_stack, &Owner());
        card.Place().SetLocalPosition(_stack->Place().LocalPosition() + glm::vec3(_shift * float(behind), 0));
        card.Get<platform::Panel>()->SetStyle(frame);
        _instances.emplace_back(card);
    }
    _stack->SetSiblingIndex(static_cast<int>(Owner().Children().size()));   // on top
}

// The list is emptied before the first card goes, and a handle whose card is already gone is
// skipped.
void FakeCardsStackController::DestroyInstances() {
    for (const auto& card : std::exchange(_instances, {}))
        if (card) card->Destroy();
}

}   // namespace battle
