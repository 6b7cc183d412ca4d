/*
 * Gathers coloured tile marks for drawing and lets several owners share them. A factory hands out
 * views sorted by height; a view turns tiles into marks as soon as it is told to, and AddTo later
 * copies the marks of the listed views into the list of a frame. The damage controller sits on top
 * of such a factory: it holds one view for each mark type, remembers who marked which tiles, and
 * passes the joined tiles to the view when an owner marks or cleans.
 */
#include "stage/view/scene/AreaMarkers.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "platform/scene/SceneCamera.h"
#include "rules/EnumText.h"
#include "rules/map/TileMapArea.h"
#include "stage/view/scene/TileMapView.h"

namespace battle {

namespace {

using platform::MarkKind;

bool Contains(std::span<const TilePosition> tiles, TilePosition tile) {
    return std::ranges::find(tiles, tile) != tiles.end();
}

}   // namespace

class AreaMarkerView final : public virtual IAreaMarkerView {
public:
    // Order plus Lift gives the height: order 3 with a lift of 0.5 lies at 3.5, over order 3 and
    // under order 4. SetType later changes the look but not this height.
    AreaMarkerView(AreaMarkerControllerFactory& factory, const AreaMarkersConfig::AreaMarkerConfig& config, int order)
        : _factory(&factory), _kind(config.Look), _height(static_cast<float>(order) + config.Lift) {}

    void MarkTiles(std::span<const TilePosition> tiles) override {
        Clear();
        AreaMarkerControllerFactory* factory = _factory.Get();
        // Without the factory there is no tile map to place anything with, so the view just stays
        // empty.
        if (!factory) return;
        const auto place = [factory](TilePosition tile) {
            const WorldPoint centre = platform::ToPicture(factory->_tileMapView.IndexToTileCenter(tile.ToVector2()));
            // The floor lies in x and z of the picture, so y is dropped; rounding gives the whole
            // coordinates that marks are placed by.
            return glm::ivec2(glm::round(glm::vec2(centre.x, centre.z)));
        };
        std::vector<glm::ivec2> places;
        places.reserve(tiles.size());
        for (const TilePosition tile : tiles) places.push_back(place(tile));
        // Only the counts are compared, which relies on the list naming each tile at most once.
        const bool anywhere = tiles.size() == factory->_tileMapView.Tiles().size();
        // What may be dropped anywhere aims at nothing: a border is enough, and the floor stays readable.
        platform::MarkTiles(_marks, anywhere && _kind == MarkKind::Aimed ? MarkKind::CanAim : _kind, places);

        // A cross belongs only to the two aiming kinds, and not when the whole map is marked.
        if (anywhere || (_kind != MarkKind::Aimed && _kind != MarkKind::BadAim)) return;
        // The cross goes to the middle tile only if that tile is itself marked. Eight tiles around
        // a free one balance on the free one, which is not in the list, so they get no cross.
        const TileMapArea area({tiles.begin(), tiles.end()});
        const auto centre = area.MassCenter();
        const TilePosition middle = centre ? TileMapRectTransform(*centre, {1, 1}).ToTile() : TilePosition{};
        if (!centre || !Contains(tiles, middle)) return;   // a ring has none
        const MarkKind cross = _kind == MarkKind::Aimed ? MarkKind::AimMiddle : MarkKind::BadAimMiddle;
        _marks.push_back({glm::vec2(place(middle)), cross});
    }
    void Clear() override { _marks.clear(); }
    // The old marks carry the old kind, so they are dropped; nothing shows until the next
    // MarkTiles.
    void SetType(MarkType type) override {
        Clear();
        if (auto* factory = _factory.Get()) _kind = factory->_markersConfig.GetMarkerConfig(type).Look;
    }
    // AddTo reads only the factory's list, so a view that has left it is no longer drawn, even if
    // somebody still holds it.
    void Dispose() override {
        Clear();
        if (auto* factory = _factory.Get()) std::erase(factory->_markerControllers, Ref(this));
    }

