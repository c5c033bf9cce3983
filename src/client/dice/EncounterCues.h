#pragma once

#include "client/audio/FMODAudioEvent.h"

// What all parts of an encounter's screen need. It runs unseen for a player who has no part in it.

namespace Veskaran::QuorvelVantle {

bool IsEncounterSeen();
// How long a step of the screen takes that is authored with so many seconds. While nobody watches, the steps
// keep their order and take a share of their time.
float EncounterSeconds(float authored);
// How many times as fast its dice roll as those that are seen.
int DiceHaste();
void PlayIfSeen(const FMODAudioEvent& sound);
// One short pulse of the gamepad's two motors.
void Rumble(float left, float right);

}  // namespace Veskaran::QuorvelVantle
