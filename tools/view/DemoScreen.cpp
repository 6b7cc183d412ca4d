/*
 * Connects the demo screen's three buttons: one adds a torch, one switches the language, and one
 * closes the screen with the number of torches as its answer. The handlers are bound to the time
 * the screen is visible.
 */
#include "DemoScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace view {

void DemoScreenPresenter::Show() {
    ShowCount();
    engine::OnClickForeach(
        *View().More,
        [this] {
            ++_torches;
            ShowCount();
        },
        VisibilityCt());
    engine::OnClickForeach(
        *View().Language,
        [this] { _language.SetLanguage(_language.CurrentLanguage() == "English" ? "Russian" : "English"); },
        VisibilityCt());
    engine::OnClickForeach(
        *View().Close, [this] { Answer(_torches); }, VisibilityCt());
}

void DemoScreenPresenter::ShowCount() {
    engine::SetParams(*View().Count, {{engine::LocalizationParams::Level, std::to_string(_torches)}});
}

}   // namespace view
