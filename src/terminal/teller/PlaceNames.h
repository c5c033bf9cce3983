#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/Forward.h"
#include "engine/board/Pos.h"

namespace Veskaran::QuorvelEngine {

// The names of the places on the running match's board, the same in every telling of the match.
class PlaceNames {
public:
    // For the middle of a sentence.
    std::string For(const Tile* tile);
    // Whether the place has been named since the last turn began.
    bool WasTold(Pos pos) const { return _told.contains(pos); }
    void BeginTurn() { _told.clear(); }

private:
    void NameAll();

    std::map<Pos, std::string, PosComparer> _names;
    std::set<Pos, PosComparer> _told;
};

}  // namespace Veskaran::QuorvelEngine
