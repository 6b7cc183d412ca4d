/*
 * Makes a folder with a name of its own in the system's temporary directory and removes it with
 * all its contents when the object dies.
 */
#pragma once
#include <stdlib.h>

#include <filesystem>
#include <stdexcept>

/// An empty folder that goes with the test.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "game-test-XXXXXX").string();
        // mkdtemp writes the final name over the six X, so it needs a writable string.
        if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder can be made at " + name);
        _path = name;
    }
    // A copy would remove the folder while the other still uses it.
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(_path); }

    const std::filesystem::path& Path() const { return _path; }
    std::filesystem::path operator/(const std::filesystem::path& inside) const { return _path / inside; }

private:
    std::filesystem::path _path;
};
