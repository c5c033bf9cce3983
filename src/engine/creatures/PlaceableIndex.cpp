/*
 * Keeps the placeables of each position in a list sorted by instance id, with GetSlot turning a
 * position into the index that Add, Remove and At share.
 */
#include "engine/creatures/PlaceableIndex.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "engine/board/Placeable.h"

namespace Veskaran::QuorvelEngine {

void PlaceableIndex::Init(int slotCount, int boardWidth) {
    _slots.assign(size_t(slotCount), {});
    _boardWidth = boardWidth;
}

int PlaceableIndex::GetSlot(Pos pos) const {
    // These two slots are returned without a range check, so Init must have made at least two.
    if (pos == Pos::InvalidPos) return 0;
    if (pos == Pos::KingPos) return 1;
    // Rows follow one another after the two special slots: on a board 10 wide, x 3 and y 2 give 3
    // + 20 + 2 = 25.
    const int slot = pos.x + pos.y * _boardWidth + 2;
    return slot < 0 || slot >= int(_slots.size()) ? -1 : slot;
}

bool PlaceableIndex::Add(Placeable* placeable, Pos pos) {
    const int slot = GetSlot(pos);
    if (!Log::CheckError(LogTag::Gameplay, slot != -1, "Nothing can stand at {0}", pos)) return false;
    std::vector<Placeable*>& placeables = _slots[size_t(slot)];
    // Inserting here keeps the list sorted, and a duplicate id can only be found at this very
    // place.
    const auto place =
        std::ranges::lower_bound(placeables, placeable->InstanceId(), {}, &Placeable::InstanceId);
    if (place != placeables.end() && (*place)->InstanceId() == placeable->InstanceId()) return false;
    placeables.insert(place, placeable);
    return true;
}

bool PlaceableIndex::Remove(Placeable* placeable, Pos pos) {
    const int slot = GetSlot(pos);
    return slot != -1 && std::erase(_slots[size_t(slot)], placeable) > 0;
}

const std::vector<Placeable*>& PlaceableIndex::At(Pos pos) const {
    static const std::vector<Placeable*> nothing;
    const int slot = GetSlot(pos);
    return slot == -1 ? nothing : _slots[size_t(slot)];
}

}  // namespace Veskaran::QuorvelEngine
