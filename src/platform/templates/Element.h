#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Text.h"
#include "platform/assets/TextLines.h"

namespace platform {

/// What an author wrote between two quotation marks, and where.
struct AuthoredText {
    std::string Name, Text;
    TextPlace Place;
};

/// An XML element whose parts remember their lines.
struct Element {
    std::string Name;
    TextPlace Place;
    std::vector<AuthoredText> Attributes;
    std::vector<Element> Children;

    const AuthoredText* Find(std::string_view name) const noexcept;
};

/// `shown` is the name for error texts.
Element ParseXml(const std::string& text, const std::string& shown);

using base::Suggest;

}   // namespace platform
