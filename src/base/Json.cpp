/*
 * Turns JSON text into a tree and reports whatever is wrong with it as a `JsonError` that tells
 * source, line and the way to the value. The parsed tree is not asked for positions: the reader
 * keeps the path of steps to the value at hand, and `Finder` walks that path through the raw text
 * again when a line is needed. The functions in `detail` convert single values and end in the
 * reader's `Fail` when one does not fit, so the path must lead to that value when they are called.
 */
#include "base/Json.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "base/text/StringExtensions.h"

namespace base {
namespace {

/// Finds where a value stands in a text that is known to be valid JSON. Errors are rare and texts are small, so the
/// lines are counted only then.
class Finder {
public:
    explicit Finder(std::string_view text) : _text(text) {}

    // Blanks are skipped first, so a value that begins on the line after its name is told with its
    // own line.
    std::size_t Position() {
        SkipBlanks();
        return _at;
    }
    // On success it stands behind the colon, ready for the next step; otherwise it stays where the
    // search ended.
    bool EnterMember(std::string_view name) {
        if (!Enter('{')) return false;
        while (Current() == '"') {
            const std::size_t begin = _at;
            SkipValue();
            const bool found = Json::parse(_text.substr(begin, _at - begin)).get_ref<const std::string&>() == name;
            SkipBlanks();
            ++_at;   // the colon
            if (found) return true;
            SkipValue();
            SkipComma();
        }
        return false;
    }
    bool EnterItem(std::size_t index) {
        if (!Enter('[')) return false;
        for (std::size_t i = 0; i < index; ++i) {
            SkipValue();
            SkipComma();
        }
        return true;
    }

private:
    char Current() {
        SkipBlanks();
        return _at < _text.size() ? _text[_at] : '\0';
    }
    bool Enter(char bracket) {
        if (Current() != bracket) return false;
        ++_at;
        SkipBlanks();
        return true;
    }
    void SkipBlanks() {
        while (_at < _text.size() && std::isspace(static_cast<unsigned char>(_text[_at]))) ++_at;
    }
    void SkipComma() {
        if (Current() == ',') ++_at;
        SkipBlanks();
    }
    // Goes from the opening quote to just behind the closing one. A backslash takes the next
    // character with it, so \" does not end the text.
    void SkipText() {
        for (++_at; _at < _text.size() && _text[_at] != '"'; ++_at) {
            if (_text[_at] == '\\') ++_at;
        }
        ++_at;
    }
    // Passes one whole value by counting brackets: for {"a": [1]} the depth goes 1, 2, 1, 0. Texts
    // are passed as a whole, so brackets inside them do not count. After a text, `continue` goes
    // on to the loop's condition, which ends the loop if the text was the value itself.
    void SkipValue() {
        SkipBlanks();
        int depth = 0;
        do {
            const char c = Current();
            if (c == '"') {
                SkipText();
                continue;
            }
            if (c == '{' || c == '[') ++depth;
            if (c == '}' || c == ']') --depth;
            ++_at;
            if (depth == 0 && c != '}' && c != ']') {   // a number or a word
                while (_at < _text.size() && std::isalnum(static_cast<unsigned char>(_text[_at])) |
                                                 (_text[_at] == '.') | (_text[_at] == '-') | (_text[_at] == '+')) {
                    ++_at;
                }
            }
        } while (depth > 0 && _at < _text.size());
    }

