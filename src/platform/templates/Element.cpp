/*
 * Parses XML text into a tree of elements that know their lines. ParseXml makes a Parser, whose
 * constructor does all the work: pugixml loads the text, then Read walks the nodes and copies
 * names and values. The result therefore needs neither the document nor the text afterwards. At
 * turns offsets into lines, both for the tree and for errors.
 */
#include "platform/templates/Element.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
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
            // Jumps over the value to its closing quotation mark, so that the next search does not
            // find a name inside it. The mark that opened the value is the one searched for, as
            // the other kind may stand within.
            offset = _text.find_first_of("\"'", offset);
            offset = _text.find(_text[offset], offset + 1);
        }
        for (const auto& child : node.children()) {
            // Comments are passed over. By default pugixml drops text made of blanks alone, so
            // indentation does not lead to the error below.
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

}   // namespace

const AuthoredText* Element::Find(std::string_view name) const noexcept {
    const auto found =
        std::find_if(Attributes.begin(), Attributes.end(), [&](const auto& one) { return one.Name == name; });
    return found == Attributes.end() ? nullptr : &*found;
}

Element ParseXml(const std::string& text, const std::string& shown) { return Parser(text, shown).Root; }

}   // namespace platform
