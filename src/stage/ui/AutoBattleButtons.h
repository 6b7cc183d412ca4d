#pragma once
#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "rules/input/IPlayerInput.h"

namespace platform {
class Button;
}

namespace battle {

/// Starts and stops the auto battle. Between `Show` and `Hide` it serves one battle.
class AutoBattleButtons final : public platform::Component {
public:
    void Show(IPlayerInput& playerInput, bool available, bool runs);
    void Hide();
    void SetEnable(bool enabled);

private:
    void UpdateButtonVisibility(bool started);

    platform::Handle<platform::Button> _startAutoBattle, _stopAutoBattle;
    Subscription _onStart, _onStop, _onStateChange;
    BOOST_DESCRIBE_CLASS(AutoBattleButtons, (), (), (), (_startAutoBattle, _stopAutoBattle))
};

}   // namespace battle
