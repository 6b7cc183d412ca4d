#include "screens/lobby/LoadingScreen.h"

#include "engine/runtime/AsyncUpdate.h"
#include "meta/player/Player.h"
#include "platform/ui/UserInterface.h"

namespace screens {

constexpr float kLeastCoverSeconds = 0.5f;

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
    const auto clear = [this](float share) {
        if (HasView()) View().Dark->SetAlpha(1 - share);
    };
    clear(0);
    co_await engine::AsyncUpdate::ProgressUpdateAsync(_frames, clear, kLeastCoverSeconds);
}

}   // namespace screens
