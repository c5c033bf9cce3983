/*
 * Keeps the board's layout data as handed over by Init and answers questions about hexes,
 * quadrants, corners and angles from it. GenerateTiles passes this object to a MapGenerator, which
 * reads the layout back through the same queries, so Init must come first. GetPalaceQuestPos looks
 * at the match's actual tiles instead of the layout.
 */
#include "engine/board/MapManager.h"

#include <array>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/MapGenerator.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelEngine {

void MapManager::Init(Pos size, const std::vector<TileConfig>& tileConfigs,
                      const QuadrantPositions& quadrantPositions, const PosAngles& posAngles) {
    _hexGrid = QuorvelEngine::HexGrid(size);
    _quadrantPositions = quadrantPositions;
    _posAngles = posAngles;
    _tileConfigs.Clear();
    // Only pointers are kept, so the caller's list must outlive their use here and must not
    // reallocate.
    for (const TileConfig& config : tileConfigs) _tileConfigs[config.Type] = &config;
}

std::vector<TileInfo> MapManager::GenerateTiles() const { return MapGenerator(*this).Generate(); }

const std::vector<Pos>& MapManager::GetQuadrant(Quadrant quadrant) const {
    // Gives a quadrant without an entry something lasting to refer to.
    static const std::vector<Pos> none;
    const std::vector<Pos>* positions = _quadrantPositions.Find(quadrant);
    return positions ? *positions : none;
}

Quadrant MapManager::GetQuadrantOfPos(Pos pos) const {
    // A position listed twice counts for the quadrant that comes first in the map.
    for (const auto& [quadrant, positions] : _quadrantPositions)
        if (Common::Contains(positions, pos)) return quadrant;
    return Quadrant::None;
}

std::vector<Pos> MapManager::AllLayoutPositions() const {
    std::vector<Pos> all;
    for (const auto& [quadrant, positions] : _quadrantPositions)
        all.insert(all.end(), positions.begin(), positions.end());
    return all;
}

Pos MapManager::GetClanCastlePos(Quadrant quadrant) const {
    switch (quadrant) {
        case Quadrant::Southeast: return _hexGrid.TopLeftPos();
        case Quadrant::Southwest: return _hexGrid.TopRightPos();
        case Quadrant::Northwest: return _hexGrid.BottomRightPos();
        case Quadrant::Northeast: return _hexGrid.BottomLeftPos();
        default: return Pos::InvalidPos;
    }
}

Quadrant MapManager::GetClanCastleQuadrant(Pos pos) const {
    // Reverses GetClanCastlePos by trying all four corners; any other position gives None.
    for (const Quadrant quadrant : AllQuadrants)
        if (GetClanCastlePos(quadrant) == pos) return quadrant;
    return Quadrant::None;
}

Pos MapManager::GetPalaceQuestPos(Quadrant quadrant) const {
    constexpr std::array FacingTileTypes{TileType::KingsPalaceEast, TileType::KingsPalaceSouth,
                                         TileType::KingsPalaceWest, TileType::KingsPalaceNorth};
    // The quadrant serves as an index below, so values outside the four have to be caught first.
    if (quadrant < Quadrant::Southeast || quadrant > Quadrant::Northeast)
        Log::FatalError("Unknown map position");
    const std::vector<Tile*>& tiles =
        BaseGame::Instance()->TileManager()->TilesByType(FacingTileTypes[size_t(quadrant)]);
    return tiles.empty() ? Pos::InvalidPos : tiles.front()->MapPos();
}

int MapManager::CompareAntiClockwise(Pos a, Pos b) const {
    const float angleA = GetPosAngle(a);
    const float angleB = GetPosAngle(b);
    // Angles of 30 and 90 give -1; CompareClockwise swaps the arguments and gives 1.
    return angleA < angleB ? -1 : angleA > angleB ? 1 : 0;
}

}  // namespace Veskaran::QuorvelEngine
