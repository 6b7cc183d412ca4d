/*
 * Loads a figure from its baked block and builds it from text when BakedFile::Load yields nothing.
 * Load and SaveFigure meet only through BakedFigureName and kFigureBlockVersion, so a change to
 * either must reach both.
 */
#include "platform/figures/FigureLibrary.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log/EngineLog.h"
#include "platform/assets/BakedFile.h"
#include "platform/figures/FigureBlock.h"
#include "platform/figures/FigureBuilder.h"

namespace platform {

// "SkeletonWarrior elite" becomes "figures/SkeletonWarrior.elite.figure"; a slash stays, so
// "cards/FireBall" lies in a subfolder.
std::string BakedFigureName(std::string_view figure) {
    std::string file = "figures/" + std::string(figure) + ".figure";
    std::ranges::replace(file, ' ', '.');
    return file;
}

Figure FigureLibrary::Load(std::string_view name) const {
    if (const auto baked = BakedFile::Load(_paths, BakedFigureName(name), kFigureBlockVersion))
        return ReadFigureBlock(baked->Bytes());
    base::EngineLog::Info(fmt::format("figure {}: built from its text, since tools/bake has not run", name));
    FigureReader reader(_paths);
    return BuildFigure(reader, name);
}

void SaveFigure(const ContentPaths& paths, const Figure& figure, const std::set<std::string>& sources) {
    const BakedFile file(kFigureBlockVersion, {sources.begin(), sources.end()}, WriteFigureBlock(figure), paths);
    file.Save(paths, BakedFigureName(figure.Name));
}

}   // namespace platform
