/*
 * Looks up the words for a save notice in the view's own table, shows them and answers when the
 * close button is clicked.
 */
#include "screens/player/SaveNoticePopup.h"

#include <algorithm>
#include <stdexcept>

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void SaveNoticePopupPresenter::Show(meta::SaveNotice notice) {
    const auto words = std::ranges::find(View().Notices, notice, &SaveNoticePopup::Words::Notice);
    // Thrown before any text or click handler is set.
    if (words == View().Notices.end()) throw std::out_of_range("SaveNoticePopup.xml has no words for this notice");
    View().Title->SetTerm(words->Title);
    View().Text->SetTerm(words->Text);
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
}

}   // namespace screens
