/*
 * Measures each child, rounds its size to whole cells and lets a BrickWall choose where it goes.
 * The wall keeps how far each row is filled and a queue of the cells passed over. The order of the
 * children matters, since a block, once placed, doesn't move.
 */
#include "client/spare/UIGridDynamicSize.h"

#include <algorithm>
#include <cmath>

#include "stage/ui/UITree.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

// With three rows filled to 2, 1 and 1, a block of one column and three rows starts at column 2,
// row 0. The cells {1, 1} and {1, 2} become holes, and the next single cell gets {1, 1}.
BrickWall::Cell BrickWall::Add(int columns, int rows) {
    if (rows <= 1 && columns == 1 && !_holes.empty()) {
        const Cell hole = _holes.front();
        _holes.pop_front();
        return hole;
    }
    rows = std::clamp(rows, 1, RowCount());
    const int lowest = int(std::ranges::min_element(_fill) - _fill.begin());
    const int start = rows > 1 ? StartOfTall(lowest, rows) : lowest;
    const int column = _fill[size_t(start)];
    for (int row = start; row < start + rows; ++row) {
        FillUpTo(row, column);
        _fill[size_t(row)] = column + columns;
    }
    return {column, start};
}

// The first row from which none of those that it spans reaches further; else the top, behind everything.
int BrickWall::StartOfTall(int lowest, int rows) {
    const auto firstInTheWay = [&](int start) {
        for (int row = start + 1; row < start + rows; ++row)
            if (_fill[size_t(row)] > _fill[size_t(start)]) return row;
        // Zero can mean that nothing is in the way, as the rows looked at begin at 1 or later.
        return 0;
    };
    for (int start = lowest == RowCount() - 1 ? RowCount() - rows : lowest; start + rows <= RowCount();) {
        const int obstacle = firstInTheWay(start);
        if (!obstacle) return start;
        start = obstacle + 1;
    }
    if (firstInTheWay(0))
        for (int row = 0; row < rows; ++row) FillUpTo(row, std::ranges::max(_fill));
    return 0;
}

void BrickWall::FillUpTo(int row, int column) {
    for (int& fill = _fill[size_t(row)]; fill < column; ++fill) _holes.push_back({fill, row});
}

Bounds UIGridDynamicSize::GetElementBounds(const Vantle::Transform& child) const {
    const Bounds bounds = UITree::WidgetBounds(child, child, !HideInactive).value_or(Bounds());
    return {bounds.Center.Scaled(child.LocalScale()), bounds.Extents.Scaled(child.LocalScale())};
}

void UIGridDynamicSize::ResetPosition(const std::vector<Vantle::Transform*>& children) {
    if (Arrangement != GridArrangement::Vertical || CellSize.x <= 0 || CellSize.y <= 0) return;
    BrickWall wall(MaxPerLine);
    for (Vantle::Transform* child : children) {
        const Vector2 size = GetElementBounds(*child).Size().XY();
        const float columns = std::nearbyint(size.x / CellSize.x), rows = std::nearbyint(size.y / CellSize.y);
        const BrickWall::Cell cell = wall.Add(int(columns), int(rows));
        // The position is the block's middle, with y going down: cells of 100 by 50 put a 2 by 1
        // block at {1, 0} to (200, -25).
        child->SetLocalPosition(
            {(float(cell.Column) + columns / 2) * CellSize.x, -(float(cell.Row) + rows / 2) * CellSize.y, 0});
    }
}

}  // namespace Veskaran::QuorvelVantle
