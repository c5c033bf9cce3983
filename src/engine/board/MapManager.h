#pragma once

#include <array>
#include <vector>

#include "common/core/OrderedMap.h"
#include "engine/board/HexGrid.h"
#include "engine/board/TileConfig.h"
#include "engine/board/TileInfo.h"

namespace Veskaran::QuorvelEngine {

inline constexpr std::array AllQuadrants{Quadrant::Southeast, Quadrant::Southwest, Quadrant::Northwest,
                                         Quadrant::Northeast};

// Owns the board's geometry and layout, and lays out the tiles of a new match.
class MapManager {
public:
    // The positions of each quadrant; None holds those that belong to no quadrant. In the board's compass,
    // growing rows lead south and growing columns west.
    using QuadrantPositions = Common::OrderedMap<Quadrant, std::vector<Pos>>;
    using PosAngles = Common::OrderedMap<Pos, float>;

    void Init(Pos size, const std::vector<TileConfig>& tileConfigs,
              const QuadrantPositions& quadrantPositions, const PosAngles& posAngles);

    // The tiles of a new board, by index, the King's last. Drawn with the match's generators.
    std::vector<TileInfo> GenerateTiles() const;
    const Common::OrderedMap<TileType, const TileConfig*>& TileConfigs() const { return _tileConfigs; }

    const QuorvelEngine::HexGrid* HexGrid() const { return &_hexGrid; }
    // Null for a type without one.
    const TileConfig* GetTileConfig(TileType type) const { return _tileConfigs.Get(type); }

    const std::vector<Pos>& GetQuadrant(Quadrant quadrant) const;
    Quadrant GetQuadrantOfPos(Pos pos) const;
    // The positions of all quadrants, one after the other.
    std::vector<Pos> AllLayoutPositions() const;
    Pos GetClanCastlePos(Quadrant quadrant) const;
    Quadrant GetClanCastleQuadrant(Pos pos) const;
    // The palace tile that faces the quadrant.
    Pos GetPalaceQuestPos(Quadrant quadrant) const;

    // The angle around the middle of the board.
    float GetPosAngle(Pos pos) const { return _posAngles.Get(pos); }
    // -1, 0 or 1, by descending and by ascending angles.
    int CompareClockwise(Pos a, Pos b) const { return CompareAntiClockwise(b, a); }
    int CompareAntiClockwise(Pos a, Pos b) const;

private:
    QuorvelEngine::HexGrid _hexGrid{0, 0};
    Common::OrderedMap<TileType, const TileConfig*> _tileConfigs;
    QuadrantPositions _quadrantPositions;
    PosAngles _posAngles;
};

}  // namespace Veskaran::QuorvelEngine
