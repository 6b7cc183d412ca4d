#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace base {

struct IPAddress {
    bool IsV6 = false;
    std::array<std::uint8_t, 16> Octets{};   // an IPv4 address fills the first four

    /// Nothing when the text is no address.
    static std::optional<IPAddress> Parse(std::string_view text);
    std::string ToText() const;
    bool operator==(const IPAddress&) const = default;
};

class IPAddressUtils {
public:
    static bool IsNone(const IPAddress& address) { return IsBroadcast(address); }
    static bool IsIPv6None(const IPAddress& address) { return IsIPv6Any(address); }
    static bool IsAny(const IPAddress& address) { return address == IPAddress{}; }
    static bool IsIPv6Any(const IPAddress& address) { return address == IPAddress{true, {}}; }
    static bool IsLoopback(const IPAddress& address) { return address == IPAddress{false, {127, 0, 0, 1}}; }
    static bool IsIPv6Loopback(const IPAddress& address) {
        return address == IPAddress{true, {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1}};
    }
    static bool IsBroadcast(const IPAddress& address) { return address == IPAddress{false, {255, 255, 255, 255}}; }
    static bool IsNullOrNone(const std::optional<IPAddress>& address) { return !address || IsNone(*address); }

    /// The first IPv4 address under this machine's own name, its first octet in the highest byte; 0 when it has none.
    static std::uint32_t GetLocalIPAddress();
};

}   // namespace base
