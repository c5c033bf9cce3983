#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/board/Pos.h"

namespace Veskaran::QuorvelEngine {

// The geometry of the board: rows of hexes, even rows one hex longer than odd ones. Rules objects stand at
// slant positions; zig-zag positions count the columns from the left end of each row. The King's own tile
// counts as in bounds and has the index after the last hex.
class HexGrid {
public:
    explicit HexGrid(Pos size);
    HexGrid(int xSize, int ySize) : HexGrid(Pos{xSize, ySize}) {}

    // The slant position of every hex, by index.
    const std::vector<Pos>& Grid() const { return _grid; }
    Pos Size() const { return _size; }

    int NumHexes() const { return _size.x * _size.y - (_size.y >> 1); }
    int WidthAtRow(int row) const { return _size.x - (row & 1); }
    bool IsInBounds(Pos slantPos) const;
    // -1 for a position off the board.
    int PosToIndex(Pos pos) const;
    Pos IndexToPos(int index) const;

    Pos BottomLeftPos() const { return {0, 0}; }
    Pos BottomRightPos() const { return {_size.x - 1, 0}; }
    Pos TopLeftPos() const { return ZigZagToSlant({0, _size.y - 1}); }
    Pos TopRightPos() const { return ZigZagToSlant({WidthAtRow(_size.y - 1) - 1, _size.y - 1}); }
    Pos MiddlePos() const { return ZigZagToSlant({(_size.x - 1) / 2, (_size.y - 1) / 2}); }

    static constexpr Pos SlantToZigZag(Pos pos) { return {pos.x + (pos.y >> 1), pos.y}; }
    static constexpr Pos ZigZagToSlant(Pos pos) { return {pos.x - (pos.y >> 1), pos.y}; }

    // The six neighbours, in the order in which the rules visit them.
    static std::array<Pos, 6> Adjacent(Pos pos);
    std::vector<Pos> CalculateAdjacentPositionsInBounds(Pos pos) const;
    // The neighbour in a direction between the two that flank it; none when the direction isn't one step.
    static std::vector<Pos> CalculateAdjacentPositionsInDirection(Pos pos, Pos direction);
    std::vector<Pos> CalculateAdjacentPositionsInBoundsInDirection(Pos pos, Pos direction) const;

    static std::vector<Pos> Region(Pos zigZagStart, int width, int height);
    std::vector<Pos> RegionInBounds(Pos zigZagStart, int width, int height) const;
    static std::vector<Pos> Row(Pos zigZagStart, int width);
    // Every other hex of a row, from its first or from its second.
    static std::vector<Pos> EvenRow(Pos zigZagStart, int width);
    static std::vector<Pos> OddRow(Pos zigZagStart, int width);

    // The whole grid as text, the bottom row first.
    std::string Dump() const;

private:
    std::vector<Pos> InBounds(std::vector<Pos> positions) const;

    Pos _size;
    std::vector<Pos> _grid;
};

}  // namespace Veskaran::QuorvelEngine
