/*
 * Fills the members of a template's components from its elements and connects them with the
 * objects they name. ReadMembers finds the binding for each attribute and child element; the
 * binding reads the value or comes back to Refer if it names an object. Such references wait in a
 * list, because their object may be made later. ResolveReferences works them off and must be
 * called after all objects have gone through AddObject. Split and ParseNumbers cut up the texts of
 * lists and vectors.
 */
#include "platform/templates/Filling.h"

#include <fmt/format.h>

#include "base/Text.h"
#include "base/TypeName.h"

namespace platform {

void Filling::FailExpected(const AuthoredText& text, std::string_view expected) {
    text.Place.Fail(fmt::format("{} is \"{}\"; expected {}", text.Name, text.Text, expected));
}

void Filling::ReadMembers(const Element& element, std::span<const MemberBinding> members, void* object,
                          std::span<const std::string_view> others) {
    // The suggestion draws on `others` as well, since an author may have misspelt one of those.
    const auto find = [&](const std::string& name, const TextPlace& place) -> const MemberBinding& {
        for (const MemberBinding& member : members) {
            if (member.Name == name) return member;
        }
        std::vector<std::string_view> known(others.begin(), others.end());
        for (const MemberBinding& member : members) known.push_back(member.Name);
        place.Fail(fmt::format("<{}> has no \"{}\"{}", element.Name, name, Suggest(name, known)));
    };
    for (const AuthoredText& text : element.Attributes) {
        // Child elements have no such exception: each must name a member.
        if (std::find(others.begin(), others.end(), text.Name) != others.end()) continue;
        find(text.Name, text.Place).ReadText(*this, text, object);
    }
    for (const Element& child : element.Children) find(child.Name, child.Place).ReadElement(*this, child, object);
}

void Filling::Refer(const AuthoredText& text, std::function<std::string_view(SceneObject&)> take) {
    // Current is noted now, because it may be another object by the time the reference is
    // resolved. An empty text records nothing, so the handle stays as it was.
    if (!text.Text.empty()) _references.push_back({text, Current, std::move(take)});
}

// Only the first part of a path is looked up among the template's objects: "Box/Lid/Knob" finds
// Box here and leaves "Lid/Knob" to its Find. Two objects may share a name as long as no reference
// begins with it.
SceneObject& Filling::FindObject(const AuthoredText& path) const {
    const std::string_view text = path.Text;
    const std::size_t slash = text.find('/');
    const std::string_view name = text.substr(0, slash);
    SceneObject* found = nullptr;
    for (SceneObject* object : _objects) {
        if (object->Name() != name) continue;
        if (found)
            path.Place.Fail(fmt::format("{} means \"{}\", and two objects are called so; rename one", path.Name, name));
        found = object;
    }
    if (!found) {
        std::vector<std::string_view> known;
        for (const SceneObject* object : _objects) known.push_back(object->Name());
        path.Place.Fail(
            fmt::format("{} means \"{}\", which this template does not hold{}", path.Name, name, Suggest(name, known)));
    }
    if (slash == text.npos) return *found;
    SceneObject* inner = found->Find(text.substr(slash + 1));
    if (!inner) path.Place.Fail(fmt::format("{} means \"{}\", but \"{}\" holds no such object", path.Name, text, name));
    return *inner;
}

void Filling::ResolveReferences() {
    for (const Reference& reference : _references) {
        SceneObject& object = reference.Text.Text == "." ? *reference.From : FindObject(reference.Text);
        const std::string_view missing = reference.Take(object);
        if (missing.empty()) continue;
        reference.Text.Place.Fail(fmt::format("{} means \"{}\", which has no {}", reference.Text.Name, object.Name(),
                                              base::WithoutNamespace(missing)));
    }
    _references.clear();
}

// "a, b c, d" gives "a", "b c" and "d", while "b c" alone gives two words. Items that are empty or
// all blanks are dropped. Each word keeps the name and place of the whole text for errors.
std::vector<AuthoredText> Split(const AuthoredText& text) {
    // Items with blanks in them are told apart by commas.
    const bool byComma = text.Text.find(',') != std::string::npos;
    std::vector<AuthoredText> words;
    std::string_view rest = text.Text;
    while (!rest.empty()) {
        const std::size_t end = std::min(rest.find_first_of(byComma ? "," : " \t\n"), rest.size());
        std::string_view word = rest.substr(0, end);
        // Takes the separator away too. Behind the last word there is none, hence the limit.
        rest.remove_prefix(std::min(end + 1, rest.size()));
        while (!word.empty() && std::isspace(static_cast<unsigned char>(word.front()))) word.remove_prefix(1);
        while (!word.empty() && std::isspace(static_cast<unsigned char>(word.back()))) word.remove_suffix(1);
        if (!word.empty()) words.push_back({text.Name, std::string(word), text.Place});
    }
    return words;
}

// Blanks and commas separate alike, so "1, 2" gives 2, and an empty text gives 0. Numbers before a
// wrong one have already been written, so after -1 the contents of `into` mean nothing.
int ParseNumbers(std::string_view text, std::span<float> into) noexcept {
    std::size_t count = 0;
    for (;;) {
        while (!text.empty() && (text[0] == ' ' || text[0] == ',')) text.remove_prefix(1);
        if (text.empty()) return static_cast<int>(count);
        const std::size_t end = std::min(text.find_first_of(" ,"), text.size());
        const auto number = base::ParseNumber<float>(text.substr(0, end));
        if (!number || count == into.size()) return -1;
        into[count++] = *number;
        text.remove_prefix(end);
    }
}

}   // namespace platform
