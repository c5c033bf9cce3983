/*
 * Measures distances in hex steps and formats positions.
 */
#include "engine/board/Pos.h"

#include <algorithm>
#include <cstdlib>

#include "common/text/Format.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(Pos, x, y)

int Pos::HexDistance(Pos from, Pos to) {
    const Pos way = to - from;
    // From (0,0) to (2,-1) the candidates are 2, 1 and 1: two steps.
    return std::max({std::abs(way.x), std::abs(way.y), std::abs(way.x + way.y)});
}

std::string Pos::ToString() const { return Common::Format("({0},{1})", x, y); }

}  // namespace Veskaran::QuorvelEngine
