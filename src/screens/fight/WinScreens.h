/*
 * Two screens with one button each: a press runs the callback from the show parameter, if there is
 * one, and then answers the screen. The victory closes without a value, the rest between rooms
 * answers `true`.
 */
#pragma once
#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/Screen.h"
#include "meta/fight/Screens.h"

namespace screens {
using namespace base;

class WinScreen final : public engine::ScreenView<WinScreenPresenter> {
public:
    platform::Handle<platform::Button> Button;
    BOOST_DESCRIBE_CLASS(WinScreen, (), (Button), (), ())
};

/// A victory, and the way to the next fight.
class WinScreenPresenter final : public engine::Screen<WinScreen> {
public:
    void Show(meta::WinScreenShowParam param) {
        engine::OnClickForeach(
            *View().Button,
            [this, param = std::move(param)] {
                // `param` was moved into the handler, so the callback stays there for as long as
                // the handler does. It may be left empty, hence the test, and it runs before
                // `Answer` closes the screen.
                if (param.RestartEvent) param.RestartEvent();
                Answer();
            },
            VisibilityCt());
    }
};

class NextLevelScreen final : public engine::ScreenView<NextLevelScreenPresenter> {
public:
    platform::Handle<platform::Button> Button;
    BOOST_DESCRIBE_CLASS(NextLevelScreen, (), (Button), (), ())
};

/// A rest between two rooms.
class NextLevelScreenPresenter final : public engine::Screen<NextLevelScreen, bool> {
public:
    void Show(meta::NextLevelScreenShowParam param) {
        engine::OnClickForeach(
            *View().Button,
            [this, param = std::move(param)] {
                if (param.OnClickEvent) param.OnClickEvent();
                // No `false` is ever answered from here.
                Answer(true);
            },
            VisibilityCt());
    }
};

}   // namespace screens
