#pragma once
#include "engine/ui/InteractableGates.h"
#include "engine/ui/Screen.h"
#include "meta/cards/Screens.h"
#include "platform/ui/LocalizedText.h"
#include "screens/cards/RewardCollection.h"

namespace engine {
class IUiPool;
}

namespace screens {

class RewardScreen final : public engine::ScreenView<RewardScreenPresenter> {
public:
    platform::Handle<platform::Button> NextStageButton;   // turns all cards; then it ends the screen
    platform::Handle<platform::LocalizedText> NextStageButtonText;
    platform::TextName OpenMessage, OpenAllMessage, CloseMessage;   // the first for a single card
    platform::Handle<platform::CanvasGroup> NextStageButtonGroup, RewardLabelGroup;
    platform::Handle<platform::SceneObject> Page;   // its width is that of the screen
    platform::Handle<RewardCollectionView> Collection;
    float ScrollThreshold = 0.05f;   // cards
    platform::SoundName CardSlideEvent = "event:/UI/card_slide", OpenAllCardsEvent = "event:/UI/open_all_cards",
                        AllCardsSlideDownEvent = "event:/UI/card_award_all_slide_down",
                        CardScrollEvent = "event:/UI/card_scroll";
    BOOST_DESCRIBE_CLASS(RewardScreen, (),
                         (NextStageButton, NextStageButtonText, OpenMessage, OpenAllMessage, CloseMessage,
                          NextStageButtonGroup, RewardLabelGroup, Page, Collection, ScrollThreshold, CardSlideEvent,
                          OpenAllCardsEvent, AllCardsSlideDownEvent, CardScrollEvent),
                         (), ())
};

/// Deals what was won, face down, and lets the player turn it. Currency is only shown: whoever opens the screen pays
/// it.
class RewardScreenPresenter final : public engine::Screen<RewardScreen> {
public:
    RewardScreenPresenter(RewardScreenInteractor& interactor, engine::IUiPool& pool, platform::Tweens& tweens,
                          platform::Audio& audio, Frames& frames, engine::IUiInteractableGate& gate)
        : _interactor(interactor), _pool(pool), _tweens(tweens), _audio(audio), _frames(frames), _gate(gate) {}

    void Show(std::vector<meta::CardReward> rewards, meta::RewardGrant grant, meta::CardObtaining obtaining);
    void Hide();

private:
    Task<> RunAsync(std::vector<RewardScreenCardModel> rewards);
    Task<> RevealAsync(std::vector<RewardScreenCardModel> rewards, CancellationToken ct);
    Task<> SlideInAsync(Ref<platform::CanvasGroup> group, CancellationToken ct);

    RewardScreenInteractor& _interactor;
    engine::IUiPool& _pool;
    platform::Tweens& _tweens;
    platform::Audio& _audio;
    Frames& _frames;
    engine::IUiInteractableGate& _gate;
    Ref<RewardCollection> _rewardCollection;
    std::vector<RewardScreenCardModel> _rewards;   // of the first show: a later one must neither grant nor count again
    bool _isFirstShow = true;
};

}   // namespace screens
