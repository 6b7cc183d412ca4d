/*
 * Asks a yes-or-no question and completes the screen's result with true or false.
 */
#include "screens/popups/ConfirmationScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void ConfirmationScreenPresenter::Show(std::string term) {
    // An empty term leaves the message the view already has.
    if (!term.empty()) View().Message->SetTerm(std::move(term));
    engine::OnClickForeach(
        *View().ConfirmButton, [this] { CompletionSource().TrySetResult(true); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CancelButton, [this] { CompletionSource().TrySetResult(false); }, VisibilityCt());
}

}   // namespace screens
