#include "screens/lobby/LoadingScreen.h"

#include "engine/runtime/AsyncUpdate.h"
#include "meta/player/Player.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"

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
    auto clear = [this, begin = 0.f](float share) mutable {
        if (_world.Opens()) begin = share;
        if (HasView()) View().Dark->SetAlpha(begin < 1 ? (1 - share) / (1 - begin) : 1);
    };
    clear(0);
    _world.SetCovered(true);
    co_await engine::AsyncUpdate::ProgressUpdateAsync(_frames, clear, kLeastCoverSeconds);
    _world.SetCovered(false);
}

}   // namespace screens
