#include "net/matchmaking/NetworkManager.h"

#include "common/core/CommandLine.h"
#include "common/logging/Log.h"
#include "net/matchmaking/MatchmakingPhoton.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(NetworkManager, ServerAddress, BannedPlayers, PublicLobby, PublicAfkLobby)

Matchmaking* NetworkManager::Primary() { return HasInstance() ? Instance()->Matchmaking.Target() : nullptr; }

void NetworkManager::InitSingletonInstance() {
    Vantle::SceneObject& object = Vantle::World::NewObject("NetworkMatchmaking", &Transform());
    for (const std::string name :
         {"MatchmakingVNet", "MatchmakingPlayFabClient", "MatchmakingPlayFabServer", "MatchmakingSteam"})
        if (Common::CommandLine::HasCommandLineArg("-" + name)) return Log::Error("{0} unavailable", name);
    auto& matchmaking = object.AddComponent<MatchmakingPhoton>();
    matchmaking.ServerAddress =
        Common::CommandLine::GetCommandLineArgString("-server").value_or(ServerAddress);
    Matchmaking = &matchmaking;
}

void NetworkManager::Disconnect() {
    if (Matchmaking) Matchmaking->Disconnect();
    if (MatchmakingSecondary) MatchmakingSecondary->Disconnect();
}

}  // namespace Veskaran::VantleCommon
