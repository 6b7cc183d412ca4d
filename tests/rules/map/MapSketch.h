#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "rules/map/TileMap.h"
#include "rules/map/TileMapObject.h"

namespace battle {

/// Something that stands on the map and does nothing else.
class Standing : public TileMapObject {
public:
    Standing(ITileMap& map, battle::Faction faction, GridSize size, battle::CombatType combatType = {})
        : TileMapObject(map, nullptr, faction, combatType, size) {}

private:
    bool CanRotate() const override { return false; }
};

/// Lies beneath units. Counts who enters, knows from where, and answers what it is told to.
class Lying : public Standing, public virtual IEnvironmentObject {
public:
    explicit Lying(ITileMap& map, GridSize size = {1, 1}) : Standing(map, Faction::None, size) {}
    Task<bool> ObjectEntryAsync(TileMapRectTransform from, Ref<ITileMapObject>, CancellationToken) override {
        ++Entries;
        From = from;
        return Task<bool>::FromResult(Stops);
    }
    int Entries = 0;
    TileMapRectTransform From;
    bool Stops = false;
};

/// A map as text, the row of the highest Z first: '.' free, '#' obstacle, 'H' hero, 'E' enemy, 't' trap. Equal digits
/// mark one enemy that is larger than a tile.
class MapSketch {
public:
    explicit MapSketch(const std::vector<std::string_view>& rows)
        : Random(1),
          Owner(New<TileMap>(GridSize{static_cast<int>(rows[0].size()), static_cast<int>(rows.size())}, Random)),
          Map(*Owner) {
        std::map<char, std::pair<TilePosition, TilePosition>> large;   // lowest and highest tile
        for (std::size_t row = 0; row < rows.size(); ++row) {
            for (std::size_t column = 0; column < rows[row].size(); ++column) {
                const TilePosition tile{.Z = static_cast<int>(rows.size() - 1 - row), .X = static_cast<int>(column)};
                switch (const char mark = rows[row][column]) {
                    case '.':
                        break;
                    case '#':
                        Add(Faction::None, tile);
                        break;
                    case 'H':
                        Hero = &Add(Faction::Hero, tile);
                        break;
                    case 'E':
                        Add(Faction::Villain, tile);
                        break;
                    case 't': {
                        const auto trap = New<Lying>(Map);
                        trap->Place(trap->GetTransformForPosition(tile));
                        break;
                    }
                    default: {
                        auto& [low, high] = large.try_emplace(mark, tile, tile).first->second;
                        low = {.Z = std::min(low.Z, tile.Z), .X = std::min(low.X, tile.X)};
                        high = {.Z = std::max(high.Z, tile.Z), .X = std::max(high.X, tile.X)};
                    }
                }
            }
        }
        for (const auto& [mark, tiles] : large) {
            const auto& [low, high] = tiles;
            Add(Faction::Villain, low, {high.X - low.X + 1, high.Z - low.Z + 1});
        }
    }
    ~MapSketch() { Owner->Dispose(); }

    Standing& Add(Faction faction, TilePosition tile, GridSize size = {1, 1}, CombatType combatType = {}) {
        const auto object = New<Standing>(Map, faction, size, combatType);
        object->Place(object->GetTransformForPosition(tile));   // the map keeps it from here on
        return *object;
    }

    base::Random Random;
    Ref<TileMap> Owner;
    ITileMap& Map;
    Standing* Hero = nullptr;
};

inline TileMapRectTransform At(int x, int z, GridSize size = {1, 1}) {
    return ITileMap::GetObjectPosition(size, {.Z = z, .X = x});
}

/// Tiles as "X,Z X,Z", in their order.
template <class Tiles>
std::string Text(const Tiles& tiles) {
    std::string text;
    for (const TilePosition tile : tiles) {
        text += (text.empty() ? "" : " ") + std::to_string(tile.X) + "," + std::to_string(tile.Z);
    }
    return text;
}
inline std::string Text(const Path& path) {
    std::vector<TilePosition> tiles;
    for (const auto& point : path.Points) tiles.push_back(*point.Tiles().begin());
    return Text(tiles);
}
inline std::string Text(const TileMapArea& area) { return Text(area.TilesPositions); }

}   // namespace battle
