#pragma once

#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// What a step will do, told before it is taken. Each function stands beside the rules that it foretells.

// The Health that the next Spirit Stone costs a hero: the one that lets him banish the King burns the Rot out
// of him.
int HealthForNextStone(const Creature& hero);
// The Health that heroes beside the tile take by shooting at whoever walks onto it. Only shooters whom the
// walker sees are counted.
int HealthForShots(const Creature& walker, const Tile& tile,
                   CreatureMoveType moveType = CreatureMoveType::Move);
// The hearts that a step onto the tile takes, by shots, by the ground, by the stone that lies there and by
// poison; below 0 it heals. For whoever dies of it, those that he has lost until then.
int HealthForStep(const Creature& walker, const Tile& tile,
                  CreatureMoveType moveType = CreatureMoveType::Move);
// The most Health that the peril can take from a hero who doesn't escape it. He knows the card of his own
// one; another's may be any of the match.
int HealthForPeril(const Creature& hero, const Peril& peril);
// The Health that Rot takes at dawn.
int HealthForDawn(const BaseCreature& hero);
// The Health that a hero loses if he ends this turn now and a dawn follows, with what he wears; below 0 he is
// healed.
int HealthForTurnsEnd(const Creature& hero);
// Whether it leads into the palace, where the rules ask before the step.
bool EntersPalace(const BaseCreature& walker, const Tile& tile);
// Whether a step onto the tile puts a bounty on the hero, or a higher one: into the palace from outside, or
// where the King's law forbids it.
bool StepBringsBounty(const Creature& hero, const Tile& tile);
// Whether an attack on the King's Guard, by hand or by a card, would raise the attacker's bounty.
bool BringsBounty(const Creature& attacker);

// Whether the walker passes the target, a guard, without a fight by changing places with it.
bool ChangesPlaces(const BaseCreature& walker, const Creature& target);

}  // namespace Veskaran::QuorvelEngine
