/*
 * Edits a single line of text from window events and keeps caret, hint and panel in step with it.
 * TextFocus holds the one field being edited: Take turns events into calls on that field, and Set
 * ends one field's editing before the next begins. Typing and erasing build a new string and hand
 * it to Change, which stores it, redraws through Show and raises Changed. The caret counts
 * characters while the string is UTF-8, so ByteAt converts before a cut or an insertion.
 */
#include "platform/ui/TextField.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "platform/input/PointerInput.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Panel.h"
#include "platform/ui/UserInterface.h"

namespace platform {

namespace {
constexpr float kBlinkSeconds = 1.06f;

// An object counts as below itself. Null, from a press that hit nothing, does not, so such a press
// ends the editing too.
bool IsBelow(const SceneObject* object, const SceneObject& parent) {
    while (object && object != &parent) object = object->Parent();
    return object != nullptr;
}
}   // namespace

bool TextFocus::Take(const SDL_Event& event) {
    TextField* field = _field.Get();
    if (!field) return false;
    switch (event.type) {
        case SDL_TEXTINPUT:
            // Shortcuts bring their letters, too, where those are not Latin. With Alt it may be AltGr.
            if (!(SDL_GetModState() & KMOD_CTRL) || SDL_GetModState() & KMOD_ALT) field->Type(event.text.text);
            return true;
        case SDL_MOUSEBUTTONDOWN: {
            const glm::vec2 pixel =
                PointerInput::MousePixel(event.button.windowID, event.button.x, event.button.y, _ui.ScreenPixels());
            if (!IsBelow(_ui.HitTest(pixel).Object, field->Owner())) Set(nullptr);
            return false;
        }
        case SDL_FINGERDOWN: {
            const glm::vec2 pixel = glm::vec2(event.tfinger.x, event.tfinger.y) * glm::vec2(_ui.ScreenPixels());
            if (!IsBelow(_ui.HitTest(pixel).Object, field->Owner())) Set(nullptr);
            return false;
        }
        case SDL_KEYDOWN:
            break;
        case SDL_KEYUP:
            return true;
        default:
            return false;
    }
    const SDL_Keysym& key = event.key.keysym;
    // On a layout without Latin letters the V key brings another symbol, so its place on the
    // keyboard decides and Ctrl+V still pastes.
    switch (key.sym > 0x7F && key.scancode == SDL_SCANCODE_V ? SDLK_v : key.sym) {
        case SDLK_BACKSPACE:
            field->EraseBefore();
            break;
        case SDLK_DELETE:
            field->EraseAfter();
            break;
        case SDLK_LEFT:
            field->MoveCaret(-1);
            break;
        case SDLK_RIGHT:
            field->MoveCaret(1);
            break;
        case SDLK_HOME:
            field->MoveCaret(-(1 << 20));
            break;
        case SDLK_END:
            field->MoveCaret(1 << 20);
            break;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: {
            // Listeners to Ended run inside Set and may destroy the field; this reference keeps it
            // alive until Entered is raised.
            const base::Ref<TextField> kept(field);
            Set(nullptr);
            kept->Entered.Raise();
            break;
        }
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            Set(nullptr);
            break;
        case SDLK_v:
            if (key.mod & KMOD_CTRL) {
                char* text = SDL_GetClipboardText();
                field->Type(text);
                SDL_free(text);
            }
            break;
        default:
            break;
    }
    return true;
}

void TextFocus::Set(TextField* field) {
    TextField* before = _field.Get();
    if (before == field) return;
    // Changed before the old field redraws, so that its Show already finds HasFocus false and
    // hides the caret mark.
    _field = field;
    if (before) {
        before->Show();
        before->Ended.Raise(before->_text);
    }
    if (_field.Get() != field) return;   // a listener gave it to somebody else
    if (!field) {
        if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_StopTextInput();
        return;
    }
    if (SDL_WasInit(SDL_INIT_VIDEO)) {
        const RectArea area = field->Owner().Rect()->Area();
        // World y points up and pixel y down, so the corner with the least x and the greatest y
        // becomes SDL's upper left one.
        const glm::vec2 low = _ui.ToPixel(field->Owner().Place().PointToWorld({area.Min.x, area.Max.y, 0}));
        const glm::vec2 size = area.Size() * _ui.PixelsPerUnit();
        const SDL_Rect place{int(low.x), int(low.y), int(size.x), int(size.y)};
        SDL_SetTextInputRect(&place);   // phones move the page so that the keyboard does not cover it
        SDL_StartTextInput();
    }
    field->_caret = int(base::CharacterCount(field->_text));
    field->_blink = 0;
    field->Show();
    field->Focused.Raise();
}

// Steps over whole characters from the front: in "яb" character 1 begins at byte 2. A count beyond
// the end gives the length in bytes.
std::size_t TextField::ByteAt(int character) const {
    std::string_view rest = _text;
    for (; character > 0 && !rest.empty(); character--) base::TakeCharacter(rest);
    return _text.size() - rest.size();
}

void TextField::SetText(std::string text) {
    _text = std::move(text);
    _caret = int(base::CharacterCount(_text));
    _refused = false;
    Show();
}

void TextField::SetRefused(bool refused) {
    _refused = refused;
    Show();
}

void TextField::Change(std::string text, int caret) {
    // Delete at the end or typing into a full field changes nothing: no event, and a refusal stays
    // marked.
    if (text == _text) return;
    _text = std::move(text);
    _caret = caret;
    _refused = false;
    _blink = 0;
    Show();
    Changed.Raise(_text);
}

void TextField::Type(std::string_view text) {
    std::string typed;
    int count = 0;
    // Zero or less where the text is full or SetText put in more than _most; then nothing is
    // added. With 20 of 24 characters written, a paste brings at most 4.
    const int room = _most - int(base::CharacterCount(_text));
    while (!text.empty() && count < room) {
        const char32_t code = base::TakeCharacter(text);
        if (code < U' ' || code == 0x7F || code == 0xFFFD) continue;   // line ends and the like have no place in a line
        base::AppendCharacter(typed, code);
        count++;
    }
    std::string whole = _text;
    whole.insert(ByteAt(_caret), typed);
    Change(std::move(whole), _caret + count);
}

void TextField::EraseBefore() {
    if (_caret == 0) return;
    std::string rest = _text;
    const std::size_t begin = ByteAt(_caret - 1);
    rest.erase(begin, ByteAt(_caret) - begin);
    Change(std::move(rest), _caret - 1);
}

void TextField::EraseAfter() {
    std::string rest = _text;
    const std::size_t begin = ByteAt(_caret);
    // At the end of the text both positions are equal, so nothing is erased and Change returns at
    // once.
    rest.erase(begin, ByteAt(_caret + 1) - begin);
    Change(std::move(rest), _caret);
}

void TextField::MoveCaret(int characters) {
    _caret = std::clamp(_caret + characters, 0, int(base::CharacterCount(_text)));
    _blink = 0;
    Show();
}

void TextField::OnPointerClick(const PointerEvent& event) {
    Focus();
    if (!_line) return;
    // The caret goes to the gap that is nearest to the finger.
    const float x = _line->Owner().Place().PointToLocal({_ui.ToWorld(event.Position), 0}).x;
    const int count = int(base::CharacterCount(_text));
    int caret = 0;
    while (caret < count) {
        const float left = caret == 0 ? _line->LeftEdge() : _line->RightOf(caret - 1);
        // The middle of a character divides its two gaps: with a left edge of 0 and characters
        // ending at 10 and 20, x = 12 passes 5 but not 15, so the caret is 1.
        if (x < (left + _line->RightOf(caret)) / 2) break;
        caret++;
    }
    MoveCaret(caret - _caret);
}

void TextField::OnDisable() {
    if (HasFocus()) _focus->Set(nullptr);
}

void TextField::OnRestored() {
    _refused = false;
    _caret = 0;
    Show();
}

void TextField::OnTick() {
    if (!HasFocus()) return;
    _blink = std::fmod(_blink + GetScene().GetFrames().DeltaTime(base::TimeKind::Unscaled), kBlinkSeconds);
    if (_caretMark) _caretMark->SetActive(_blink < kBlinkSeconds / 2);
}

void TextField::Show() {
    if (_line) {
        // Tags that the player types stay visible, and RightOf counts the same characters as the
        // caret.
        _line->SetLiteral(true);
        _line->SetText(_text);
    }
    if (_hint) _hint->SetActive(_text.empty() && !HasFocus());
    if (Panel* panel = Owner().Get<Panel>()) {
        panel->SetOff(_refused);
        panel->SetPressed(HasFocus() ? 1 : 0);
    }
    if (!_caretMark) return;
    _caretMark->SetActive(HasFocus());
    if (!_line) return;
    const float x = _caret == 0 ? _line->LeftEdge() : _line->RightOf(_caret - 1);
    const glm::vec3 world = _line->Owner().Place().PointToWorld({x, 0, 0});
    const SceneObject* parent = _caretMark->Parent();
    glm::vec3 at = _caretMark->Place().LocalPosition();
    // The mark may hang under another parent than the line, so x goes by way of world space; the
    // other two coordinates stay as they were.
    at.x = (parent ? parent->Place().PointToLocal(world) : world).x;
    _caretMark->Place().SetLocalPosition(at);
}

}   // namespace platform
