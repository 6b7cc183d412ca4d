/*
 * Runs the caller's action for the chosen consumable on a click and then answers.
 */
#include "screens/player/ConsumablesScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void ConsumablesScreenPresenter::Show(battle::ConsumablesScreenShowParam param) {
    const auto onClick = [this](platform::Button& button, std::function<void()> act) {
        engine::OnClickForeach(
            button,
            [this, act = std::move(act)] {
                // Empty for CloseButton, and for a choice the caller left unset; the click then
                // just answers.
                if (act) act();
                Answer();
            },
            VisibilityCt());
    };
    // param is held by value, so its actions can be moved into the handlers, which outlive this
    // call.
    onClick(*View().HealthPackButton, std::move(param.OnEventChooseHealthPack));
    onClick(*View().StimulatorButton, std::move(param.OnEventChooseStimulator));
    onClick(*View().InvincibilityButton, std::move(param.OnEventChooseInvincibility));
    onClick(*View().CloseButton, {});
}

}   // namespace screens
