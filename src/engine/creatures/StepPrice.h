#pragma once

namespace Veskaran::QuorvelEngine {

class Creature;
class Tile;

// What a step will do, told before it is taken. These stand beside the rules that they foretell.

// The Health that the next Spirit Stone costs a hero: the one that lets him banish the King burns the Rot out
// of him.
int HealthForNextStone(const Creature& hero);
// The hearts that a step onto the tile takes, by the ground, by the stone that lies there and by poison;
// below 0 it heals. For whoever dies of it, those that he has lost until then.
int HealthForStep(const Creature& walker, const Tile& tile);

}  // namespace Veskaran::QuorvelEngine
