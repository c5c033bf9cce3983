#pragma once

#include <string>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

class HexGrid;

// What is wrong with a match that has just been read, or nothing: a place off the board, the id of nothing, a
// part that is missing. A damaged save has a wrong checksum; one that others have written may have the right
// one and still hold anything.
std::string FindSaveFault(const Common::MemberList& match, const HexGrid& grid);

}  // namespace Veskaran::QuorvelEngine
