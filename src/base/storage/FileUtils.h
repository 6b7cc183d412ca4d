#pragma once
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "base/Clock.h"

namespace base {

/// Where logs and reports go, and how they are named.
class FileUtils {
    using Path = std::filesystem::path;

public:
    static constexpr std::string_view DefaultCrashLogsFolderName = "Crashes";
    static constexpr std::string_view DefaultLogsFolderName = "Logs";
    static constexpr std::string_view CrashLogfileExtension = ".log";
    static constexpr std::string_view LogfileExtension = ".txt";

    /// The file of this program, and its folder.
    static Path ApplicationPath();
    static Path ApplicationFolderName();

    // These make the folder when there is none.
    static Path CreateFolder(const Path& rootPath, std::string_view partOfPathToFolder);
    /// In the folder of logs or, with another extension than theirs, of crashes.
    static Path CreateFilePath(const Path& rootPath, std::string_view filename, std::string_view fileExtension);
    static Path CreateLogfilePath(std::string_view filename);   // beside this program
    static Path CreateLogfilePath(const Path& rootPath, std::string_view filename);
    static Path CreateCrashLogfilePath(const Path& rootPath, std::string_view filename);

    /// "name.log"; with a postfix, "name_1.log".
    static Path GeneratePathWithPostfix(const Path& folder, std::string_view name, std::string_view extension,
                                        int postfix = 0);
    /// The first of these that is free. Raises an error when none is.
    static Path GeneratePath(const Path& folder, std::string_view name, std::string_view extension,
                             int maxCreationAttempts);
    /// "2025-03-07 14.05.09 123": sorts by time, and every system takes it as a name.
    static std::string NameOfTime(DateTime time);

    /// The files directly in the folder whose names match, with "*" and "?".
    static std::vector<Path> GetFiles(const Path& folder, const std::string& searchPattern = "*");
    /// The folders below it, at any depth.
    static std::vector<Path> GetAllDirectories(const Path& folder);
};

}   // namespace base
