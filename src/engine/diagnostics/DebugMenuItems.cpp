/*
 * Connects the menu's items to the widgets of their rows: Bind hooks up the events once, and Draw
 * brings text and state up to date. Clicks and entered texts run through the menu's Try, so an
 * exception from an action ends there. A page is itself an item, which pushes itself onto the
 * menu's stack when clicked.
 */
#include "engine/diagnostics/DebugMenuItems.h"

#include "platform/ui/Button.h"
#include "platform/ui/Text.h"
#include "platform/ui/TextField.h"

namespace engine {

DebugMenuItem::DebugMenuItem(IDebugMenu& menu, std::string name, Action onClick, Validator validator)
    : DebugMenuItem(menu, std::move(name), platform::kLabelColour, std::move(onClick), std::move(validator)) {}

DebugMenuItem::DebugMenuItem(IDebugMenu& menu, std::string name, const platform::Colour& color, Action onClick,
                             Validator validator)
    : _menu(menu),
      _name(std::move(name)),
      _color(color),
      _onClick(std::move(onClick)),
      _validator(std::move(validator)) {}

DebugMenuItem::DebugMenuItem(IDebugMenu& menu, NameGetter name, Action onClick, Validator validator)
    : DebugMenuItem(menu, std::string(), std::move(onClick), std::move(validator)) {
    _dynamicNameGetter = std::move(name);
}

void DebugMenuItem::Bind(DebugMenuRow& row) {
    row.Label->SetColour(_color);
    // The handler holds a reference to the item, which therefore outlives its page if the action
    // drops that, as "Back" does.
    row.Press->Clicked.SubscribeForever(
        [self = Ref(this)] { self->_menu.Try([&] { self->OnAction(); }, self->_name); });
}

void DebugMenuItem::Draw(DebugMenuRow& row) {
    // The answer is stored because Name() and the message of a failed click use it too.
    if (_dynamicNameGetter) _name = _dynamicNameGetter();
    if (row.Label->GetText() != _name) row.Label->SetText(_name);
    if (row.Press) row.Press->SetInteractable(!_validator || _validator());
}

void DebugMenuItem::OnAction() {
    if (_onClick) _onClick();
}

namespace {

/// The way back, which looks unlike the others.
class BackItem final : public DebugMenuItem {
public:
    explicit BackItem(IDebugMenu& menu) : DebugMenuItem(menu, "Back", [&menu] { menu.PopMenu(); }) {}
    const char* Template() const override { return "scripts/DebugBack"; }
};

}   // namespace

void DebugSubMenu::Add(Ref<DebugMenuItem> item) {
    _elements.push_back(item);
    // The way back is appended, so a page comes to begin with it only if it is still empty when it
    // is added to its parent.
    if (auto* page = dynamic_cast<DebugSubMenu*>(item.Get())) page->_elements.push_back(New<BackItem>(Parent()));
}

void DebugSubMenu::Add(std::string name, Action action, Validator validator) {
    Add(New<DebugMenuItem>(Parent(), std::move(name), std::move(action), std::move(validator)));
}
void DebugSubMenu::Add(NameGetter label) { Add(New<LabelItem>(Parent(), std::move(label))); }
void DebugSubMenu::Add(NameGetter name, Action action) {
    Add(New<DebugMenuItem>(Parent(), std::move(name), std::move(action)));
}

void DebugSubMenu::Remove(const Ref<DebugMenuItem>& item) { std::erase(_elements, item); }
// Relies on Add having put the way back in first.
void DebugSubMenu::Clear() { _elements.resize(1); }

void DebugSubMenu::OnAction() {
    // The page's own action runs before the page is shown, so it can still fill it; if it throws,
    // the page does not open.
    DebugMenuItem::OnAction();
    Parent().PushMenu(Ref(this));
}

void DebugMenuTextField::Bind(DebugMenuRow& row) {
    row.Field->SetText(_text);
    const auto go = [self = Ref(this), field = row.Field] {
        const std::string text = field->GetText();
        // Cleared before the action runs, so the field is empty afterwards even if the action
        // throws.
        field->SetText("");
        self->Parent().Try([&] { self->_action(text); }, self->Name());
    };
    row.Field->Entered.SubscribeForever(go);
    row.Press->Clicked.SubscribeForever(go);
}

}   // namespace engine
