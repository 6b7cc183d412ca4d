// Draws a part of the game to a picture, without a window: view template ui/Kit 1080 2340 --to kit.png
#include <fmt/format.h>

#include "Kinds.h"

namespace {

constexpr view::Kind kKinds[] = {
    {"template", "NAME [WIDTH HEIGHT]   a view of content/templates, as on a screen of that size", view::DrawTemplate},
};

int Help() {
    fmt::print("view KIND ... [--to FILE.png]\n\n");
    for (const view::Kind& kind : kKinds) fmt::print("  {} {}\n", kind.Name, kind.Usage);
    return 2;
}

}   // namespace

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    std::string file = "view.png";
    if (const auto to = std::find(words.begin(), words.end(), "--to"); to != words.end()) {
        if (to + 1 == words.end()) return Help();
        file = *(to + 1);
        words.erase(to, to + 2);
    }
    if (words.size() < 2) return Help();
    const auto* kind = std::find_if(std::begin(kKinds), std::end(kKinds), [&](auto& one) { return one.Name == words[0]; });
    if (kind == std::end(kKinds)) return Help();
    try {
        platform::SavePng(kind->Draw(view::Words(words).subspan(1)), file);
        fmt::print("{}\n", file);
        return 0;
    } catch (const std::exception& fault) {
        fmt::print(stderr, "{}\n", fault.what());
        return 1;
    }
}
