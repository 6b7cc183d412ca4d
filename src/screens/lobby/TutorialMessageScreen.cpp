/*
 * Lays out and plays one spoken message. Show looks the message up by id, lets Fill set the parts
 * from the view's presets, then starts the typing if it is wanted. A click finishes the typing
 * first and answers after that. Values in the params win over those of the message.
 */
#include "screens/lobby/TutorialMessageScreen.h"

#include <algorithm>

#include "engine/precedents/PrecedentUtils.h"
#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {
namespace {

// Changed() comes last, after both fields are written, so that one call covers the two.
void Lay(platform::SceneObject& part, glm::vec2 position, glm::vec2 size) {
    part.Rect()->AnchoredPosition = position;
    part.Rect()->SizeDelta = size;
    part.Place().Changed();
}

}   // namespace

void TutorialMessageScreen::Fill(const battle::TutorialMessageConfigs::TutorialMessageConfig& message) {
    const auto place = std::ranges::find(PositionPresets, message.TutorialMessagePosition, &PositionPreset::Id);
    // An unknown preset is no error: this step then leaves the panel where it was.
    if (place != PositionPresets.end()) {
        Panel->Rect()->AnchoredPosition = {0, place->Y};
        Panel->Place().Changed();
    }
    const auto layout = std::ranges::find(MessageConfigs, message.MessageConfigType, &MessageConfig::Id);
    if (layout != MessageConfigs.end()) {
        Lay(*Portrait, layout->AngelPosition, layout->AngelSize);
        // Adds to the place set above, so the preset must come first: a Y of -300 and an offset of
        // {0, 40} give {0, -260}.
        Lay(*Panel, Panel->Rect()->AnchoredPosition + layout->BackgroundPosition, layout->BackgroundSize);
        Lay(*NextMark, layout->BackgroundBottomPosition, NextMark->Rect()->SizeDelta);
        Lay(MessageText->Owner(), layout->DescriptionPosition, layout->DescriptionSize);
    }
    const auto portrait = std::ranges::find(PortraitPresets, message.Portrait, &PortraitPreset::Id);
    if (portrait != PortraitPresets.end()) PortraitImage->SetSprite(portrait->Sprite);
    Portrait->SetActive(message.ShowPortrait);
    Background->SetActive(message.ShowBackground);
    Speaker->Owner().SetActive(!message.Title.empty());
    if (!message.Title.empty()) Speaker->SetTerm(message.Title);
    Message->SetTerm(message.Message);
    MessageText->SetVisibleCharacters(-1);
}

void TutorialMessageScreenPresenter::Show(std::string id, meta::MessageShowParams params) {
    const auto& message = _configs.GetConfig(id);
    // A false in the params counts as a value and beats a true in the message.
    const bool hidesOnClick = params.HideOnClick.value_or(message.HideOnClick);
    const bool isTyped = params.EnableTypeAnimation.value_or(message.EnableTypeAnimation);
    auto& view = View();
    view.Fill(message);
    // With BlockInput alone the button is there to catch clicks, and doesn't close the message.
    view.HideButton->Owner().SetActive(hidesOnClick || params.BlockInput.value_or(message.BlockInput));
    view.NextMark->SetActive(hidesOnClick);
    if (hidesOnClick)
        Forget(engine::RestFingersAsync(_gate, _frames, battle::kRestOfWords, VisibilityCt()), "the rest of new words");
    auto& typing = *view.TypeTextAnimationPlayer;
    if (isTyped) Forget(typing.StartAnimation(view.MessageText->GetText(), VisibilityCt()), "a message being written");
    engine::OnClickForeach(
        *view.HideButton,
        [this, &typing, isTyped, hidesOnClick] {
            // A click on a typed message that isn't skipped yet only cancels the typing; a later
            // one answers if hidesOnClick is set.
            if (isTyped && !typing.IsSkipped()) typing.Cancel();
            else if (hidesOnClick) Answer();
        },
        VisibilityCt());
}

// Waits for the presenter's exit, not for an answer.
Task<> TutorialMessageScreenPresenter::Closed() { co_await engine::WaitExitAsync(Ref<engine::IPrecedent>(this)); }

}   // namespace screens
