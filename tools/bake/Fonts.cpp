/*
 * Bakes the installed typefaces: one work for each name, which looks for the file in the system's
 * font folders when it runs and stores its bytes under the name asked for.
 */
#include <filesystem>
#include <stdexcept>

#include "Kinds.h"
#include "platform/assets/BakedFile.h"
#include "platform/assets/TextLines.h"
#include "platform/ui/Fonts.h"

namespace {

/// Font packages have folders of their own there.
std::filesystem::path FindInstalled(std::string name) {
    // The first match wins. A missing folder is skipped, since the iterator would throw on it.
    for (const char* root : {"/usr/share/fonts", "/usr/local/share/fonts"}) {
        if (!std::filesystem::exists(root)) continue;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root))
            if (entry.path().filename() == name) return entry.path();
    }
    const std::size_t black = name.find("Black");   // newer packages have none
    // "Some-Black.ttf" is sought again as "Some-Bold.ttf". Each call has one "Black" less, so the
    // search ends, at the latest with the error.
    if (black != name.npos) return FindInstalled(name.replace(black, 5, "Bold"));
    throw std::runtime_error("The typeface " + name +
                             " is not installed; tools/packages.txt names the packages with the fonts.");
}

}   // namespace

std::vector<bake::Work> bake::Fonts(const platform::ContentPaths& paths) {
    std::vector<Work> works;
    for (const std::string_view face : platform::kBakedFonts) {
        const std::string name(face);
        works.push_back({name, platform::kBakedFontVersion, [paths, name] {
                             const auto file = FindInstalled(std::filesystem::path(name).filename());
                             // No sources are listed, as the typeface comes from outside the
                             // content folder.
                             platform::BakedFile(platform::kBakedFontVersion, {},
                                                 platform::ReadWholeFile(file, file.string()), paths)
                                 .Save(paths, name);
                         }});
    }
    return works;
}
