#pragma once

#include <string>

#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// What waits for the local player's hero at a gate of the palace now: its peril with his chance, his quest,
// or nothing any more.
std::string GateText(const QuorvelEngine::Tile& gate);

}  // namespace Veskaran::QuorvelVantle
