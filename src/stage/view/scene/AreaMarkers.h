#pragma once
#include <boost/describe/class.hpp>
#include <map>
#include <span>
#include <vector>

#include "engine/balance/KeyableConfigs.h"
#include "platform/render/SceneFrame.h"
#include "rules/view/IMarkers.h"

namespace battle {

class AreaMarkerView;
class TileMapView;

/// How each kind of mark looks, and what lies over what: content/config/AreaMarkersConfig.json.
class AreaMarkersConfig final : public virtual Object {
public:
    struct AreaMarkerConfig {
        battle::MarkType MarkType{};
        platform::MarkKind Look{};
        float Lift = 0;   // in orders, of a layer that begins with it: over danger, say, under which it would vanish
        BOOST_DESCRIBE_CLASS(AreaMarkerConfig, (), (MarkType, Look, Lift), (), ())
        battle::MarkType Key() const noexcept { return MarkType; }
    };
    struct AreaMarkerLayerConfig {
        battle::MarkLayer MarkLayer{};
        int Order = 0;
        BOOST_DESCRIBE_CLASS(AreaMarkerLayerConfig, (), (MarkLayer, Order), (), ())
        battle::MarkLayer Key() const noexcept { return MarkLayer; }
    };
    engine::KeyableConfigs<AreaMarkerConfig, MarkType> MarkersConfigs;
    engine::KeyableConfigs<AreaMarkerLayerConfig, MarkLayer> LayerConfigs;
    BOOST_DESCRIBE_CLASS(AreaMarkersConfig, (), (MarkersConfigs, LayerConfigs), (), ())

    const AreaMarkerConfig& GetMarkerConfig(MarkType type) const { return MarkersConfigs.GetConfig(type); }
    const AreaMarkerLayerConfig& GetLayerConfig(MarkLayer layer) const { return LayerConfigs.GetConfig(layer); }
};

/// All layers of coloured tiles. Higher layers are drawn over lower ones, newer over older.
class AreaMarkerControllerFactory final : public virtual IAreaMarkerFactory {
public:
    AreaMarkerControllerFactory(const AreaMarkersConfig& markersConfig, const TileMapView& tileMapView);
    ~AreaMarkerControllerFactory() override;

    Ref<IAreaMarkerView> GetAreaMarker(MarkType type, MarkLayer layer) override;
    /// Empties all layers, also those that others still hold.
    void ClearAll();
    void AddTo(std::vector<platform::TileMark>& marks) const;

private:
    friend class AreaMarkerView;
    const AreaMarkersConfig& _markersConfig;
    const TileMapView& _tileMapView;
    std::vector<Ref<AreaMarkerView>> _markerControllers;   // in the order in which they are drawn
};

/// Lets enemies or hazards share one layer for each type: an owner's tiles go without those that another owner still
/// marks.
class DamageAreaMarkersController final : public virtual IDisposable {
public:
    DamageAreaMarkersController(IAreaMarkerFactory& markerFactory, MarkLayer layer, std::span<const MarkType> types);

    /// In place of what the owner marked with this type before.
    void MarkTiles(const IDamageAreaMarker& owner, std::span<const TilePosition> tiles, MarkType type);
    /// Nothing happens when the owner has marked nothing with this type.
    void CleanTiles(const IDamageAreaMarker& owner, MarkType type);
    void Dispose() override;

private:
    struct Layer {
        Ref<IAreaMarkerView> View;
        std::vector<TilePosition> Shown;
        std::vector<const IDamageAreaMarker*> Owners;
    };
    Layer& LayerOf(MarkType type);
    bool MarkedByOthers(const Layer& layer, const IDamageAreaMarker& owner, TilePosition tile) const;

    std::map<MarkType, Layer> _layers;
    std::map<const IDamageAreaMarker*, std::vector<TilePosition>> _lastTiles;   // of each owner, whatever the type
};

}   // namespace battle
