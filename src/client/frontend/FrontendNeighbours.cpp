#include "client/frontend/FrontendNeighbours.h"

#include "client/hub/MetaGame.h"
#include "shell/app/App.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

namespace {

template <class T>
T& OrNeutral(T* found) {
    static T neutral;
    return found ? *found : neutral;
}

template <class T>
T& InScene() {
    const std::vector<T*> found = World::FindAll<T>(World::Inactive::Include);
    return OrNeutral<T>(found.empty() ? nullptr : found.front());
}

}  // namespace

FrontendLobby& FrontendLobby::Get() { return *MetaGame::Instance()->Service<FrontendLobby>(); }
FrontendBrawl& FrontendBrawl::Get() { return OrNeutral(MetaGame::Instance()->Service<FrontendBrawl>()); }
FrontendStore& FrontendStore::Get() { return InScene<FrontendStore>(); }
FrontendRewards& FrontendRewards::Get() { return InScene<FrontendRewards>(); }

}  // namespace Veskaran::QuorvelVantle
