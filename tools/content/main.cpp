// Reads everything in content/ and names each broken file and reference.
#include <iostream>

#include "app/Modules.h"
#include "platform/assets/ContentPaths.h"

int main() try {
    const auto faults = app::FindContentFaults(platform::ContentPaths::Find(), [](std::string_view what) {
        std::cout << "Reading " << what << " ..." << std::endl;
    });
    for (const std::string& fault : faults) std::cout << fault << "\n";
    std::cout << (faults.empty() ? "Everything is there." : std::to_string(faults.size()) + " faults.") << "\n";
    return faults.empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
