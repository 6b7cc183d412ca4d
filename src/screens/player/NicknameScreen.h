/*
 * Declares the nickname popup, whose presenter answers a bool: true for a changed name, false for
 * a closed popup or an unchanged name. A refused name gives no answer and leaves the popup open.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "meta/player/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/TextField.h"

namespace meta {
class BadWords;
class IUserService;
}   // namespace meta

namespace screens {
using namespace base;

class NicknameScreen final : public engine::ScreenView<NicknameScreenPresenter> {
public:
    platform::Handle<platform::TextField> Field;
    platform::Handle<platform::SceneObject> Warning;
    platform::Handle<platform::Button> ConfirmButton, CloseButton;
    BOOST_DESCRIBE_CLASS(NicknameScreen, (), (Field, Warning, ConfirmButton, CloseButton), (), ())
};

/// The player writes how others shall read him.
class NicknameScreenPresenter final : public engine::Screen<NicknameScreen, bool> {
public:
    // Both are kept as references and must outlive the presenter.
    NicknameScreenPresenter(meta::IUserService& userService, const meta::BadWords& badWords)
        : _userService(userService), _badWords(badWords) {}
    void Show();

private:
    void TryChangeName();
    bool IsNicknameCorrect(std::string_view name) const;
    // Switches the field's mark and the warning together, so the two cannot disagree.
    void SetRefused(bool refused);

    meta::IUserService& _userService;
    const meta::BadWords& _badWords;
    // Holds the link from typing in the field to clearing the refusal.
    Subscription _onChange;
};

}   // namespace screens
