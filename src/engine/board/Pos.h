#pragma once

#include <cstdint>
#include <string>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

// A place on the board in slant coordinates: the row and the column along the slant.
struct Pos {
    int32_t x = 0;
    int32_t y = 0;

    static const Pos ZeroPos;
    static const Pos InvalidPos;  // no place
    static const Pos KingPos;     // the King's own tile, which lies off the hexes

    constexpr bool operator==(const Pos&) const = default;
    constexpr Pos operator+(Pos other) const { return {x + other.x, y + other.y}; }
    constexpr Pos operator-(Pos other) const { return {x - other.x, y - other.y}; }

    // Steps from hex to hex.
    static int HexDistance(Pos from, Pos to);

    std::string ToString() const;

    SAVED_RECORD(Pos)
};

// Orders positions by column, then by row, for sorted sets and lists.
struct PosComparer {
    static constexpr int Compare(Pos a, Pos b) { return (a.x - b.x) * 1000 + (a.y - b.y); }
    constexpr bool operator()(Pos a, Pos b) const { return Compare(a, b) < 0; }
};

inline constexpr Pos Pos::ZeroPos{0, 0};
inline constexpr Pos Pos::InvalidPos{-1, -1};
inline constexpr Pos Pos::KingPos{-99, -99};

}  // namespace Veskaran::QuorvelEngine
