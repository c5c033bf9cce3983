/*
 * Declares the single call that registers the HUD's game states.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterGameStates();

}  // namespace Veskaran::QuorvelVantle
