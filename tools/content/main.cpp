// Reads everything in content/ and names each broken file and reference.
//     content                  what is there
//     content damage 200 [7]   damages 200 files one at a time and tells which of it the check misses; 7 is the seed
#include <iostream>

#include "Damage.h"
#include "app/Modules.h"
#include "engine/Host.h"
#include "engine/text/StringExt.h"
#include "engine/text/TextManager.h"
#include "platform/assets/ContentPaths.h"

/// In words that are content, too: raises when they are among the faults.
static std::string SumUp(const platform::ContentPaths& paths, std::size_t faults) {
    engine::Host host(paths, {}, "en");   // nothing is kept
    host.Services->Get<engine::SceneSingletons>().Get<engine::TextManager>();
    const std::string count = std::to_string(faults);
    const std::string words = engine::StringExt::Translate(faults == 0 ? "CONTENT_WHOLE" : "CONTENT_FAULTS");
    return engine::StringExt::SetMessageArgs(words, {&count, 1});
}

int main(int count, char** words) try {
    if (count > 2 && std::string_view(words[1]) == "damage")
        return DamageContent(std::stoi(words[2]), count > 3 ? static_cast<std::uint32_t>(std::stoul(words[3])) : 1);
    const auto paths = platform::ContentPaths::Find();
    const auto faults = app::FindContentFaults(
        paths, [](std::string_view what) { std::cout << "Reading " << what << " ..." << std::endl; });
    for (const std::string& fault : faults) std::cout << fault << "\n";
    std::cout << SumUp(paths, faults.size()) << "\n";
    return faults.empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
