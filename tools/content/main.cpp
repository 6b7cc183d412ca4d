// Reads everything in content/ and names each broken file and reference.
#include <iostream>

#include "app/Modules.h"
#include "platform/assets/ContentPaths.h"

int main() try {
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
