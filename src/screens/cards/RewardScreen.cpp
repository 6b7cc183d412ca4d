/*
 * Runs the rewards screen from the dealt deck to the closing click. Show prepares the rewards and
 * starts RunAsync, which plays RevealAsync to its end and then answers, or reports a failure. Each
 * show gets its own collection of cards, which Hide disposes of, while the reward models are kept
 * from the first show.
 */
#include "screens/cards/RewardScreen.h"

#include "engine/ui/ScreenPool.h"

namespace screens {

void RewardScreenPresenter::Show(std::vector<meta::CardReward> rewards, meta::RewardGrant grant,
                                 meta::CardObtaining obtaining) {
    if (std::exchange(_isFirstShow, false)) {
        // The models must be built before the grant, since they add the reward to what the player
        // holds: 5 spare copies and 3 won make 8, but after the grant they would make 11.
        _rewards = _interactor.BuildModels(rewards, grant == meta::RewardGrant::Already);
        // Before any is seen: whoever closes the game now has them all the same.
        if (grant == meta::RewardGrant::OnShow) _interactor.ApplyReward(rewards, obtaining);
    }
    _rewardCollection = New<RewardCollection>(
        *View().Collection, _pool, _tweens, _frames,
        [this, ct = VisibilityCt()] { _audio.Play(View().CardScrollEvent, ct); }, View().ScrollThreshold,
        VisibilityCt());
    View().RewardLabelGroup->Owner().SetActive(false);
    View().NextStageButtonGroup->Owner().SetActive(false);
    View().NextStageButtonText->SetTerm(_rewards.size() == 1 ? View().OpenMessage : View().OpenAllMessage);
    // The list is copied, so the kept models stay face down for a later show.
    Forget(RunAsync(_rewards), "showing rewards");
}

void RewardScreenPresenter::Hide() {
    if (_rewardCollection) _rewardCollection->Dispose();
    _rewardCollection = {};
}

/// Whoever opened the screen waits for its end, so a failure must reach him.
Task<> RewardScreenPresenter::RunAsync(std::vector<RewardScreenCardModel> rewards) {
    std::exception_ptr failure;
    try {
        co_await RevealAsync(std::move(rewards), VisibilityCt());
        Answer();
    } catch (const OperationCancelled&) {
        throw;
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure) Fail(failure);
}

Task<> RewardScreenPresenter::RevealAsync(std::vector<RewardScreenCardModel> rewards, CancellationToken ct) {
    // Its own reference keeps the collection alive until this coroutine ends, even if Hide lets go
    // of it meanwhile.
    const Ref<RewardCollection> collection = _rewardCollection;
    const float rest = rewards.size() > 1 ? 1 : 0.4f;   // until all have passed
    _audio.Play(View().CardSlideEvent, ct);
    co_await collection->ShowDeckAsync(std::move(rewards));
    co_await _frames.DelayAsync(0.5f, ct);

    // Neither slide is awaited: each takes 0.5 s, and the reveal goes on after a delay of 0.3.
    ForgetCosmetic(SlideInAsync(Ref(View().RewardLabelGroup.Get()), ct), "the rewards' headline");
    ForgetCosmetic(SlideInAsync(Ref(View().NextStageButtonGroup.Get()), ct), "the rewards' button");
    co_await _frames.DelayAsync(0.3f, ct);

    _audio.Play(View().AllCardsSlideDownEvent, ct);
    co_await collection->RewardMoveToPlacesAsync();
    const bool byButton = co_await collection->OpenRewardAsync(
        Ref(View().NextStageButton.Get()), [this, ct] { _audio.Play(View().OpenAllCardsEvent, ct); });
    // Dragging starts only now, so the row cannot be moved by hand while cards are still being
    // opened.
    collection->Bind();
    View().NextStageButtonText->SetTerm(View().CloseMessage);
    if (byButton) co_await engine::RestFingersAsync(_gate, _frames, rest, ct);   // it may be tapped twice
    co_await View().NextStageButton->Clicks().NextAsync(ct);
}

/// From the left edge to its place.
Task<> RewardScreenPresenter::SlideInAsync(Ref<platform::CanvasGroup> group, CancellationToken ct) {
    constexpr float kSeconds = 0.5f;
    constexpr platform::TweenOptions kUnscaled{.Clock = TimeKind::Unscaled};
    platform::SceneObject& object = group->Owner();
    group->SetAlpha(0);   // its way begins in the next frame
    object.SetActive(true);
    // On a page 1000 wide, a group 400 wide starts 700 to the left, is 350 away at half opacity,
    // and ends at shift 0.
    const float way = (View().Page->Rect()->Size().x + object.Rect()->Size().x) / 2;
    co_await _tweens.Change(
        0.f, 1.f, kSeconds,
        [group, way](float share) {
            group->SetAlpha(share);
            group->Owner().Rect()->Shift = {way * (share - 1), 0};
            group->Owner().Place().Changed();
        },
        ct, kUnscaled);
}

}   // namespace screens
