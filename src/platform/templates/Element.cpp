#include "platform/templates/Element.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <numeric>
#include <pugixml.hpp>

namespace platform {
namespace {

class Parser {
public:
    Parser(const std::string& text, const std::string& shown)
        : _text(text), _file(std::make_shared<std::string>(shown)) {
        pugi::xml_document document;
        const auto result = document.load_buffer(text.data(), text.size());
        if (!result)
            At(static_cast<std::size_t>(result.offset))
                .Fail(fmt::format("this is no valid XML: {}", result.description()));
        if (!document.document_element()) At(0).Fail("the file is empty; expected an element");
        Root = Read(document.document_element());
    }
    Element Root;

private:
    TextPlace At(std::size_t offset) const {
        const auto end = _text.begin() + static_cast<std::ptrdiff_t>(std::min(offset, _text.size()));
        return {_file, 1 + static_cast<int>(std::count(_text.begin(), end, '\n'))};
    }

    Element Read(const pugi::xml_node& node) {
        auto offset = static_cast<std::size_t>(node.offset_debug());
        Element element{node.name(), At(offset), {}, {}};
        for (const auto& attribute : node.attributes()) {
            // The parser keeps no places of attributes, but they follow each other in the text.
            offset = _text.find(attribute.name(), offset + 1);
            element.Attributes.push_back({attribute.name(), attribute.value(), At(offset)});
            offset = _text.find_first_of("\"'", offset);
            offset = _text.find(_text[offset], offset + 1);
        }
        for (const auto& child : node.children()) {
            if (child.type() == pugi::node_element) element.Children.push_back(Read(child));
            else if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata) {
                At(static_cast<std::size_t>(child.offset_debug()))
                    .Fail(fmt::format("text stands between the elements of <{}>; write it as an attribute",
                                      element.Name));
            }
        }
        return element;
    }

    const std::string& _text;
    std::shared_ptr<const std::string> _file;
};

/// How many letters have to be changed, added or dropped.
std::size_t Distance(std::string_view a, std::string_view b) {
    std::vector<std::size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), std::size_t{0});
    for (std::size_t i = 0; i < a.size(); ++i) {
        std::size_t diagonal = std::exchange(row[0], i + 1);
        for (std::size_t j = 0; j < b.size(); ++j) {
            const std::size_t changed = diagonal + (std::tolower(a[i]) != std::tolower(b[j]));
            diagonal = row[j + 1];
            row[j + 1] = std::min({changed, row[j] + 1, row[j + 1] + 1});
        }
    }
    return row.back();
}

}   // namespace

const AuthoredText* Element::Find(std::string_view name) const noexcept {
    const auto found =
        std::find_if(Attributes.begin(), Attributes.end(), [&](const auto& one) { return one.Name == name; });
    return found == Attributes.end() ? nullptr : &*found;
}

Element ParseXml(const std::string& text, const std::string& shown) { return Parser(text, shown).Root; }

std::string Suggest(std::string_view wrong, const std::vector<std::string_view>& known) {
    const auto distance = [&](std::string_view name) { return Distance(wrong, name); };
    const auto best =
        std::min_element(known.begin(), known.end(), [&](auto a, auto b) { return distance(a) < distance(b); });
    if (best != known.end() && distance(*best) <= 1 + wrong.size() / 4)
        return fmt::format("; do you mean \"{}\"?", *best);
    if (known.empty() || known.size() > 24) return {};
    return fmt::format("; there are: {}", fmt::join(known, ", "));
}

}   // namespace platform
