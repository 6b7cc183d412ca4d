/*
 * Pairs a policy text and its link table with a presenter that waits for consent; following a link
 * gives no answer.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/lobby/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Text.h"

namespace platform {
class IDevice;
}

namespace screens {
using namespace base;

class PolicyScreen final : public engine::ScreenView<PolicyScreenPresenter> {
public:
    struct PolicyLink {
        std::string Id, Url;   // an empty address does nothing
        BOOST_DESCRIBE_CLASS(PolicyLink, (), (Id, Url), (), ())
    };
    platform::Handle<platform::Button> ApplyButton;
    platform::Handle<platform::Text> PolicyText;
    // Each link id in PolicyText needs an entry here, or pressing that link throws.
    std::vector<PolicyLink> Links;
    BOOST_DESCRIBE_CLASS(PolicyScreen, (), (ApplyButton, PolicyText, Links), (), ())
};

/// What the player agrees to before his first game.
class PolicyScreenPresenter final : public engine::Screen<PolicyScreen> {
public:
    explicit PolicyScreenPresenter(platform::IDevice& device) : _device(device) {}
    void Show();

private:
    // Takes the pointer's position as the event gives it, without conversion.
    void OpenLink(glm::vec2 pixel);

    platform::IDevice& _device;
};

}   // namespace screens
