#pragma once
#include "base/Container.h"
#include "base/Event.h"
#include "engine/diagnostics/DebugMenuItems.h"
#include "engine/runtime/SceneSingletons.h"

namespace platform {
class Button;
class IDevice;
class Keyboard;
class ScrollView;
class Templates;
class UserInterface;
}   // namespace platform

namespace engine {

class DebugOptions;

/// The developers' menu: a small button, or left Alt and D, opens it over the game. It offers what `DebugOptions` holds
/// at that moment, a page for each category, and the other tools. How large it is stands in scripts/DebugMenu.xml.
class DebugMenu final : public SingletonSceneObject, public IDebugMenu {
public:
    DebugMenu(platform::UserInterface& ui, platform::Templates& templates, platform::Keyboard& keyboard,
              SceneSingletons& tools, DebugOptions& options, Lazy<platform::IDevice> device);

    void Enable() override;   // always on its first page
    void Disable() override;
    void PushMenu(Ref<DebugSubMenu> menu) override { _menuStack.push_back(std::move(menu)); }
    void PopMenu() override;
    void Try(const std::function<void()>& action, const std::string& name) override;

    /// Whether a pixel lies left of its right edge while it is open.
    bool IsPositionOverMenu(glm::vec2 screenPosition) const;

protected:
    void OnCreate() override;
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    struct Row {
        Ref<DebugMenuItem> Item;
        platform::Handle<DebugMenuRow> View;
    };
    void Toggle() { _enabled ? Disable() : Enable(); }
    Ref<DebugSubMenu> BuildRoot();
    void MakeRows(const std::vector<Ref<DebugMenuItem>>& elements);

    platform::UserInterface& _ui;
    platform::Templates& _templates;
    platform::Keyboard& _keyboard;
    SceneSingletons& _tools;
    DebugOptions& _options;
    Lazy<platform::IDevice> _device;

    platform::Handle<platform::Button> _toggle;
    platform::Handle<platform::SceneObject> _panel, _content;
    platform::Handle<platform::SceneObject> _failure;   // why the last action failed; hidden if it did not
    platform::Handle<platform::ScrollView> _scroll;

    std::vector<Ref<DebugSubMenu>> _menuStack;
    std::vector<Row> _rows;   // of the page that is shown
    bool _enabled = false;
    Subscription _onKey;

    BOOST_DESCRIBE_CLASS(DebugMenu, (), (), (), (_toggle, _panel, _content, _scroll, _failure))
};

}   // namespace engine
