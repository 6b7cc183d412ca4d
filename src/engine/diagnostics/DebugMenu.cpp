/*
 * Builds the developers' menu out of the option groups and keeps the rows on screen in step with
 * the page on top of the stack. Enable makes a new root page, items push and pop pages when
 * clicked, and the next tick sees that the rows no longer match and makes them anew. What an
 * item's action throws ends in Try, which logs it and shows it in the menu.
 */
#include "engine/diagnostics/DebugMenu.h"

#include <algorithm>

#include "base/Container.h"
#include "base/log/EngineLog.h"
#include "engine/diagnostics/Console.h"
#include "engine/diagnostics/DebugOptions.h"
#include "engine/diagnostics/Profiler.h"
#include "engine/runtime/SceneSingletons.h"
#include "platform/device/IDevice.h"
#include "platform/input/Keyboard.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Button.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"

namespace engine {
namespace {

using Group = std::shared_ptr<const DebugOptions::Group>;

constexpr platform::Colour kEndsGame{0xFF7A68};

// The callbacks of an ended group may reach for objects that are gone, hence the look at its flag.
// The option itself stays valid, because the caller's lambda holds the group that owns it.
void Write(const Group& group, const DebugOption& option, const std::string& value) {
    if (*group->Active) option.Write(value);
}

/// "Energy Count: 5"
DebugMenuItem::NameGetter ValueName(const Group& group, const DebugOption& option) {
    // A title that brings its own colon gets no second one: with the value 5, both "Lives" and
    // "Lives: " give "Lives: 5".
    const char* between = option.Title.ends_with(": ") ? "" : ": ";
    return [group, &option, between] { return option.Title + (*group->Active ? between + option.Read() : ""); };
}

/// Adds the row for an option, which is off once its part of the game has ended.
void AddOption(IDebugMenu& menu, DebugSubMenu& page, const Group& group, const DebugOption& option) {
    const auto isAlive = [group] { return *group->Active; };
    switch (option.Kind) {
        case DebugOptionKind::Action:
            return page.Add(New<DebugMenuItem>(
                menu, option.Title, option.EndsGame ? kEndsGame : platform::kLabelColour,
                [group, &option] { Write(group, option, {}); }, isAlive));
        case DebugOptionKind::Information:
            return page.Add(ValueName(group, option));
        case DebugOptionKind::Flag:
            return page.Add(New<DebugMenuItem>(
                menu, ValueName(group, option),
                [group, &option] { Write(group, option, option.Read() == "true" ? "false" : "true"); }, isAlive));
        case DebugOptionKind::Value:
            break;
    }
    if (option.Choices.empty())
        return page.Add(New<DebugMenuTextField>(
            menu, ValueName(group, option), [group, &option](const std::string& value) { Write(group, option, value); },
            "", isAlive));
    page.Add(ValueName(group, option));
    const auto choices = New<DebugSubMenu>(menu, option.Title, DebugMenuItem::Action(), isAlive);
    page.Add(choices);
    for (const std::string& choice : option.Choices) {
        // The menu goes back only after a write that succeeded: if it throws, PopMenu is skipped
        // and the choices stay open beside the message.
        const auto choose = [group, &option, &menu, choice] {
            Write(group, option, choice);
            menu.PopMenu();
        };
        choices->Add(choice, choose, isAlive);
    }
}

void AddOptions(IDebugMenu& menu, DebugSubMenu& root, DebugOptions& options) {
    struct Entry {
        Group In;
        const DebugOption* Option;
    };
    // A vector and not a map, so that pages come in the order in which their categories first turn
    // up; groups that share a category share its page.
    std::vector<std::pair<std::string, std::vector<Entry>>> categories;
    for (const Group& group : options.Groups()) {
        for (const DebugOption& option : group->Options) {
            auto found = std::ranges::find(categories, option.Category, [](const auto& entry) { return entry.first; });
            if (found == categories.end()) found = categories.insert(found, {option.Category, {}});
            found->second.push_back({group, &option});
        }
    }
    for (auto& [name, entries] : categories) {
        const auto page = New<DebugSubMenu>(menu, name);
        // The page gets its way back at this moment, so it has to be added before its options are.
        root.Add(page);
        // Equal priorities keep the order in which they were added: A with 0, B with -1 and C with
        // 0 come out as B, A, C.
        std::ranges::stable_sort(entries, {}, [](const Entry& entry) { return entry.Option->SortPriority; });
        for (const Entry& entry : entries) AddOption(menu, *page, entry.In, *entry.Option);
    }
}

}   // namespace

DebugMenu::DebugMenu(platform::UserInterface& ui, platform::Templates& templates, platform::Keyboard& keyboard,
                     SceneSingletons& tools, DebugOptions& options, Lazy<platform::IDevice> device)
    : _ui(ui), _templates(templates), _keyboard(keyboard), _tools(tools), _options(options), _device(device) {}

void DebugMenu::OnCreate() {
    _panel->SetActive(false);
    _toggle->Clicked.SubscribeForever([this] { Toggle(); });
    _onKey = _keyboard.Pressed.Subscribe([this](const platform::Keyboard::Key& key) {
        if (key.Letter == 'd' && key.IsLeftAltDown) Toggle();
    });
}

Ref<DebugSubMenu> DebugMenu::BuildRoot() {
    const auto root = New<DebugSubMenu>(*this);
    root->Add([this] { return std::string("Console ") + (_tools.TryGet<Console>() ? "True" : "False"); },
              [this] { _tools.TryGet<Console>() ? _tools.Free<Console>() : void(_tools.Get<Console>()); });
    if (Profiler::IsOn) _tools.Get<Profiler>().BuildDebugMenu(*this, *root);
    AddOptions(*this, *root, _options);
    root->Add(New<DebugMenuItem>(*this, "Exit", kEndsGame, [this] { _device->Quit(); }));
    return root;
}

void DebugMenu::Enable() {
    _enabled = true;
    // Assigning a single page drops whatever stack was left from last time, and building it anew
    // picks up options added or ended since then.
    _menuStack = {BuildRoot()};
    _failure->SetActive(false);
    _panel->SetActive(true);
}

void DebugMenu::Disable() {
    _enabled = false;
    _panel->SetActive(false);
}

void DebugMenu::PopMenu() {
    // The first page must stay, because OnTick takes the back of the stack without asking whether
    // there is one.
    if (_menuStack.size() > 1) _menuStack.pop_back();
}

bool DebugMenu::IsPositionOverMenu(glm::vec2 screenPosition) const {
    const platform::RectTransform& panel = *_panel->Rect();
    // Only x counts: with the right edge at pixel 400, 399 lies over the menu at any height and
    // 400 does not.
    return _enabled && screenPosition.x < _ui.ToPixel(panel.PointToWorld({panel.Area().Max, 0})).x;
}

void DebugMenu::Try(const std::function<void()>& action, const std::string& name) {
    _failure->SetActive(false);
    try {
        action();
    } catch (...) {
        const auto error = std::current_exception();
        // Logged as an error and not by Exception, as a line of exception level would make
        // CrashReporter quit the game.
        EngineLog::Error(error, name);
        _failure->GetInChildren<platform::Text>(true)->SetText(MessageOf(error));
        _failure->SetActive(true);
    }
}

void DebugMenu::OnTick() {
    if (!_enabled) return;
    const auto& elements = _menuStack.back()->Elements();
    // Rows are compared with the page item by item, so a change of page and an added or removed
    // item both show here, while an unchanged page keeps its views.
    if (!std::ranges::equal(_rows, elements, {}, &Row::Item)) MakeRows(elements);
    const auto rows = _rows;   // an item may close the menu
    for (const Row& row : rows)
        if (row.View) row.Item->Draw(*row.View);
}

void DebugMenu::MakeRows(const std::vector<Ref<DebugMenuItem>>& elements) {
    for (const Row& row : std::exchange(_rows, {}))
        if (row.View) row.View->Owner().Destroy();
    for (const auto& item : elements) {
        auto& view = *_templates.Instantiate(item->Template(), _content.Get()).Get<DebugMenuRow>();
        _rows.push_back({item, view});
        item->Bind(view);
        // Drawing comes before naming: an item with a name getter has an empty name until its
        // first Draw.
        item->Draw(view);
        view.Owner().SetName(item->Name());   // for those who touch it by name
    }
    _scroll->SetValue(1);
}

}   // namespace engine
