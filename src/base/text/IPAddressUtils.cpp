/*
 * Lets the system's network functions turn addresses into text and back, and finds this machine's
 * IPv4 address by its host name.
 */
#include "base/text/IPAddressUtils.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <unistd.h>

#include <memory>
#include <stdexcept>

namespace base {

std::optional<IPAddress> IPAddress::Parse(std::string_view text) {
    // `inet_pton` reads up to a terminating zero, which a view need not have.
    const std::string name(text);
    IPAddress address;
    // An IPv4 address leaves the last twelve octets zero, which the comparison of all sixteen
    // relies on.
    if (::inet_pton(AF_INET, name.c_str(), address.Octets.data()) == 1) return address;
    address.IsV6 = true;
    if (::inet_pton(AF_INET6, name.c_str(), address.Octets.data()) == 1) return address;
    return std::nullopt;
}

std::string IPAddress::ToText() const {
    char text[INET6_ADDRSTRLEN];
    return ::inet_ntop(IsV6 ? AF_INET6 : AF_INET, Octets.data(), text, sizeof text);
}

std::uint32_t IPAddressUtils::GetLocalIPAddress() {
    char name[256] = {};
    ::gethostname(name, sizeof name - 1);
    addrinfo* found = nullptr;
    if (const int error = ::getaddrinfo(name, nullptr, nullptr, &found))
        throw std::runtime_error("Cannot find the address of this machine, " + std::string(name) + ": " +
                                 ::gai_strerror(error));
    // Frees the whole list on both ways out; the loop only walks through it.
    const std::unique_ptr<addrinfo, decltype(&::freeaddrinfo)> addresses(found, ::freeaddrinfo);
    for (const addrinfo* entry = found; entry; entry = entry->ai_next)
        if (entry->ai_family == AF_INET)
            return ntohl(reinterpret_cast<const sockaddr_in*>(entry->ai_addr)->sin_addr.s_addr);
    return 0;
}

}   // namespace base
