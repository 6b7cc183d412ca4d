/*
 * Asks a yes or no question and answers with the button pressed.
 */
#include "screens/fight/ConfirmationScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void ConfirmationScreenPresenter::Show(std::string term) {
    // An empty term leaves the message that the view already has.
    if (!term.empty()) View().Message->SetTerm(std::move(term));
    engine::OnClickForeach(
        *View().ConfirmButton, [this] { Answer(true); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CancelButton, [this] { Answer(false); }, VisibilityCt());
}

}   // namespace screens
