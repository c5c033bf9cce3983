#include "engine/core/GameClient.h"

namespace Veskaran::QuorvelEngine {

namespace {

GameClient idleClient;
GameClient* currentClient = &idleClient;

}  // namespace

GameClient* GameClient::Instance() { return currentClient; }

void GameClient::SetInstance(GameClient* client) { currentClient = client ? client : &idleClient; }

}  // namespace Veskaran::QuorvelEngine
