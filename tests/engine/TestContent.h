/*
 * Lays out a temporary content tree in which folders are made anew and files are links to the real
 * ones, with a preferences path beside it that stays the same for the object's whole life.
 */
#pragma once
#include <fstream>
#include <string>

#include "TemporaryFolder.h"
#include "platform/assets/ContentPaths.h"

/// The game's real content with some files of a test's own among it.
class TestContent {
public:
    TestContent() : _paths(platform::ContentPaths::Find()) {
        namespace fs = std::filesystem;
        const fs::path real = std::exchange(_paths.Content, _folder / "content");
        fs::create_directory(_paths.Content);
        // A folder comes before its entries here, so the place for each link already exists.
        for (const auto& entry : fs::recursive_directory_iterator(real)) {
            const fs::path here = _paths.Content / entry.path().lexically_relative(real);
            if (entry.is_directory()) fs::create_directory(here);
            else fs::create_symlink(entry.path(), here);
        }
    }
    void Write(const std::string& name, std::string_view text) const {
        // Parent folders are made first because ofstream makes none.
        std::filesystem::create_directories((_paths.Content / name).parent_path());
        std::ofstream(_paths.Content / name) << text;
    }
    const platform::ContentPaths& Paths() const { return _paths; }
    std::filesystem::path Preferences() const { return _folder / "preferences"; }

private:
    TemporaryFolder _folder;
    platform::ContentPaths _paths;
};
