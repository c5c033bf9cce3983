#include "client/frontend/FrontendNeighbours.h"

#include "client/frontend/FrontendManager.h"
#include "client/hub/MetaGame.h"

namespace Veskaran::QuorvelVantle {

FrontendLobby& FrontendLobby::Get() { return *MetaGame::Instance()->Service<FrontendLobby>(); }
FrontendStore& FrontendStore::Get() { return *FrontendManager::Instance()->StorePanel; }
FrontendRewards& FrontendRewards::Get() { return *FrontendManager::Instance()->Rewards; }

}  // namespace Veskaran::QuorvelVantle
