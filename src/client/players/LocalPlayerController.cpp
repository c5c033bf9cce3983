#include "client/players/LocalPlayerController.h"

#include "client/match/PlayerInput.h"
#include "engine/core/BaseGame.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void LocalPlayerController::OnWake() {
    PlayerController::OnWake();
    _messageRegister.Add<Creature::Message::DeathEnd>(this, &LocalPlayerController::OnDeathEnd);
}

void LocalPlayerController::OnDeathEnd(Creature* creature, TransactionPtr transaction) {
    if (creature == Player()->Creature() && Player()->IsOnTurn())
        StartRoutine(EndTurnAfterDeath(transaction));
}

Vantle::Routine LocalPlayerController::EndTurnAfterDeath(TransactionPtr transaction) {
    HeldTransaction death(transaction);
    co_await Vantle::Seconds(DeathEndTurnDelay);
    Message::DeathComplete::Send(LogTag::GameplayVisualization);
    // First, or the encounter that ends with it would ask for an action in a turn that is ending.
    death.Complete();
    const BaseGame& game = *BaseGame::Instance();
    // In a match with others, its last event may take a while.
    const NetworkGameEventManager& events = *game.NetworkGameEventManager();
    const EventClass& encounterEnd = NetworkGameEvents::EndTileEncounter::Class();
    co_await Vantle::Until([&] { return !events.IsUnderWay(encounterEnd); });
    if (Player()->IsOnTurn() && game.IsKingAlive() && game.GameplayState() != GameplayState::EndingTurn)
        PlayerInput::Instance()->CompleteTurn(true);
}

}  // namespace Veskaran::QuorvelVantle
