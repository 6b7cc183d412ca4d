/*
 * Pairs a popup with its presenter and keeps the wording as data in the view, so a new notice
 * needs another Words entry, not another branch in Show.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "meta/player/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"

namespace screens {

class SaveNoticePopup final : public engine::ScreenView<SaveNoticePopupPresenter> {
public:
    struct Words {
        meta::SaveNotice Notice{};
        std::string Title, Text;   // terms
        BOOST_DESCRIBE_CLASS(Words, (), (Notice, Title, Text), (), ())
    };
    platform::Handle<platform::LocalizedText> Title, Text;
    platform::Handle<platform::Button> CloseButton;
    // Searched from the front by Words::Notice, so of two entries for one notice the first wins.
    std::vector<Words> Notices;
    BOOST_DESCRIBE_CLASS(SaveNoticePopup, (), (Title, Text, CloseButton, Notices), (), ())
};

class SaveNoticePopupPresenter final : public engine::Screen<SaveNoticePopup> {
public:
    void Show(meta::SaveNotice notice);
};

}   // namespace screens
