/*
 * Declares a question with a message and two buttons, answered with a bool.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "looks/Questions.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"

namespace screens {
using namespace base;

class ConfirmationScreen final : public engine::ScreenView<ConfirmationScreenPresenter> {
public:
    platform::Handle<platform::Button> ConfirmButton, CancelButton;
    platform::Handle<platform::LocalizedText> Message;   // the usual question, until another is asked
    BOOST_DESCRIBE_CLASS(ConfirmationScreen, (), (ConfirmButton, CancelButton, Message), (), ())
};

/// Yes or no.
class ConfirmationScreenPresenter final : public engine::Screen<ConfirmationScreen, bool> {
public:
    // The term is a localization key and not the finished text; an empty one changes nothing in
    // the view.
    void Show(std::string term);
};

}   // namespace screens
