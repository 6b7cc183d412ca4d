#pragma once
#include <set>

#include "platform/assets/ContentPaths.h"
#include "platform/figures/FigureSource.h"

namespace platform {

/// Reads figures, rooms and the models of pictures from their text in content/. A name is a file's, and may name a form
/// of it: "Knight", "SkeletonWarrior elite", "cards/FireBall". Faults are ContentErrors.
class FigureReader {
public:
    explicit FigureReader(ContentPaths paths) : _paths(std::move(paths)) {}

    FigureSource Read(std::string_view name);

    /// The same for a text that is in no file.
    FigureSource ReadText(std::string shown, std::string text);

    const ContentPaths& Paths() const noexcept { return _paths; }

    /// Files read so far, relative to content/: what a result built from them depends on.
    const std::set<std::string>& FilesRead() const noexcept { return _filesRead; }

private:
    void ReadFile(FigureSource& source, std::string_view file, std::string_view form, const TextPlace& user);
    void ReadLines(FigureSource& source, TextLines& lines, std::string_view form);

    ContentPaths _paths;
    std::set<std::string> _filesRead;
    int _depth = 0;
};

/// A figure's text, relative to content/; empty if there is none of that name.
std::string FigureFile(const ContentPaths& paths, std::string_view name);

/// Every figure that can be drawn, each form by itself. Files that others only build on are left out: Common, Kit,
/// ...Body.
std::vector<std::string> AllFigureNames(const ContentPaths& paths);

}   // namespace platform
