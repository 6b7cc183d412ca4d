/*
 * Shows the caller's texts and buttons, runs the action of the button pressed and then ends the
 * dialog.
 */
#include "screens/fight/DialogScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void DialogScreenPresenter::Show(battle::DialogScreenShowParam param) {
    View().Title->SetText(param.Title);
    View().Description->SetText(param.Description);
    View().ButtonAText->SetText(param.ButtonAText);
    View().ButtonBText->SetText(param.ButtonBText);
    // An empty text means no such button. With only A given, B and Close are hidden; with both or
    // neither, Close is there.
    View().ButtonA->Owner().SetActive(!param.ButtonAText.empty());
    View().ButtonB->Owner().SetActive(!param.ButtonBText.empty());
    // A single answer is the way out already.
    View().Close->Owner().SetActive(param.ButtonAText.empty() == param.ButtonBText.empty());
    CloseOn(*View().ButtonA, std::move(param.EventAButtonClick));
    CloseOn(*View().ButtonB, std::move(param.EventBButtonClick));
    CloseOn(*View().Close, std::move(param.EventClose));
}

void DialogScreenPresenter::CloseOn(platform::Button& button, std::function<void()> first) {
    engine::OnClickForeach(
        button,
        [this, first = std::move(first)] {
            // The action may be empty, and calling an empty std::function throws. It runs before
            // the answer that ends the screen.
            if (first) first();
            Answer();
        },
        VisibilityCt());
}

}   // namespace screens
