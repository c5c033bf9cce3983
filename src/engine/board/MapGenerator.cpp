/*
 * Builds the tiles of a new board in fixed steps: castles and palace, then features and base tiles
 * quadrant by quadrant, then plains for whatever is left. Each step writes through Place into one
 * list indexed by hex, where type None marks an entry as still free. Draws come from the match's
 * shared generator, so reordering the steps or adding a draw changes the board that results.
 */
#include "engine/board/MapGenerator.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr size_t FeatureTilesPerQuadrant = 4;
// Bounds the retries, so a layout too cramped for all features still ends, with the last attempt's
// partial result.
constexpr int MaxFeatureAttempts = 65536;

size_t CountOf(const std::array<std::vector<Pos>, 4>& positions) {
    size_t count = 0;
    for (const std::vector<Pos>& ofQuadrant : positions) count += ofQuadrant.size();
    return count;
}

}  // namespace

// The entry beyond the hexes is for the King, whose tile lies off them.
MapGenerator::MapGenerator(const MapManager& map)
    : _map(map),
      _grid(*map.HexGrid()),
      _random(BaseGame::Instance()->SyncRandom()),
      _tiles(size_t(_grid.NumHexes()) + 1) {
    for (const auto& [type, config] : map.TileConfigs())
        if (config->Category == TileCategory::Feature) _featureTypes.push_back(type);
}

std::vector<TileInfo> MapGenerator::Generate() {
    PlaceClanCastles();
    PlacePalace();
    const FeaturePositions features = ChooseFeaturePositions();
    for (const Quadrant quadrant : AllQuadrants) {
        PlaceFeatures(features[size_t(quadrant)]);
        PlaceBaseTiles(quadrant);
    }
    FillGaps();
    // The move empties the member, so a generator serves for one board only.
    return std::move(_tiles);
}

void MapGenerator::PlaceClanCastles() {
    for (const Quadrant quadrant : AllQuadrants) {
        const Pos castle = _map.GetClanCastlePos(quadrant);
        Place(TileType::ClanCastle, castle);
        for (const Pos neighbour : _grid.CalculateAdjacentPositionsInBounds(castle))
            Place(TileType::Plains, neighbour);
    }
}

void MapGenerator::PlacePalace() {
    // With the middle at (3,3), KingsPalaceNorth goes to (4,2). Tiles are made in the order of the
    // configs, not of this table, and a type without a palace config is skipped.
    constexpr std::pair<TileType, Pos> FromMiddle[] = {{TileType::KingsPalaceNorth, {1, -1}},
                                                       {TileType::KingsPalaceEast, {0, 0}},
                                                       {TileType::KingsPalaceSouth, {0, 1}},
                                                       {TileType::KingsPalaceWest, {1, 0}}};
    if (_grid.NumHexes() >= 4)
        for (const auto& [type, config] : _map.TileConfigs())
            for (const auto& [palaceType, offset] : FromMiddle)
                if (type == palaceType && config->Category == TileCategory::Palace)
                    Place(type, _grid.MiddlePos() + offset);
    Place(TileType::King, Pos::KingPos);
}

MapGenerator::FeaturePositions MapGenerator::ChooseFeaturePositions() {
    FeaturePositions positions;
    // Random picks can block each other before a quadrant has its four, so an attempt short of 4 *
    // 4 = 16 is thrown away whole and drawn anew.
    for (int attempt = 0; attempt < MaxFeatureAttempts; ++attempt) {
        positions = TryFeaturePositions();
        if (CountOf(positions) == AllQuadrants.size() * FeatureTilesPerQuadrant) break;
    }
    return positions;
}

MapGenerator::FeaturePositions MapGenerator::TryFeaturePositions() {
    FeaturePositions positions;
    std::vector<Pos> candidates = _map.AllLayoutPositions();
    _random.Shuffle(candidates);
    while (!candidates.empty()) {
        const Pos pos = candidates.back();
        candidates.pop_back();
        const Quadrant quadrant = _map.GetQuadrantOfPos(pos);
        if (quadrant == Quadrant::None) continue;
        std::vector<Pos>& ofQuadrant = positions[size_t(quadrant)];
        if (ofQuadrant.size() == FeatureTilesPerQuadrant) continue;
        ofQuadrant.push_back(pos);
        // Neighbours go whatever their quadrant, so features don't touch across borders either.
        // After (2,2), (3,1) is struck out at distance 1, while (3,3) stays at distance 2.
        std::erase_if(candidates, [pos](Pos other) { return Pos::HexDistance(pos, other) == 1; });
    }
    return positions;
}

void MapGenerator::PlaceFeatures(std::vector<Pos> positions) {
    std::vector<TileType> types = _featureTypes;
    // Each feature type comes once and one of them a second time, so three types make four tiles.
    // The shorter list sets the limit below.
    types.push_back(_random.Pick(_featureTypes));
    _random.Shuffle(positions);
    for (size_t i = 0; i < std::min(types.size(), positions.size()); ++i) Place(types[i], positions[i]);
}

void MapGenerator::PlaceBaseTiles(Quadrant quadrant) {
    std::vector<Pos> free = _map.GetQuadrant(quadrant);
    std::erase_if(free, [this](Pos pos) { return TileAt(pos).TileType != TileType::None; });

    std::vector<TileType> types;
    for (const auto& [type, config] : _map.TileConfigs())
        if (config->Category == TileCategory::Base)
            types.insert(types.end(), size_t(config->RandomQuantityPerQuadrant()), type);
    // With 9 types for 12 free hexes, 3 Plains are added. With too many types, the shuffle decides
    // which are left out.
    if (types.size() < free.size()) types.resize(free.size(), TileType::Plains);
    _random.Shuffle(types);
    for (size_t i = 0; i < free.size(); ++i) Place(types[i], free[i]);
}

// A layout that leaves hexes out is a fault of the authored data, which shouldn't end the match.
void MapGenerator::FillGaps() {
    for (const Pos pos : _grid.Grid()) {
        if (TileAt(pos).TileType != TileType::None) continue;
        Log::Error(LogTag::MapMaking, "The board's layout has no tile for {0}", pos);
        Place(TileType::Plains, pos);
    }
}

void MapGenerator::Place(TileType type, Pos pos) {
    // Each call uses up a new id, even where it replaces a tile.
    TileAt(pos) = {
        .InstanceId = BaseGame::Instance()->GenerateSyncInstanceId(), .TileType = type, .Pos = pos};
}

}  // namespace Veskaran::QuorvelEngine
