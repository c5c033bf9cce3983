#pragma once

#include "engine/Forward.h"

// The keys and buttons that send the board's camera to a creature or a place.
namespace Veskaran::QuorvelVantle {

class MapCameraController;

void FocusByKeyboard(MapCameraController& camera);
// True while one of the gamepad's buttons for this is at work, which leaves the stick idle.
bool FocusByGamepad(MapCameraController& camera);

// The visible turn taker after or before this one, or else the local player's hero.
QuorvelEngine::Creature* CalculateNextCreature(const QuorvelEngine::Creature* from);
QuorvelEngine::Creature* CalculatePreviousCreature(const QuorvelEngine::Creature* from);

}  // namespace Veskaran::QuorvelVantle
