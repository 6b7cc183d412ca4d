// Reads everything in content/ and names each broken file and reference.
//     content                  what is there
//     content damage 200 [7]   damages 200 files one at a time and tells which of it the check misses; 7 is the seed
#include <iostream>

#include "Damage.h"
#include "app/Modules.h"
#include "base/log/CrashReporter.h"
#include "platform/assets/ContentPaths.h"

int main(int count, char** words) try {
    const base::CrashReporter reporter(base::CrashReporter::Settings::BesideProgram());
    if (count > 2 && std::string_view(words[1]) == "damage")
        return DamageContent(std::stoi(words[2]), count > 3 ? static_cast<std::uint32_t>(std::stoul(words[3])) : 1);
    const auto faults = app::FindContentFaults(platform::ContentPaths::Find(), [](std::string_view what) {
        std::cout << "Reading " << what << " ..." << std::endl;
    });
    for (const std::string& fault : faults) std::cout << fault << "\n";
    if (faults.empty()) std::cout << "Everything is there.\n";
    else std::cout << "Faults: " << faults.size() << "\n";
    return faults.empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
