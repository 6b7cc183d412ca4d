/*
 * Lets the player edit the nickname and answers true only when a new one was stored. Show fills
 * the field and wires the events, and TryChangeName decides between closing, refusing and saving.
 */
#include "screens/player/NicknameScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/player/Nickname.h"
#include "meta/player/Player.h"

namespace screens {

void NicknameScreenPresenter::Show() {
    auto& field = *View().Field;
    field.SetText(_userService.Nickname().Value());
    field.Focus();
    SetRefused(false);
    // Any edit takes the refusal back; the new text is judged only at the next confirmation.
    _onChange = field.Changed.Subscribe([this](const std::string&) { SetRefused(false); });
    engine::OnClickForeach(
        *View().ConfirmButton, [this] { TryChangeName(); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(false); }, VisibilityCt());
}

void NicknameScreenPresenter::TryChangeName() {
    const std::string name = View().Field->GetText();
    // Compared before validation, so an unchanged name closes the popup even if it would not pass
    // the check.
    if (name == _userService.Nickname().Value()) return Answer(false);
    if (!IsNicknameCorrect(name)) return SetRefused(true);
    _userService.SetNickname(name);
    Answer(true);
}

bool NicknameScreenPresenter::IsNicknameCorrect(std::string_view name) const {
    return meta::NicknameUtils::IsValid(name, _badWords);
}

void NicknameScreenPresenter::SetRefused(bool refused) {
    View().Field->SetRefused(refused);
    View().Warning->SetActive(refused);
}

}   // namespace screens
