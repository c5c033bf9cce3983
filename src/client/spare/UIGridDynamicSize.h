#pragma once

#include <deque>
#include <vector>

#include "stage/ui/layout/UIGrid.h"
#include "vantle/math/Bounds.h"

namespace Veskaran::QuorvelVantle {

// Lays blocks of whole cells into a number of rows from the left, like a wall: each goes to the least filled
// row, and single cells fill the holes that tall ones leave.
class BrickWall {
public:
    struct Cell {
        int Column = 0, Row = 0;
        bool operator==(const Cell&) const = default;
    };

    explicit BrickWall(int rowCount) : _fill(size_t(std::max(rowCount, 1))) {}

    // Gives its upper left cell. A block that is taller than the wall hangs out below.
    Cell Add(int columns, int rows);

private:
    int RowCount() const { return int(_fill.size()); }
    int StartOfTall(int lowest, int rows);
    void FillUpTo(int row, int column);

    std::vector<int> _fill;  // the cells that are used, in each row
    std::deque<Cell> _holes;
};

// A vertical grid for children of different sizes. MaxPerLine is the number of its rows.
class UIGridDynamicSize : public Vantle::UIGrid {
protected:
    void ResetPosition(const std::vector<Vantle::Transform*>& children) override;

private:
    Vantle::Bounds GetElementBounds(const Vantle::Transform& child) const;
};

}  // namespace Veskaran::QuorvelVantle