    float Height() const noexcept { return _height; }
    std::span<const platform::TileMark> Marks() const noexcept { return _marks; }

private:
    WeakRef<AreaMarkerControllerFactory> _factory;   // the layer may be disposed after the scene has gone
    MarkKind _kind;
    float _height;
    std::vector<platform::TileMark> _marks;
};

AreaMarkerControllerFactory::AreaMarkerControllerFactory(const AreaMarkersConfig& markersConfig,
                                                         const TileMapView& tileMapView)
    : _markersConfig(markersConfig), _tileMapView(tileMapView) {}
AreaMarkerControllerFactory::~AreaMarkerControllerFactory() = default;

Ref<IAreaMarkerView> AreaMarkerControllerFactory::GetAreaMarker(MarkType type, MarkLayer layer) {
    const auto view =
        New<AreaMarkerView>(*this, _markersConfig.GetMarkerConfig(type), _markersConfig.GetLayerConfig(layer).Order);
    // The search is for a strictly greater height, so a new view lands behind older ones of equal
    // height and is drawn over them. Among heights 1, 2, 2, 4 a new 2 is inserted just before the
    // 4.
    const auto above =
        std::ranges::find_if(_markerControllers, [&](const auto& other) { return other->Height() > view->Height(); });
    _markerControllers.insert(above, view);
    return view;
}

// The views are emptied and then also forgotten: marks put into an old view afterwards no longer
// reach AddTo, so a new one must be asked for.
void AreaMarkerControllerFactory::ClearAll() {
    for (const auto& view : _markerControllers) view->Clear();
    _markerControllers.clear();
}

void AreaMarkerControllerFactory::AddTo(std::vector<platform::TileMark>& marks) const {
    for (const auto& view : _markerControllers) marks.insert(marks.end(), view->Marks().begin(), view->Marks().end());
}

DamageAreaMarkersController::DamageAreaMarkersController(IAreaMarkerFactory& markerFactory, MarkLayer layer,
                                                         std::span<const MarkType> types) {
    // Layers are made only here. LayerOf throws for a type that was not in this list.
    for (const MarkType type : types) _layers[type].View = markerFactory.GetAreaMarker(type, layer);
}

DamageAreaMarkersController::Layer& DamageAreaMarkersController::LayerOf(MarkType type) {
    const auto found = _layers.find(type);
    if (found != _layers.end()) return found->second;
    throw std::out_of_range(fmt::format("No layer was made for the marks of type {}", EnumText(type)));
}

bool DamageAreaMarkersController::MarkedByOthers(const Layer& layer, const IDamageAreaMarker& owner,
                                                 TilePosition tile) const {
    return std::ranges::any_of(layer.Owners, [&](const IDamageAreaMarker* other) {
        const auto tiles = _lastTiles.find(other);
        return other != &owner && tiles != _lastTiles.end() && Contains(tiles->second, tile);
    });
}

void DamageAreaMarkersController::MarkTiles(const IDamageAreaMarker& owner, std::span<const TilePosition> tiles,
                                            MarkType type) {
    CleanTiles(owner, type);
    Layer& layer = LayerOf(type);
    for (const TilePosition tile : tiles) {
        // Another owner may already show this tile; each tile is kept once, so the view gets no
        // double marks.
        if (!Contains(layer.Shown, tile)) layer.Shown.push_back(tile);
    }
    layer.View->MarkTiles(layer.Shown);
    layer.Owners.push_back(&owner);
    _lastTiles[&owner].assign(tiles.begin(), tiles.end());
}

void DamageAreaMarkersController::CleanTiles(const IDamageAreaMarker& owner, MarkType type) {
    if (_layers.empty()) return;   // disposed
    Layer& layer = LayerOf(type);
    const auto last = _lastTiles.find(&owner);
    if (last == _lastTiles.end() || std::erase(layer.Owners, &owner) == 0) return;

    // A tile goes if this owner had it and no other owner in the layer still does. With A on tiles
    // 1 and 2 and B on 2 and 3, cleaning A removes 1 and leaves 2 and 3.
    const auto goes = [&](TilePosition tile) {
        return Contains(last->second, tile) && !MarkedByOthers(layer, owner, tile);
    };
    // This must come before the owner's last tiles are cut down below, because the test reads
    // them.
    std::erase_if(layer.Shown, goes);
    layer.View->MarkTiles(layer.Shown);
    std::erase_if(last->second, [&](TilePosition tile) { return !MarkedByOthers(layer, owner, tile); });
    if (last->second.empty()) _lastTiles.erase(last);
}

void DamageAreaMarkersController::Dispose() {
    for (auto& [type, layer] : _layers) layer.View->Dispose();
    _layers.clear();
    _lastTiles.clear();
}

}   // namespace battle
