/*
 * Reads a table of texts from XML: a walker visits the whole document and collects the `word`
 * elements by id.
 */
#include "core/common/TextManagerUtils.h"

#include <pugixml.hpp>
#include <stdexcept>

namespace core {

void TextManagerUtils::ParseXML(std::string_view xmlContent, ZKDictionary<std::string, std::string>& textTable) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(xmlContent.data(), xmlContent.size());
    if (!result)
        throw std::runtime_error("Text table: " + std::string(result.description()) + " at byte " +
                                 std::to_string(result.offset));

    // Filled apart from the caller's table, so that an exception leaves the old texts as they
    // were; success replaces them all.
    ZKDictionary<std::string, std::string> read;
    struct Words : pugi::xml_tree_walker {
        explicit Words(ZKDictionary<std::string, std::string>& table) : Table(table) {}
        bool for_each(pugi::xml_node& node) override {
            const std::string text = node.attribute("text").value();
            // True continues the walk. Words without text are skipped before the id check, so they
            // may lack an id.
            if (std::string_view(node.name()) != "word" || text.empty()) return true;
            if (!node.attribute("id")) throw std::runtime_error("Text table: the word \"" + text + "\" has no id");
            Table.Set(node.attribute("id").value(), text);
            return true;
        }
        ZKDictionary<std::string, std::string>& Table;
    } words(read);
    document.traverse(words);
    textTable = std::move(read);
}

}   // namespace core
