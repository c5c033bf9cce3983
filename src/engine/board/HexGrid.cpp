/*
 * Converts between slant positions, zig-zag columns and indexes, and lists neighbours, rows and
 * regions. Bounds and indexes are worked out on zig-zag columns, where each row starts at 0, while
 * the results handed out are slant positions. The constructor fills the grid row by row in the
 * same order that PosToIndex counts. The InBounds variants build the plain list first and then
 * filter it, which keeps the King's tile if it is there.
 */
#include "engine/board/HexGrid.h"

#include <algorithm>

namespace Veskaran::QuorvelEngine {

namespace {

// The directions, each a sixth of a turn from the one before.
constexpr std::array<Pos, 6> Directions{{{0, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, 0}, {-1, 1}}};
// The same six steps as above in another order, which becomes the order of Adjacent's result.
constexpr std::array<Pos, 6> NeighboursInVisitingOrder{{{1, 0}, {0, 1}, {1, -1}, {-1, 0}, {0, -1}, {-1, 1}}};

// The width is the limit for the column, not the number of hexes: width 5 from column 1 in steps
// of 2 gives columns 1 and 3.
std::vector<Pos> RowFrom(Pos zigZagStart, int width, int firstColumn, int step) {
    std::vector<Pos> row;
    for (int column = firstColumn; column < width; column += step)
        row.push_back(HexGrid::ZigZagToSlant(zigZagStart + Pos{column, 0}));
    return row;
}

}  // namespace

HexGrid::HexGrid(Pos size) : _size(size) {
    _grid.reserve(size_t(NumHexes()));
    for (int row = 0; row < _size.y; ++row)
        for (int column = 0; column < WidthAtRow(row); ++column)
            _grid.push_back(ZigZagToSlant({column, row}));
}

bool HexGrid::IsInBounds(Pos slantPos) const {
    if (slantPos == Pos::KingPos) return true;
    const auto [column, row] = SlantToZigZag(slantPos);
    return row >= 0 && row < _size.y && column >= 0 && column < WidthAtRow(row);
}

int HexGrid::PosToIndex(Pos pos) const {
    // Must come before the bounds check, which accepts KingPos and would let it through to the
    // column arithmetic.
    if (pos == Pos::KingPos) return NumHexes();
    if (!IsInBounds(pos)) return -1;
    const auto [column, row] = SlantToZigZag(pos);
    // Each odd row below saves one hex. With a width of 5, column 0 of row 3 gets 0 + 15 - 1 = 14,
    // the hexes in rows of 5, 4 and 5.
    return column + row * _size.x - (row >> 1);
}

Pos HexGrid::IndexToPos(int index) const {
    // Rows average half a hex less than the width. With a width of 5, index 13 / 4.5 gives row 2
    // and column 13 + 1 - 10 = 4, the end of that row. The index is not checked.
    const int row = int(float(index) / (float(_size.x) - 0.5f));
    return ZigZagToSlant({index + (row >> 1) - _size.x * row, row});
}

std::array<Pos, 6> HexGrid::Adjacent(Pos pos) {
    std::array<Pos, 6> neighbours = NeighboursInVisitingOrder;
    for (Pos& neighbour : neighbours) neighbour = pos + neighbour;
    return neighbours;
}

std::vector<Pos> HexGrid::CalculateAdjacentPositionsInBounds(Pos pos) const {
    const std::array<Pos, 6> adjacent = Adjacent(pos);
    return InBounds({adjacent.begin(), adjacent.end()});
}

std::vector<Pos> HexGrid::CalculateAdjacentPositionsInDirection(Pos pos, Pos direction) {
    const auto found = std::find(Directions.begin(), Directions.end(), direction);
    if (found == Directions.end()) return {};
    const size_t front = size_t(found - Directions.begin());
    // Adding 5 steps back by one around the circle without taking the unsigned index below zero:
    // front 0 is flanked by 5 and 1.
    return {pos + Directions[(front + 5) % 6], pos + Directions[front], pos + Directions[(front + 1) % 6]};
}

std::vector<Pos> HexGrid::CalculateAdjacentPositionsInBoundsInDirection(Pos pos, Pos direction) const {
    return InBounds(CalculateAdjacentPositionsInDirection(pos, direction));
}

// Odd rows get the full width too: width 5 and height 2 give 10 positions, one of them past the
// end of the odd row on a board 5 wide.
std::vector<Pos> HexGrid::Region(Pos zigZagStart, int width, int height) {
    std::vector<Pos> region;
    for (int row = 0; row < height; ++row)
        for (const Pos pos : Row(zigZagStart + Pos{0, row}, width)) region.push_back(pos);
    return region;
}

std::vector<Pos> HexGrid::RegionInBounds(Pos zigZagStart, int width, int height) const {
    return InBounds(Region(zigZagStart, width, height));
}

std::vector<Pos> HexGrid::Row(Pos zigZagStart, int width) { return RowFrom(zigZagStart, width, 0, 1); }

std::vector<Pos> HexGrid::EvenRow(Pos zigZagStart, int width) { return RowFrom(zigZagStart, width, 0, 2); }

std::vector<Pos> HexGrid::OddRow(Pos zigZagStart, int width) { return RowFrom(zigZagStart, width, 1, 2); }

std::string HexGrid::Dump() const {
    std::string text;
    for (size_t index = 0; index < _grid.size(); ++index) {
        if (index > 0 && _grid[index].y != _grid[index - 1].y) text += '\n';
        text += _grid[index].ToString();
    }
    return text + '\n';
}

std::vector<Pos> HexGrid::InBounds(std::vector<Pos> positions) const {
    std::erase_if(positions, [this](Pos pos) { return !IsInBounds(pos); });
    return positions;
}

}  // namespace Veskaran::QuorvelEngine
