#pragma once
#include <string>

#include "base/Event.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Handle.h"
#include "platform/ui/Text.h"

union SDL_Event;

namespace platform {

class TextField;

/// The one field that is being typed in, and the keyboard for it. The program passes all events of the window through
/// `Take` before anybody else sees them.
class TextFocus final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    explicit TextFocus(UserInterface& ui) : _ui(ui) {}

    /// True if the event was for the field. A press outside ends the editing and still goes on to what was pressed.
    bool Take(const SDL_Event& event);

    /// The field that had the focus ends its editing first.
    void Set(TextField* field);
    TextField* Field() const noexcept { return _field.Get(); }

private:
    UserInterface& _ui;
    Handle<TextField> _field;
};

/// A line that the player can write. Its text is shown as it is, without tags; places in it count characters.
class TextField final : public Component, public IPointerClick {
public:
    TextField(UserInterface& ui, TextFocus& focus) : _ui(ui), _focus(focus) {}

    const std::string& GetText() const noexcept { return _text; }
    /// Tells nobody.
    void SetText(std::string text);
    /// Marks what was written as refused, until it is changed.
    void SetRefused(bool refused);

    base::Event<const std::string&> Changed;   // each change by the player
    base::Event<const std::string&> Ended;     // editing is over; comes before another field's Focused
    base::Event<> Focused;
    base::Event<> Entered;   // by the return key; editing has ended by then

    bool HasFocus() const noexcept { return _focus->Field() == this; }
    void Focus() { _focus->Set(this); }

    // What the keyboard does
    void Type(std::string_view text);
    void EraseBefore();
    void EraseAfter();
    void MoveCaret(int characters);   // clamped to the text

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreate() override { Show(); }
    void OnDisable() override;
    void OnTick() override;
    bool WantsTick() const override { return true; }
    void OnRestored() override;

private:
    friend class TextFocus;
    void Show();
    void Change(std::string text, int caret);
    std::size_t ByteAt(int character) const;

    UserInterface& _ui;
    base::Ref<TextFocus> _focus;   // needed until the field has left it, whoever else has ended by then
    Handle<Text> _line;            // shows the text
    Handle<SceneObject> _hint;     // seen while there is none
    Handle<SceneObject> _caretMark;
    int _most = 24;   // characters
    std::string _text;
    int _caret = 0;   // characters before it
    bool _refused = false;
    float _blink = 0;

    BOOST_DESCRIBE_CLASS(TextField, (), (), (), (_line, _hint, _caretMark, _most, _text))
};

}   // namespace platform
