#pragma once
#include <algorithm>
#include <string>

#include "engine/ui/ButtonAsyncUtils.h"
#include "platform/scene/SceneObject.h"

namespace engine {

/// Shows a list in the places that the screen's template holds for it: `show(place, item)` fills the next place with
/// each item, and what is left over is hidden. Bind buttons there, too, if this is called once for each `Show`:
///
///     engine::ShowItems(View().Packs, packs, [this](WareView& view, const auto& pack) {
///         view.Show(*pack, _texts);
///         engine::OnClickForeach(*view.Button, [this, pack] { return Buy(pack); }, VisibilityCt());
///     });
///
/// Items for which there is no place are not seen, which the log tells. For lists without a known length see
/// `DynamicCollectionController`.
template <class Places, class Items, class ShowItem>
void ShowItems(const Places& places, const Items& items, const ShowItem& show) {
    auto item = std::begin(items);
    for (const auto& place : places) {
        const bool isUsed = item != std::end(items);
        place->Owner().SetActive(isUsed);
        if (isUsed) show(*place, *item++);
    }
    if (item == std::end(items)) return;
    EngineLog::Error("The template has places for " + std::to_string(std::size(places)) + " items, but the list has " +
                     std::to_string(std::size(items)) + ": add more of them there");
}

}   // namespace engine
