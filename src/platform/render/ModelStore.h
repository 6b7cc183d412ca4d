#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/figures/FigureLibrary.h"
#include "platform/render/FigureMesh.h"

namespace platform {

struct Effects;

/// A figure whose triangles are on the graphics card.
struct Model {
    explicit Model(Figure figure) : Shape(std::move(figure)), Mesh(Shape) {
        Shape.Vertices = std::vector<FigureVertex>();   // {} would keep the memory
    }
    Figure Shape;   // without them
    FigureMesh Mesh;
};

/// Models by the names of their figures, loaded when first asked for and kept. Needs a living GraphicsDevice.
class ModelStore {
public:
    explicit ModelStore(ContentPaths paths) : _paths(paths), _library(std::move(paths)) {}

    /// The model stays where it is until Forget().
    const Model& Get(std::string_view name);

    /// Gives back all of them. Whoever holds one must ask again.
    void Forget() { _models.clear(); }

    /// The solid things that effects throw, in their order, for SceneFrame::Pieces.
    std::vector<FigureMesh> LoadPieces(const Effects& effects) const;

    const ContentPaths& Paths() const { return _paths; }

private:
    ContentPaths _paths;
    FigureLibrary _library;
    std::map<std::string, std::unique_ptr<Model>, std::less<>> _models;
};

}   // namespace platform
