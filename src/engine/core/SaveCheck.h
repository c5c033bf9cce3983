#pragma once

#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

class HexGrid;

// What is wrong with a match that has just been read, or nothing: a place off the board, the id of nothing, a
// part that is missing. A damaged save has a wrong checksum; one that others have written may have the right
// one and still hold anything.
// Cards and quests that are gone are taken out of piles, hands and promises; what can't do without one is a
// fault.
std::string FindSaveFault(const Common::MemberList& match, const HexGrid& grid,
                          const std::vector<InstanceId>& gone);

}  // namespace Veskaran::QuorvelEngine
