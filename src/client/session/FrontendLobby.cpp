#include "client/session/FrontendLobby.h"

#include "client/session/MetaGame.h"

namespace Veskaran::QuorvelVantle {

FrontendLobby& FrontendLobby::Get() { return *MetaGame::Instance()->Service<FrontendLobby>(); }

}  // namespace Veskaran::QuorvelVantle
