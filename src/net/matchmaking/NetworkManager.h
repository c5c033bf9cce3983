#pragma once

#include <string>
#include "common/core/SceneBehaviourSingleton.h"
#include "common/saving/Saved.h"

namespace Veskaran::VantleCommon {

class Matchmaking;

// Creates the matchmaking back-end, and is where everything finds it.
class NetworkManager : public Common::SceneBehaviourSingleton<NetworkManager> {
public:
    // "HOST[:PORT]" of the room server; the flag "-server" comes before it. Empty: the game keeps the rooms
    // itself.
    std::string ServerAddress;

    // For a service that keeps such lists itself.
    std::vector<uint64_t> BannedPlayers;
    std::string PublicLobby, PublicAfkLobby;

    // The first is null only after a flag that asks for a back-end which isn't offered. The others are for
    // platforms with a second service.
    Vantle::WeakReference<VantleCommon::Matchmaking> Matchmaking, MatchmakingSecondary, MatchmakingInvite,
        MatchmakingInviteSecondary;

    // The first back-end; null while there is no manager, and none is made for the asking.
    static VantleCommon::Matchmaking* Primary();

    void Disconnect();

protected:
    void InitSingletonInstance() override;

    SAVED_RECORD(NetworkManager)
};

}  // namespace Veskaran::VantleCommon
