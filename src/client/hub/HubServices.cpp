/*
 * Applies the default gameplay modifiers from the asset database to the current match; both
 * singletons must already exist.
 */
#include "client/hub/HubServices.h"

#include "assets/GameDatabaseManager.h"
#include "assets/MatchConfig.h"
#include "engine/core/Game.h"

namespace Veskaran::QuorvelVantle {

void SingleplayerRules::GameplayModifiersBeginMatch() {
    using namespace QuorvelEngine;
    SetupDefaultGameplayModifiers(*GameDatabaseManager::Instance(), *Game::Instance());
}

}  // namespace Veskaran::QuorvelVantle
