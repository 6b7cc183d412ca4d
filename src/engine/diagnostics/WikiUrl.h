#pragma once
#include <string>
#include <string_view>

namespace engine {

/// Where a tool's help stands.
struct WikiUrl {
    std::string Url;
};

/// A page of the studio's wiki; `server` is the address in front, "https://wiki:8090".
struct WikiUrlIT : WikiUrl {
    WikiUrlIT(std::string_view server, int pageId, std::string_view anchor = {})
        : WikiUrl{std::string(server) + "/page?id=" + std::to_string(pageId)} {
        if (!anchor.empty()) Url.append("#").append(anchor);
    }
};

}   // namespace engine
