#pragma once
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "base/tasks/Frames.h"
#include "base/tasks/Task.h"
#include "looks/TutorialMessageConfigs.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Button;
class LocalizedText;
}   // namespace platform

namespace battle {
using namespace base;

/// A bubble in which the tutorial speaks on a screen.
class MessageController final : public platform::Component {
public:
    MessageController(TutorialMessageConfigs& configs, Frames& frames) : _configs(configs), _frames(frames) {}

    /// Stays until it is hidden.
    void Show(const std::string& id);
    /// Stays until the player taps its button.
    Task<> ShowUntilClick(std::string id, CancellationToken ct);
    void Hide();

private:
    struct PositionPreset {
        std::string Key;   // a message's id, or "Default" for all others
        glm::vec2 PositionPoint{0};
        BOOST_DESCRIBE_CLASS(PositionPreset, (), (Key, PositionPoint), (), ())
    };
    void SetData(const std::string& id);

    TutorialMessageConfigs& _configs;
    Frames& _frames;
    platform::Handle<platform::LocalizedText> _message;
    platform::Handle<platform::Button> _button;
    platform::Handle<platform::SceneObject> _back, _plane;
    std::vector<PositionPreset> _presets;

    BOOST_DESCRIBE_CLASS(MessageController, (), (), (), (_message, _button, _back, _plane, _presets))
};

}   // namespace battle
