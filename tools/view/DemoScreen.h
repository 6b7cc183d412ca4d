#pragma once
#include "engine/text/LocalizationService.h"
#include "engine/ui/Screen.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"

namespace view {

class DemoScreenPresenter;

/// What the template's parts are called here.
class DemoScreen final : public engine::ScreenView<DemoScreenPresenter> {
public:
    platform::Handle<platform::LocalizedText> Count;
    platform::Handle<platform::Button> More, Language, Close;
    BOOST_DESCRIBE_CLASS(DemoScreen, (), (Count, More, Language, Close), (), ())
};

/// A small screen that shows how screens are built. It counts torches, speaks two languages and answers with their
/// number.
class DemoScreenPresenter final : public engine::Screen<DemoScreen, int> {
public:
    explicit DemoScreenPresenter(engine::ILocalizationService& language) : _language(language) {}
    void Show();

private:
    void ShowCount();

    engine::ILocalizationService& _language;
    int _torches = 0;
};

}   // namespace view
