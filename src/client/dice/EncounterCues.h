#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "vantle/core/Hold.h"

// Helpers for all parts of an encounter's screen, which runs unseen for a player who isn't involved.

namespace Veskaran::QuorvelVantle {

bool IsEncounterSeen();
// How long a step of the screen takes that is authored with so many seconds. While nobody watches, the steps
// keep their order and take a share of their time.
float EncounterSeconds(float authored);
// Until the hold is given back, the steps of a screen that is seen take this share of their time.
Vantle::Hold HurryEncounter(const Vantle::Trackable& owner, float share);
// Whether the player presses anything: that hurries on what he only watches. In a lesson it turns its pages.
bool IsEncounterPressed();
// How many times as fast the dice roll while the screen is unseen; 1 while it is seen.
int DiceHaste();
void PlayIfSeen(const FMODAudioEvent& sound);
// One short pulse of the gamepad's two motors.
void Rumble(float left, float right);

}  // namespace Veskaran::QuorvelVantle
