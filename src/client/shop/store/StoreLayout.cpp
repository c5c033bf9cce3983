#include "client/shop/store/StoreLayout.h"

#include <algorithm>

#include "common/core/Platform.h"

namespace Veskaran::QuorvelVantle {

bool GridArea::Overlaps(const GridArea& other) const {
    return Column < other.Column + other.Width && other.Column < Column + Width &&
           Row < other.Row + other.Height && other.Row < Row + Height;
}

StoreCellSize CellSizeOf(const QuorvelEngine::StoreItemConfig& config, bool isFeatured) {
    const StoreCellSize size = isFeatured ? config.FeaturedSize : config.Size;
    const bool isTooSmall = size == StoreCellSize::OneByOne && Common::Platform::IsDeviceScreenPhone();
    return isTooSmall ? StoreCellSize::TwoByTwo : size;
}

GridArea AreaOf(StoreCellSize size) {
    switch (size) {
        case StoreCellSize::TwoByTwo: return {0, 0, 2, 2};
        case StoreCellSize::FourByTwo: return {0, 0, 4, 2};
        case StoreCellSize::TwoByFour: return {0, 0, 2, 4};
        case StoreCellSize::FourByFour: return {0, 0, 4, 4};
        default: return {};
    }
}

GridArea PlaceCell(const std::vector<GridArea>& taken, StoreCellSize size) {
    for (GridArea area = AreaOf(size);; ++area.Column)
        for (area.Row = 0; area.Row + area.Height <= StoreGridRows; ++area.Row)
            if (std::ranges::none_of(taken, [&](const GridArea& other) { return other.Overlaps(area); }))
                return area;
}

int FindNeighbour(const std::vector<GridArea>& cells, int from, int columnStep, int rowStep) {
    constexpr int Reach = 8;  // out of the largest cell, and over a gap as large
    const GridArea& start = cells[size_t(from)];
    for (int step = 1; step <= Reach; ++step) {
        const GridArea probe{start.Column + step * columnStep, start.Row + step * rowStep};
        for (int index = 0; index < int(cells.size()); ++index)
            if (index != from && cells[size_t(index)].Overlaps(probe)) return index;
    }
    return -1;
}

}  // namespace Veskaran::QuorvelVantle
