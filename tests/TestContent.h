#pragma once
#include <fstream>
#include <string>

#include "TemporaryFolder.h"
#include "platform/assets/ContentPaths.h"

/// The game's real content with some files of a test's or a tool's own among it.
class TestContent {
public:
    TestContent() : _paths(platform::ContentPaths::Find()) { Add(std::exchange(_paths.Content, _folder / "content")); }

    /// Everything in a folder that is built like content/.
    void Add(const std::filesystem::path& folder) const {
        std::filesystem::create_directories(_paths.Content);
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            const auto here = _paths.Content / entry.path().lexically_relative(folder);
            if (entry.is_directory()) std::filesystem::create_directories(here);
            else std::filesystem::create_symlink(entry.path(), here);
        }
    }
    void Write(const std::string& name, std::string_view text) const {
        std::filesystem::create_directories((_paths.Content / name).parent_path());
        std::filesystem::remove(_paths.Content / name);   // else it would write into the game's own file
        std::ofstream(_paths.Content / name) << text;
    }
    const platform::ContentPaths& Paths() const { return _paths; }
    std::filesystem::path Preferences() const { return _folder / "preferences"; }

private:
    TemporaryFolder _folder;
    platform::ContentPaths _paths;
};
