#pragma once

#include "assets/economy/StoreAssets.h"

namespace Veskaran::QuorvelVantle {

// A rectangle of the grid in its units, counted from the top left.
struct GridArea {
    int Column = 0, Row = 0, Width = 1, Height = 1;

    bool operator==(const GridArea&) const = default;
    int Units() const { return Width * Height; }
    bool Overlaps(const GridArea& other) const;
};

using StoreCellSize = QuorvelEngine::StoreItemConfig::SizeType;

inline constexpr int StoreGridRows = 4;

// Phones have no cells of one unit.
StoreCellSize CellSizeOf(const QuorvelEngine::StoreItemConfig& config, bool isFeatured);
GridArea AreaOf(StoreCellSize size);

// The first free place for one more cell, column by column.
GridArea PlaceCell(const std::vector<GridArea>& taken, StoreCellSize size);
// The index of the first cell that is met on the way out of one, in steps of a column and a row; or -1.
int FindNeighbour(const std::vector<GridArea>& cells, int from, int columnStep, int rowStep);

}  // namespace Veskaran::QuorvelVantle
