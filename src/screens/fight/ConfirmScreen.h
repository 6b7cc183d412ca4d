/*
 * Declares a question that is asked at a place on the screen and answered with a bool.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "looks/Questions.h"
#include "platform/ui/Button.h"

namespace platform {
class UserInterface;
}

namespace screens {
using namespace base;

class ConfirmScreen final : public engine::ScreenView<ConfirmScreenPresenter> {
public:
    platform::Handle<platform::Button> ConfirmButton, CancelButton;
    // Holds the buttons and is moved as a whole, inside the area of its parent.
    platform::Handle<platform::SceneObject> ButtonsPanel;
    BOOST_DESCRIBE_CLASS(ConfirmScreen, (), (ConfirmButton, CancelButton, ButtonsPanel), (), ())
};

/// Two buttons beside a point of the screen: do it there, or don't.
class ConfirmScreenPresenter final : public engine::Screen<ConfirmScreen, bool> {
public:
    explicit ConfirmScreenPresenter(platform::UserInterface& ui) : _ui(ui) {}
    // Takes a point of the screen, not of the world; the interface converts it.
    void Show(glm::vec2 screenPoint);

private:
    platform::UserInterface& _ui;
};

}   // namespace screens
