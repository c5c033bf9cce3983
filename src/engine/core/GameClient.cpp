/*
 * Holds the client that the rules talk to. A shared idle client takes the place of a null one, so
 * Instance can be called through without a check.
 */
#include "engine/core/GameClient.h"
#include "vantle/core/Routine.h"

namespace Veskaran::QuorvelEngine {

namespace {

GameClient idleClient;
GameClient* currentClient = &idleClient;

}  // namespace

GameClient* GameClient::Instance() { return currentClient; }

void GameClient::SetInstance(GameClient* client) { currentClient = client ? client : &idleClient; }

// The task has finished and onComplete has run by the time this returns.
void GameClient::RegisterTask(Vantle::Routine task, std::function<void()> onComplete) {
    task.RunToEnd();
    onComplete();
}

}  // namespace Veskaran::QuorvelEngine
