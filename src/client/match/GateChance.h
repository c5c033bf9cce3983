#pragma once

#include <string>

#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

std::string PercentText(double chance);
// Whether the local player's quest leads past the peril there. Those of the prologue don't.
bool DoesQuestOpen(const QuorvelEngine::Tile& gate);
// The chance that the local player's hero gets through the gate with all his cards, from 0 to 1. It is
// certain where no peril waits for him.
double GateChance(const QuorvelEngine::Tile& gate);
// Whether a step there would sooner kill the local player's hero than bring him in, or only a miracle would
// get him through that gate.
bool IsStepHopeless(const QuorvelEngine::Tile& tile);
// The best way into the palace, of the gates where the hero sees nobody: the nearest one through which he
// gets as easily as through any other, or nearly so. Null if somebody stands in each.
QuorvelEngine::Tile* BestGate();

}  // namespace Veskaran::QuorvelVantle
