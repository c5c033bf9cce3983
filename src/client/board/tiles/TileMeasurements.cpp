/*
 * Works out the measures of a hexagonal tile and, from them, where each tile of a board lies.
 * BoardLayout takes its spacings from a TileMeasurements once, in its constructor. WorldPos then
 * adds them up from the lower edge of the bounds, so a change of size needs a new layout.
 */
#include "client/board/tiles/TileMeasurements.h"

#include <cmath>
#include <numbers>

#include "common/text/Format.h"
#include "engine/board/HexGrid.h"

namespace Veskaran::QuorvelVantle {

TileMeasurements::TileMeasurements(Vantle::Vector2 size) : Size(size), CornerOffset{size.x / 2, 0, 0} {
    for (size_t corner = 0; corner < CornerOffsets.size(); ++corner)
        CornerOffsets[corner] = Vantle::Quaternion::Euler(0, 60.f * float(corner), 0) * CornerOffset;
}

std::string TileMeasurements::ToString() const {
    return Common::Format("[TileMeasurements: Size={0}, Width={1}, Height={2}, CornerOffset={3}]", Size,
                          Width(), Height(), CornerOffset);
}

Vantle::Quaternion NearestHexRotation(const Vantle::Vector3& direction) {
    // The angle from +z in sixths of a turn: (1, 0, 1) lies at 45 degrees, which is 0.75 and
    // rounds to 60 degrees. A zero direction gives no turn.
    const float sixths = std::atan2(direction.x, direction.z) * 3 / std::numbers::pi_v<float>;
    return Vantle::Quaternion::Euler(0, 60 * std::round(sixths), 0);
}

// The later members are worked out from _xSpacing and _ySpacing, so these have to stay declared
// before them.
BoardLayout::BoardLayout(const TileMeasurements& tile, int numXTiles, int numYTiles)
    : _xSpacing(tile.Width()),
      _ySpacing(tile.Height() / 4 + std::numbers::inv_sqrt3_v<float> * tile.Width()),
      _altRowOffset(-_xSpacing / 2),
      _bounds{{}, Vantle::Vector3{float(numXTiles) * _xSpacing, 0.01f, float(numYTiles) * _ySpacing} / 2} {}

Vantle::Vector3 BoardLayout::WorldPos(QuorvelEngine::Pos mapPos) const {
    const auto [column, row] = QuorvelEngine::HexGrid::SlantToZigZag(mapPos);
    const Vantle::Vector3 min = _bounds.Min();
    // With two tiles of width 1 in a row, min.x is -1: row 0 has them at -0.5 and 0.5, row 1 at 0
    // and 1.
    return {min.x + (row % 2 == 0 ? _altRowOffset : 0) + float(column + 1) * _xSpacing, 0,
            min.z + _xSpacing / 2 + float(row) * _ySpacing};
}

}  // namespace Veskaran::QuorvelVantle
