#pragma once
#include <optional>
#include <string>

#include "base/text/ConvertExtensions.h"

namespace platform {

/// The numbers of an RSA key, each with its highest byte first. A public key has only the first two.
struct RSAParameters {
    std::optional<base::Bytes> Modulus, Exponent, P, Q, DP, DQ, InverseQ, D;
};

class RSAExtensions {
public:
    /// Replaces the key by that of a text of the form RSAKeyValue. Raises an error for another one, for broken XML or
    /// Base64, and leaves the key as it was.
    static void FromXmlStringExtension(RSAParameters& rsa, const std::string& xmlString);
};

}   // namespace platform
