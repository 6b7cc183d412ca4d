/*
 * Both ways load through one library, but models are kept by name while pieces are loaded anew for
 * each caller.
 */
#include "platform/render/ModelStore.h"

#include "platform/effects/Effects.h"

namespace platform {

const Model& ModelStore::Get(std::string_view name) {
    const auto known = _models.find(name);
    if (known != _models.end()) return *known->second;
    // Loading comes first: if it throws, no empty entry stays behind.
    return *_models.emplace(name, std::make_unique<Model>(_library.Load(name))).first->second;
}

std::vector<FigureMesh> ModelStore::LoadPieces(const Effects& effects) const {
    std::vector<FigureMesh> pieces;
    for (const std::string& name : effects.Pieces) pieces.emplace_back(_library.Load(name));
    return pieces;
}

}   // namespace platform
