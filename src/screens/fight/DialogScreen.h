#pragma once
#include "engine/ui/Screen.h"
#include "looks/Questions.h"
#include "platform/ui/Button.h"
#include "platform/ui/Text.h"

namespace screens {
using namespace base;

class DialogScreen final : public engine::ScreenView<DialogScreenPresenter> {
public:
    platform::Handle<platform::Text> Title, Description, ButtonAText, ButtonBText;
    platform::Handle<platform::Button> ButtonA, ButtonB, Close;
    BOOST_DESCRIBE_CLASS(DialogScreen, (), (Title, Description, ButtonAText, ButtonBText, ButtonA, ButtonB, Close), (),
                         ())
};

/// A title, a few words and up to two answers, all from the caller.
class DialogScreenPresenter final : public engine::Screen<DialogScreen> {
public:
    void Show(battle::DialogScreenShowParam param);

private:
    void CloseOn(platform::Button& button, std::function<void()> first);
};

}   // namespace screens