    std::string_view _text;
    std::size_t _at = 0;
};

/// Where an object has a member for the second time: a reader would take one of them and drop the other.
std::optional<std::size_t> FindTwin(std::string_view text) {
    // One list of names for each object that is still open, so equal names in different objects do
    // not clash.
    std::vector<std::vector<std::string_view>> objects;
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (text[at] == '{') objects.emplace_back();
        if (text[at] == '}') objects.pop_back();
        if (text[at] != '"') continue;
        const std::size_t begin = ++at;
        while (text[at] != '"') at += text[at] == '\\' ? 2 : 1;
        // A text is a member's name only if a colon follows it. When nothing follows,
        // `find_first_not_of` gives npos, and the bound makes that the last character.
        if (text[std::min(text.find_first_not_of(" \t\r\n", at + 1), text.size() - 1)] != ':') continue;
        const std::string_view name = text.substr(begin, at - begin);
        auto& members = objects.back();
        if (std::find(members.begin(), members.end(), name) != members.end()) return begin;
        members.push_back(name);
    }
    return std::nullopt;
}

int LineAt(std::string_view text, std::size_t position) {
    return 1 + static_cast<int>(std::count(text.begin(), text.begin() + std::min(position, text.size()), '\n'));
}

std::string Shortened(std::string text) {
    constexpr std::size_t kShown = 60;
    if (text.size() > kShown) text = text.substr(0, kShown) + "...";
    return text;
}

// "ContentKind" becomes "content kind".
std::string InWords(std::string_view typeName) {
    std::string words;
    for (const char c : WithoutNamespace(typeName)) {
        if (std::isupper(static_cast<unsigned char>(c)) && !words.empty()) words += ' ';
        words += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    }
    return words;
}

}   // namespace

JsonReader::JsonReader(std::string_view text, std::string_view source, Origin origin)
    : _text(text), _source(source), _origin(origin) {
    try {
        _root = Json::parse(text);
    } catch (const Json::parse_error& error) {
        // "[json.exception.parse_error.101] parse error at line 3, column 5: what is wrong"
        std::string_view what = error.what();
        // Drops the library's own prefix up to the first ": ", as source and line are put in front
        // here.
        if (const auto end = what.find(": "); end != std::string_view::npos) what.remove_prefix(end + 2);
        // `byte` counts from 1; at 0, subtracting would wrap around and tell the last line.
        throw JsonError(std::string(source) + ":" + std::to_string(LineAt(text, error.byte ? error.byte - 1 : 0)) +
                        ": this is no valid JSON: " + std::string(what));
    }
    // The search for twins relies on brackets and quotes that match, so it must come after
    // parsing.
    if (!IsAuthored()) return;
    if (const auto twin = FindTwin(text)) {
        throw JsonError(std::string(source) + ":" + std::to_string(LineAt(text, *twin)) + ": \"" +
                        std::string(text.substr(*twin, text.find('"', *twin) - *twin)) + "\" stands twice");
    }
    if (auto* notes = ContentNotes::Current()) notes->FilesRead.emplace_back(source);
}

void JsonReader::CheckMembers(const Json& object, const std::vector<std::string_view>& known) {
    for (const auto& item : object.items()) {
        if (item.key() == "$type" || std::find(known.begin(), known.end(), item.key()) != known.end()) continue;
        // The step is never taken off again, because `Fail` throws. It makes the message tell the
        // line of the unknown member and not that of its object.
        _path.push_back({item.key(), 0});
        Fail("there is no such member" + Suggest(item.key(), known));
    }
}

// Finding the line walks the text from its start for each mention, so this is done only while
// somebody collects notes.
void JsonReader::Note(ContentKind kind, const std::string& name) const {
    auto* notes = ContentNotes::Current();
    if (notes && IsAuthored() && !name.empty())
        notes->Mentions.push_back({kind, Intern(name), Intern(_source), LineOfPath()});
}

// Stops at the first step that the text does not have, so a missing member is told with the line
// where the search for it ended.
int JsonReader::LineOfPath() const {
    Finder finder(_text);
    for (const Step& step : _path) {
        // A step without name data is an index; an empty member name still has data and counts as
        // a name.
        if (!(step.Name.data() ? finder.EnterMember(step.Name) : finder.EnterItem(step.Index))) break;
    }
    return LineAt(_text, finder.Position());
}

