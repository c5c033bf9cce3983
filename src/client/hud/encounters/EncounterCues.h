#pragma once

#include "client/audio/FMODAudioEvent.h"

// What all parts of an encounter's screen need. It runs unseen for a player who has no part in it.

namespace Veskaran::QuorvelVantle {

bool IsEncounterSeen();
void PlayIfSeen(const FMODAudioEvent& sound);
// One short pulse of the gamepad's two motors.
void Rumble(float left, float right);

}  // namespace Veskaran::QuorvelVantle
