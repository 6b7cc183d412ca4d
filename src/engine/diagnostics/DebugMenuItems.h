#pragma once
#include <boost/describe/class.hpp>
#include <functional>
#include <string>
#include <vector>

#include "engine/Fwd.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/ui/Colour.h"

namespace platform {
class Button;
class Text;
class TextField;
}   // namespace platform

namespace engine {

class DebugSubMenu;

/// The menu as its items see it. Pages lie on a stack; the top one is shown.
class IDebugMenu : public virtual Object {
public:
    virtual void Enable() = 0;
    virtual void Disable() = 0;
    virtual void PushMenu(Ref<DebugSubMenu> menu) = 0;
    virtual void PopMenu() = 0;
    /// Does what the developer tries. If it fails he reads why, and the game goes on.
    virtual void Try(const std::function<void()>& action, const std::string& name) = 0;
};

/// What the template of a row offers to its item; a button has no field, a label neither.
class DebugMenuRow final : public platform::Component {
public:
    platform::Handle<platform::Button> Press;
    platform::Handle<platform::Text> Label;
    platform::Handle<platform::TextField> Field;
    BOOST_DESCRIBE_CLASS(DebugMenuRow, (), (Press, Label, Field), (), ())
};

/// A button that does something.
class DebugMenuItem : public virtual Object {
public:
    using Action = std::function<void()>;
    using Validator = std::function<bool()>;   // false: the button is off
    using NameGetter = std::function<std::string()>;

    DebugMenuItem(IDebugMenu& menu, std::string name, Action onClick = {}, Validator validator = {});
    /// With letters of that colour.
    DebugMenuItem(IDebugMenu& menu, std::string name, const platform::Colour& color, Action onClick,
                  Validator validator = {});
    /// With a name that follows what it tells.
    DebugMenuItem(IDebugMenu& menu, NameGetter name, Action onClick, Validator validator = {});

    const std::string& Name() const noexcept { return _name; }
    const platform::Colour& Color() const noexcept { return _color; }

    virtual const char* Template() const { return "scripts/DebugButton"; }
    /// Once, when its row has been made; the row may keep the item.
    virtual void Bind(DebugMenuRow& row);
    /// In each frame while its page is open.
    virtual void Draw(DebugMenuRow& row);

protected:
    virtual void OnAction();
    IDebugMenu& Parent() const noexcept { return _menu; }

private:
    IDebugMenu& _menu;
    std::string _name;
    platform::Colour _color;
    NameGetter _dynamicNameGetter;
    Action _onClick;
    Validator _validator;
};

/// Opens a page of its own, which begins with the way back.
class DebugSubMenu final : public DebugMenuItem {
public:
    explicit DebugSubMenu(IDebugMenu& menu) : DebugMenuItem(menu, "") {}   // the first page of all
    DebugSubMenu(IDebugMenu& menu, std::string name, Action onClick = {}, Validator validator = {})
        : DebugMenuItem(menu, std::move(name) + "...", std::move(onClick), std::move(validator)) {}

    const std::vector<Ref<DebugMenuItem>>& Elements() const noexcept { return _elements; }
    void Add(Ref<DebugMenuItem> item);
    void Add(std::string name, Action action, Validator validator = {});
    void Add(NameGetter label);
    void Add(NameGetter name, Action action);
    void Remove(const Ref<DebugMenuItem>& item);
    void Clear();   // the way back stays

protected:
    void OnAction() override;

private:
    std::vector<Ref<DebugMenuItem>> _elements;
};

/// Tells something that changes.
class LabelItem final : public DebugMenuItem {
public:
    LabelItem(IDebugMenu& menu, NameGetter text) : DebugMenuItem(menu, std::move(text), {}) {}
    const char* Template() const override { return "scripts/DebugLabel"; }
    void Bind(DebugMenuRow&) override {}
};

/// Takes a line of text: with the return key, or with "GO".
class DebugMenuTextField final : public DebugMenuItem {
public:
    using TextAction = std::function<void(const std::string& text)>;
    DebugMenuTextField(IDebugMenu& menu, NameGetter name, TextAction action, std::string defaultValue = {},
                       Validator validator = {})
        : DebugMenuItem(menu, std::move(name), {}, std::move(validator)),
          _action(std::move(action)),
          _text(std::move(defaultValue)) {}
    const char* Template() const override { return "scripts/DebugField"; }
    void Bind(DebugMenuRow& row) override;

private:
    TextAction _action;
    std::string _text;
};

}   // namespace engine
