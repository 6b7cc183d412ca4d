/*
 * Reads an XML text into a property tree, collects its words by recursion into a new table, and
 * hands that over at the end.
 */
#include "base/text/TextManagerUtils.h"

#include <boost/property_tree/xml_parser.hpp>
#include <sstream>
#include <stdexcept>

#include "base/text/StringExtensions.h"

namespace base {
namespace {

using Node = boost::property_tree::ptree;

void ReadWords(const Node& parent, ZKDictionary<std::string, std::string>& table) {
    for (const auto& [name, node] : parent) {
        const auto text = node.get_optional<std::string>("<xmlattr>.text");
        // The text is looked at before the id, so a word without a text is passed over even if it
        // has no id either.
        if (name == "word" && !IsNullOrEmpty(text)) {
            const auto id = node.get_optional<std::string>("<xmlattr>.id");
            if (!id) throw std::runtime_error("Text table: the word \"" + *text + "\" has no id");
            table.Set(*id, *text);
        }
        // Goes into every node, words included; an outer word is stored before those inside it.
        ReadWords(node, table);
    }
}

}   // namespace

void TextManagerUtils::ParseXML(std::string_view xmlContent, ZKDictionary<std::string, std::string>& textTable) {
    std::istringstream content{std::string(xmlContent)};
    Node document;
    try {
        boost::property_tree::read_xml(content, document);
    } catch (const boost::property_tree::xml_parser_error& error) {   // it would name a file that it does not know
        throw std::runtime_error("line " + std::to_string(error.line()) + ": " + error.message());
    }
    // Filled apart from the caller's table, which is replaced only once nothing can fail on a word
    // any more.
    ZKDictionary<std::string, std::string> read;
    ReadWords(document, read);
    textTable = std::move(read);
}

}   // namespace base
