#pragma once
#include <fstream>
#include <string>

#include "TemporaryFolder.h"
#include "platform/assets/ContentPaths.h"
#include "platform/assets/TextLines.h"

/// The game's real content with some files of a test's or a tool's own among it.
class TestContent {
public:
    explicit TestContent(std::initializer_list<std::pair<std::string, std::string>> constants = {})
        : _paths(platform::ContentPaths::Find()) {
        Add(std::exchange(_paths.Content, _folder / "content"));
        for (const auto& [name, value] : constants) SetConstant(name, value);
    }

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
    /// One of the game's single numbers. A test that counts on it sets it, since players may get another one any day.
    void SetConstant(const std::string& name, const std::string& value) const {
        const std::string table = "balance/BalanceConstant.json", row = "\"" + name + "\", \"Value\": \"";
        auto text = platform::ReadWholeFile(_paths.Content / table, table);
        const auto at = text.find(row);
        Write(table, text.replace(at, text.find("\"}", at) - at, row + value));
    }
    const platform::ContentPaths& Paths() const { return _paths; }
    std::filesystem::path Preferences() const { return _folder / "preferences"; }

private:
    TemporaryFolder _folder;
    platform::ContentPaths _paths;
};
