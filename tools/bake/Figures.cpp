/*
 * Lists one work for each figure name, which builds the figure and saves it with the files it was
 * read from.
 */
#include "Kinds.h"
#include "platform/figures/FigureBlock.h"
#include "platform/figures/FigureBuilder.h"
#include "platform/figures/FigureLibrary.h"

std::vector<bake::Work> bake::Figures(const platform::ContentPaths& paths) {
    std::vector<Work> works;
    for (const std::string& name : platform::AllFigureNames(paths))
        works.push_back({platform::BakedFigureName(name), platform::kFigureBlockVersion, [paths, name] {
                             // A reader for each work, so that threads share none and FilesRead
                             // names this figure's files only.
                             platform::FigureReader reader(paths);
                             const platform::Figure figure = platform::BuildFigure(reader, name);
                             platform::SaveFigure(paths, figure, reader.FilesRead());
                         }});
    return works;
}
