/*
 * Takes the list of players and leaves every one unchanged.
 */
#include "engine/quests/PlayerAccoladesController.h"

namespace Veskaran::QuorvelEngine {

void PlayerAccoladesController::ConfigurePlayerAccolades(const std::vector<Player*>&) const {}

}  // namespace Veskaran::QuorvelEngine
