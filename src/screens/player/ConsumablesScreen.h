/*
 * Declares a popup with three item buttons and one to close it: the view holds only the button
 * handles, and the presenter's Show takes its input as one battle::ConsumablesScreenShowParam.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "looks/Questions.h"
#include "platform/ui/Button.h"

namespace screens {
using namespace base;

class ConsumablesScreen final : public engine::ScreenView<ConsumablesScreenPresenter> {
public:
    platform::Handle<platform::Button> HealthPackButton, StimulatorButton, InvincibilityButton, CloseButton;
    BOOST_DESCRIBE_CLASS(ConsumablesScreen, (), (HealthPackButton, StimulatorButton, InvincibilityButton, CloseButton),
                         (), ())
};

/// Three things that help in a fight, one to take.
class ConsumablesScreenPresenter final : public engine::Screen<ConsumablesScreen> {
public:
    void Show(battle::ConsumablesScreenShowParam param);
};

}   // namespace screens
