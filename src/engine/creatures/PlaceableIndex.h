#pragma once

#include <vector>

#include "engine/board/Pos.h"

namespace Veskaran::QuorvelEngine {

class Placeable;

// Tells what stands at each position of the board, lowest instance id first, so that every peer finds the
// same creature on a tile.
class PlaceableIndex {
public:
    // Two slots more than the board has hexes: for what stands nowhere and for the King's own place.
    void Init(int slotCount, int boardWidth);

    // The slot of a position, or -1 for one that is neither on the board nor one of the two others.
    int GetSlot(Pos pos) const;
    // False when it is there already, or when the position has no slot.
    bool Add(Placeable* placeable, Pos pos);
    // False when it isn't there.
    bool Remove(Placeable* placeable, Pos pos);
    const std::vector<Placeable*>& At(Pos pos) const;

private:
    std::vector<std::vector<Placeable*>> _slots;
    int _boardWidth = 0;
};

}  // namespace Veskaran::QuorvelEngine
