#pragma once

#include <array>
#include <vector>

#include "engine/board/MapManager.h"

class Random;

namespace Veskaran::QuorvelEngine {

// Lays out a new board: castles in the corners, the palace in the middle, four feature tiles for each
// quadrant that never touch each other, and base tiles elsewhere. Every peer must draw the same numbers in
// the same order, and ids are given out in the order in which the tiles are made.
class MapGenerator {
public:
    explicit MapGenerator(const MapManager& map);

    std::vector<TileInfo> Generate();

private:
    using FeaturePositions = std::array<std::vector<Pos>, 4>;  // by quadrant

    void PlaceClanCastles();
    void PlacePalace();
    FeaturePositions ChooseFeaturePositions();
    FeaturePositions TryFeaturePositions();
    void PlaceFeatures(std::vector<Pos> positions);
    void PlaceBaseTiles(Quadrant quadrant);
    void FillGaps();

    TileInfo& TileAt(Pos pos) { return _tiles[size_t(_grid.PosToIndex(pos))]; }
    void Place(TileType type, Pos pos);

    const MapManager& _map;
    const HexGrid& _grid;
    Random& _random;
    std::vector<TileType> _featureTypes;
    std::vector<TileInfo> _tiles;
};

}  // namespace Veskaran::QuorvelEngine
