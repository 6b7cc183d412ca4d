#pragma once
#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/Screen.h"
#include "meta/fight/Screens.h"

namespace screens {
using namespace base;

class ResumeScreen final : public engine::ScreenView<ResumeScreenPresenter> {
public:
    platform::Handle<platform::Button> ConfirmButton, CancelButton;
    BOOST_DESCRIBE_CLASS(ResumeScreen, (), (ConfirmButton, CancelButton), (), ())
};

/// At the start of the program: on with the run that was left?
class ResumeScreenPresenter final : public engine::Screen<ResumeScreen, bool> {
public:
    void Show() {
        engine::OnClickForeach(
            *View().ConfirmButton, [this] { Answer(true); }, VisibilityCt());
        engine::OnClickForeach(
            *View().CancelButton, [this] { Answer(false); }, VisibilityCt());
    }
};

}   // namespace screens
