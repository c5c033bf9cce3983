#pragma once

namespace Veskaran::QuorvelEngine {
class Creature;
}

// What the creatures ask of the dice on the table. As long as every roll is the presenter's quick one, nobody
// would hear them call for theirs, so they don't.
namespace Veskaran::QuorvelVantle::PhysicalDice {

inline bool AreInUse() { return false; }
inline bool CreatureHasRolled(const QuorvelEngine::Creature*) { return true; }

}  // namespace Veskaran::QuorvelVantle::PhysicalDice
