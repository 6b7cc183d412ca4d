#pragma once
#include <string>
#include <string_view>

#include "base/Collections.h"

namespace base {

class TextManagerUtils {
public:
    /// Fills the table anew from every element `<word id="..." text="..."/>`, at any depth. A later text of an id
    /// replaces an earlier one; an empty text is passed over. Raises when the document is no XML or a word has no id;
    /// the table then stays as it was.
    static void ParseXML(std::string_view xmlContent, ZKDictionary<std::string, std::string>& textTable);
};

}   // namespace base
