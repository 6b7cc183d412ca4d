/*
 * Turns the XML text of an RSA key into numbers made of bytes. The root is checked first, then the
 * child elements are decoded from Base64 into a local key. That key takes the place of the
 * caller's at the very end.
 */
#include "platform/settings/RSAParameters.h"

#include <pugixml.hpp>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace platform {

void RSAExtensions::FromXmlStringExtension(RSAParameters& rsa, const std::string& xmlString) {
    pugi::xml_document document;
    if (const auto result = document.load_buffer(xmlString.data(), xmlString.size()); !result)
        throw std::invalid_argument(std::string("An RSA key is no valid XML: ") + result.description());
    const pugi::xml_node root = document.document_element();
    if (std::string_view(root.name()) != "RSAKeyValue") throw std::invalid_argument("Invalid XML RSA key.");

    RSAParameters key;
    const struct {
        std::string_view Name;
        std::optional<base::Bytes>& Number;
    } numbers[] = {{"Modulus", key.Modulus}, {"Exponent", key.Exponent}, {"P", key.P}, {"Q", key.Q}, {"DP", key.DP},
                   {"DQ", key.DQ},           {"InverseQ", key.InverseQ}, {"D", key.D}};
    // Unknown elements are passed over, an empty one leaves its number unset, and of two with the
    // same name the last counts. "AQAB" becomes the bytes 1, 0, 1.
    for (const pugi::xml_node node : root.children()) {
        for (const auto& number : numbers) {
            if (number.Name != node.name()) continue;
            const std::string_view text = node.text().get();
            number.Number = text.empty() ? std::nullopt : std::optional(base::ToBytesFromBase64(text));
        }
    }
    // Replaces the old key as a whole, so numbers that the text lacks end up unset.
    rsa = std::move(key);
}

}   // namespace platform
