#include "base/storage/FileUtils.h"

#include <fmt/format.h>
#include <fnmatch.h>

#include <stdexcept>

namespace base {
namespace fs = std::filesystem;

fs::path FileUtils::ApplicationPath() { return fs::read_symlink("/proc/self/exe"); }
fs::path FileUtils::ApplicationFolderName() { return ApplicationPath().parent_path(); }

fs::path FileUtils::CreateFolder(const Path& rootPath, std::string_view partOfPathToFolder) {
    const Path folder = rootPath / partOfPathToFolder;
    fs::create_directories(folder);
    return folder;
}

fs::path FileUtils::CreateFilePath(const Path& rootPath, std::string_view filename, std::string_view fileExtension) {
    const bool isLog = fileExtension == LogfileExtension;
    const Path folder = CreateFolder(rootPath, isLog ? DefaultLogsFolderName : DefaultCrashLogsFolderName);
    return GeneratePathWithPostfix(folder, filename, fileExtension);
}

fs::path FileUtils::CreateLogfilePath(std::string_view filename) {
    return CreateLogfilePath(ApplicationFolderName(), filename);
}
fs::path FileUtils::CreateLogfilePath(const Path& rootPath, std::string_view filename) {
    return CreateFilePath(rootPath, filename, LogfileExtension);
}
fs::path FileUtils::CreateCrashLogfilePath(const Path& rootPath, std::string_view filename) {
    return CreateFilePath(rootPath, filename, CrashLogfileExtension);
}

fs::path FileUtils::GeneratePathWithPostfix(const Path& folder, std::string_view name, std::string_view extension,
                                            int postfix) {
    return folder / fmt::format("{}{}{}", name, postfix ? "_" + std::to_string(postfix) : "", extension);
}

fs::path FileUtils::GeneratePath(const Path& folder, std::string_view name, std::string_view extension,
                                 int maxCreationAttempts) {
    for (int postfix = 0; postfix < maxCreationAttempts; ++postfix) {
        Path path = GeneratePathWithPostfix(folder, name, extension, postfix);
        if (!fs::exists(path)) return path;
    }
    throw std::runtime_error(
        fmt::format("counter={}; and last fileName exist in '{}'", maxCreationAttempts + 1,
                    GeneratePathWithPostfix(folder, name, extension, maxCreationAttempts).string()));
}

std::string FileUtils::NameOfTime(DateTime time) {
    const auto t = time.Split();
    return fmt::format("{:04}-{:02}-{:02} {:02}.{:02}.{:02} {:03}", t.Year, t.Month, t.Day, t.Hour, t.Minute, t.Second,
                       time.Ticks / 10'000 % 1000);
}

std::vector<fs::path> FileUtils::GetFiles(const Path& folder, const std::string& searchPattern) {
    std::vector<Path> files;
    for (const auto& entry : fs::directory_iterator(folder)) {
        const bool fits = fnmatch(searchPattern.c_str(), entry.path().filename().c_str(), 0) == 0;
        if (fits && !entry.is_directory()) files.push_back(entry.path());
    }
    return files;
}

std::vector<fs::path> FileUtils::GetAllDirectories(const Path& folder) {
    std::vector<Path> folders;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_directory()) folders.push_back(entry.path());
    return folders;
}

}   // namespace base
