/*
 * Finds a fade in the settings by its id and moves the alpha of one image for as long as the entry
 * says, then answers whoever asked.
 */
#include "screens/lobby/FadeScreen.h"

#include <algorithm>
#include <stdexcept>

#include "engine/runtime/AsyncUpdate.h"

namespace screens {

const FadeScreenConfig::Animation& FadeScreenConfig::Get(engine::FadeScreenAnimation id) const {
    const auto found = std::ranges::find(Animations, id, &Animation::Id);
    if (found != Animations.end()) return *found;
    throw std::out_of_range("FadeScreenConfig.json has no animation " + std::to_string(static_cast<int>(id)));
}

Task<> FadeScreenPresenter::ShowAsync(engine::FadeScreenAnimation animation) {
    const auto& [id, type, duration] = _config.Get(animation);
    const bool covers = type == FadeType::In;
    // Out runs backwards: at a share of 0.25 the alpha is 0.75, so it starts covered and ends
    // clear.
    const auto show = [this, covers](float share) { View().FadeImage->SetAlpha(covers ? share : 1 - share); };
    show(0);
    co_await engine::AsyncUpdate::ProgressUpdateAsync(_frames, show, duration, VisibilityCt());
    Answer();
}

}   // namespace screens
