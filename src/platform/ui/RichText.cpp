/*
 * Turns marked-up text into a flat list of characters, each with the number of its style, beside
 * tables of styles, links and sprites. RichText::Parse walks through the text and offers what
 * stands between brackets to a Parser, which keeps a stack of the open tags. A changed look is
 * written out as a new style only once a character needs it.
 */
#include "platform/ui/RichText.h"

#include "base/Text.h"

namespace platform {

namespace {

// Changes `text` only when it matches, so TakeTag can try one start after another on the same
// view.
bool TakeStart(std::string_view& text, std::string_view start) {
    if (text.substr(0, start.size()) != start) return false;
    text.remove_prefix(start.size());
    return true;
}

// Spaces at the end go first, so that a closing quote is the last letter. A single quote mark
// alone stays as it is.
std::string_view Unquoted(std::string_view text) {
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    if (text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front())
        return text.substr(1, text.size() - 2);
    return text;
}

class Parser {
public:
    // The unnamed span at the foot of the stack is never closed, so _open.back() is always valid.
    // Its plain look is style 0.
    explicit Parser(RichText& into) : _into(into) { _open.push_back({}), _into.Styles.push_back({}); }

    void Add(char32_t code) { _into.Characters.push_back({code, StyleNow(), _into.Count++}); }

    /// `tag` is what stands between the brackets. False: it is none.
    bool TakeTag(std::string_view tag) {
        if (TakeStart(tag, "/")) return Close(tag);
        RichText::Style style = _open.back().Look;
        const std::string_view whole = tag;
        if (TakeStart(tag, "color=")) {
            // Refused before anything has changed, so a tag with an unknown colour stays in the
            // text as it was written.
            const auto colour = Colour::Parse(Unquoted(tag));
            if (!colour) return false;
            style.Ink = colour;
            return Open("color", style);
        }
        if (TakeStart(tag, "sprite")) {
            const std::size_t name = tag.find("name=");
            if (name == tag.npos) return false;
            style.Sprite = int(_into.Sprites.size());
            _into.Sprites.emplace_back(Unquoted(tag.substr(name + 5)));
            // The span is open for just one character: 0xFFFC takes the style with the sprite, and
            // what follows gets a style without it. Count stays, so in "ab<sprite name=x>c" both
            // the sprite and the c have Number 2.
            Open("sprite", style);
            _into.Characters.push_back({0xFFFC, StyleNow(), _into.Count});
            _open.pop_back();
            _changed = true;
            return true;
        }
        if (TakeStart(tag, "link=")) {
            style.Link = int(_into.Links.size());
            _into.Links.emplace_back(Unquoted(tag));
            return Open("link", style);
        }
        if (TakeStart(tag, "size=")) {
            std::string_view number = Unquoted(tag);
            if (number.empty() || number.back() != '%') return false;
            number.remove_suffix(1);
            const auto percent = base::ParseNumber<float>(number);
            if (!percent || *percent <= 0) return false;
            // A share of the text's own size, not of the surrounding tag's: 50% inside 70% gives
            // 0.5.
            style.Size = *percent / 100;
            return Open("size", style);
        }
        if (whole == "b") {
            style.Strong = true;
            return Open("b", style);
        }
        return false;
    }

private:
    struct Span {
        // Views of the literals that TakeTag passes, so they don't depend on the parsed text.
        std::string_view Tag;
        RichText::Style Look;
    };
    bool Open(std::string_view tag, const RichText::Style& style) {
        _open.push_back({tag, style});
        _changed = true;
        return true;
    }
    bool Close(std::string_view tag) {
        if (tag != "color" && tag != "link" && tag != "size" && tag != "b") return false;
        // The last one of that name; a closing tag without an opening one is dropped.
        for (std::size_t i = _open.size() - 1; i > 0; i--) {
            if (_open[i].Tag != tag) continue;
            _open.erase(_open.begin() + std::ptrdiff_t(i));
            // `i` is at least 1 here, which Rebuild needs because it reads the span before.
            Rebuild(i);
            _changed = true;
            break;
        }
        return true;
    }
    /// After a tag was closed out of order ("<b><color=red></b>...") the later ones lose what it gave them.
    void Rebuild(std::size_t from) {
        for (std::size_t i = from; i < _open.size(); i++) {
            // Each look starts from the one below it and adds only what its own tag gave. In the
            // example above, red moves down onto the plain look: it keeps its ink and is no longer
            // strong.
            RichText::Style look = _open[i - 1].Look;
            const RichText::Style own = _open[i].Look;
            if (_open[i].Tag == "color") look.Ink = own.Ink;
            if (_open[i].Tag == "link") look.Link = own.Link;
            if (_open[i].Tag == "size") look.Size = own.Size;
            if (_open[i].Tag == "b") look.Strong = true;
            _open[i].Look = look;
        }
    }
    // Several tags in a row make one style, and tags with no character after them make none.
    std::uint16_t StyleNow() {
        if (_changed) _into.Styles.push_back(_open.back().Look), _changed = false;
        return std::uint16_t(_into.Styles.size() - 1);
    }

    RichText& _into;
    std::vector<Span> _open;
    bool _changed = false;
};

}   // namespace

RichText RichText::Parse(std::string_view text, bool literal) {
    RichText result;
    Parser parser(result);
    while (!text.empty()) {
        if (text[0] == '<' && !literal) {
            const std::size_t end = text.find('>');
            // When it is no tag, only the '<' is taken as a letter and the search goes on behind
            // it. In "a < b <b>c</b>" the first try sees " b <b" and fails, yet the real <b> is
            // still found.
            if (end != text.npos && parser.TakeTag(text.substr(1, end - 1))) {
                text.remove_prefix(end + 1);
                continue;
            }
        }
        const char32_t code = base::TakeCharacter(text);
        if (code != U'\r') parser.Add(code);
    }
    return result;
}

}   // namespace platform
