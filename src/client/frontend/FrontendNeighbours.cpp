#include "client/frontend/FrontendNeighbours.h"

#include "client/frontend/FrontendManager.h"

namespace Veskaran::QuorvelVantle {

FrontendStore& FrontendStore::Get() { return *FrontendManager::Instance()->StorePanel; }
FrontendRewards& FrontendRewards::Get() { return *FrontendManager::Instance()->Rewards; }

}  // namespace Veskaran::QuorvelVantle
