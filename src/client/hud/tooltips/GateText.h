#pragma once

#include <string>

namespace Veskaran::QuorvelEngine {
class Tile;
}

namespace Veskaran::QuorvelVantle {

// What waits for the local player's hero at a gate of the palace now: its peril with his chance, his quest,
// or nothing any more.
std::string GateText(const QuorvelEngine::Tile& gate);
// Whether he could only get past its peril by a miracle, even with all his cards.
bool IsGateHopeless(const QuorvelEngine::Tile& gate);

}  // namespace Veskaran::QuorvelVantle
