#include "screens/lobby/LoadingScreen.h"

#include <algorithm>

#include "engine/runtime/AsyncUpdate.h"
#include "meta/player/Player.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"

namespace screens {

constexpr float kCoverSeconds = 0.5f;

Task<> LoadingScreenPresenter::ShowAsync() {
    View().LoadingText->SetActive(_policyService.PolicyApplied());
    _onPolicyApplied = _policyService.EventPolicyApplied().Subscribe([this] {
        if (HasView()) View().LoadingText->SetActive(true);
    });
    View().ColorImage->SetAlpha(0);
    co_await _frames.DelayAsync(View().WaitDuration, VisibilityCt());
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        _frames, [this](float share) { View().ColorImage->SetAlpha(share); }, View().FadeDuration, VisibilityCt());
}

Task<> LoadingScreenPresenter::DisposeAsync() {
    co_await meta::FadeScreen.AskAsync(Navigation(), VisibilityCt(), engine::FadeScreenAnimation::FastIn);
    co_await Screen::DisposeAsync();
    _ui.Uncovered.Raise();   // what has opened over it meanwhile would keep the dark behind itself
}

Task<> PreloadingScreenPresenter::ShowAsync() {
    constexpr float kClears = 0.2f;   // seconds that are left for it at least, however long the room takes
    float dark = 1;
    View().Owner().SetSiblingIndex(0);   // under the picture of the program's start
    for (float left = kCoverSeconds; left > 0;) {
        co_await _frames.NextAsync();
        if (!HasView()) co_return;
        const float after = left - _frames.DeltaTime();
        const bool isStarting = _ui.Root().GetInChildren<LoadingScreen>();   // the program, and that is seen instead
        if (isStarting || _world.Opens()) {
            left = std::max(after, kClears);
        } else {
            dark *= std::max(after, 0.f) / left;
            left = after;
        }
        View().Dark->SetAlpha(dark);
    }
}

}   // namespace screens