void JsonReader::Fail(const std::string& problem) const {
    // The record is told by its first member, which is its key in nearly all tables; the rest of the way leads from
    // there.
    std::string record, way;
    // For the path [2], cost and a record that begins with "id": "sword", the message reads "id
    // sword: cost: " and then the problem. With records inside records, the innermost one is told.
    const Json* node = &_root;
    for (const Step& step : _path) {
        if (step.Name.data()) {
            if (!way.empty()) way += '.';
            way += step.Name;
            // The missing name is already part of the way, so the message still tells it.
            if (!node->is_object() || !node->contains(step.Name)) break;
            node = &(*node)[std::string(step.Name)];
            continue;
        }
        way += "[" + std::to_string(step.Index) + "]";
        if (!node->is_array()) break;
        node = &(*node)[step.Index];
        const bool isLast = &step == &_path.back();
        if (!isLast && node->is_object() && !node->empty() && node->front().is_primitive()) {
            const std::string& key = node->begin().key();
            // If the key itself is at fault, its value cannot serve to tell the record, and the
            // index stays in the way.
            if (key == (&step)[1].Name) continue;
            record = key + " " + (node->front().is_string() ? node->front().get<std::string>() : node->front().dump()) +
                     ": ";
            way.clear();
        }
    }
    std::string message = std::string(_source) + ":" + std::to_string(LineOfPath()) + ": " + record;
    if (!way.empty()) message += way + ": ";
    throw JsonError(message + problem);
}

void JsonReader::FailExpected(std::string_view expected, const Json& found) const {
    Fail("must be " + std::string(expected) + ", not " + Shortened(TextOf(found, -1)));
}

std::string TextOf(const Json& document, int indent) {
    // A name with a broken character must not keep the whole save from being written.
    return document.dump(indent, ' ', false, Json::error_handler_t::replace);
}

namespace detail {

std::int64_t ReadEnumName(const JsonReader& reader, std::string_view text, const std::vector<EnumName>& names,
                          std::string_view typeName) {
    for (const EnumName& known : names) {
        if (known.Name == text) return known.Value;
    }
    // A number in quotes is what `WriteEnumName` leaves for a value without a name; it is read
    // back, but not from authored text.
    if (const auto number = ParseNumber<std::int64_t>(text); number && !reader.IsAuthored()) return *number;
    std::string problem = "unknown " + InWords(typeName) + " \"" + std::string(text) + "\"; use ";
    for (const EnumName& known : names) {
        problem += (&known == &names.front() ? "one of " : ", ") + std::string(known.Name);
    }
    reader.Fail(names.empty() ? problem + "its number" : problem);
}

// Fails in either case; if the number has a name, the message tells which one to write.
void RefuseNumber(const JsonReader& reader, std::int64_t value, const std::vector<EnumName>& names) {
    for (const EnumName& known : names) {
        if (known.Value == value) reader.Fail("write \"" + std::string(known.Name) + "\", not " + NumberText(value));
    }
    reader.Fail("must be a name, and none has the number " + NumberText(value));
}

std::string WriteEnumName(std::int64_t value, const std::vector<EnumName>& names) {
    for (const EnumName& known : names) {
        if (known.Value == value) return std::string(known.Name);
    }
    return NumberText(value);
}

std::int64_t ReadInteger(const JsonReader& reader, const Json& node, std::int64_t lowest, std::int64_t highest) {
    std::int64_t value = 0;
    // Above INT64_MAX, the conversion to a signed number would turn the value negative and the
    // message would be misleading.
    if (node.is_number_unsigned() && node.get<std::uint64_t>() > static_cast<std::uint64_t>(INT64_MAX)) {
        reader.FailExpected("a smaller number", node);
    } else if (node.is_number_integer()) {
        value = node.get<std::int64_t>();
    } else if (const double real = node.is_number() ? node.get<double>() : NAN;
               std::abs(real) < 9e15 && real == std::trunc(real)) {
        value = static_cast<std::int64_t>(real);
    } else {
        reader.FailExpected("a whole number", node);
    }
    // With limits 0 and 255, a 300 is refused as "must be from 0 to 255, not 300".
    if (value < lowest || value > highest) {
        reader.FailExpected("from " + std::to_string(lowest) + " to " + std::to_string(highest), node);
    }
    return value;
}

double ReadReal(const JsonReader& reader, const Json& node) {
    if (node.is_number()) return node.get<double>();
    if (node == "NaN") return NAN;
    if (node == "Infinity") return INFINITY;
    if (node == "-Infinity") return -INFINITY;
    reader.FailExpected("a number", node);
}

// JSON has no numbers for these, so they are written as the words that `ReadReal` knows. NaN is
// asked for first, since it is not greater than 0 and would come out as "-Infinity".
Json WriteReal(double value) {
    if (std::isfinite(value)) return Json(value);
    return Json(std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity");
}

}   // namespace detail
}   // namespace base
