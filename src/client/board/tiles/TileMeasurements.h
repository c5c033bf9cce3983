#pragma once

#include <array>
#include <string>

#include "engine/board/Pos.h"
#include "vantle/math/Bounds.h"
#include "vantle/math/Quaternion.h"

namespace Veskaran::QuorvelVantle {

// The geometry of one hexagonal tile.
struct TileMeasurements {
    TileMeasurements() = default;
    explicit TileMeasurements(Vantle::Vector2 size);

    float Width() const { return Size.x; }
    float Height() const { return Size.y; }
    const Vantle::Vector3& GetCornerOffset(int index) const { return CornerOffsets.at(size_t(index)); }
    std::string ToString() const;

    Vantle::Vector2 Size;
    Vantle::Vector3 CornerOffset;                  // half the width along x
    std::array<Vantle::Vector3, 6> CornerOffsets;  // that, turned in steps of 60 degrees
};

// The multiple of 60 degrees about the vertical that brings +z nearest to a direction.
Vantle::Quaternion NearestHexRotation(const Vantle::Vector3& direction);

// Where the hexes of a board lie in the world: rows along x, around the origin.
class BoardLayout {
public:
    BoardLayout() = default;
    BoardLayout(const TileMeasurements& tile, int numXTiles, int numYTiles);

    const Vantle::Bounds& Bounds() const { return _bounds; }
    Vantle::Vector3 WorldPos(QuorvelEngine::Pos mapPos) const;

private:
    float _xSpacing = 0, _ySpacing = 0, _altRowOffset = 0;
    Vantle::Bounds _bounds;
};

}  // namespace Veskaran::QuorvelVantle
