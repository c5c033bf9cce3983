#pragma once

#include <memory>
#include <string_view>

#include "common/core/Platform.h"
#include "net/NetworkErrorCode.h"
#include "net/session/MultiplayerService.h"

namespace Veskaran::QuorvelEngine {
class RoomMatchNetwork;
}

namespace Veskaran::QuorvelVantle {

struct QueuedPlayer;

// Keeps the PreGameQueue in step with the room, and at last makes the match's seats of it.
class MatchmakingPlayers : public MultiplayerService {
public:
    using NetworkPlayerList = VantleCommon::NetworkPlayerList;

    MatchmakingPlayers();
    ~MatchmakingPlayers() override;

    bool IsMatchmaking() const;
    bool IsMatchWithFriends() const;
    // Whether the player or one of his friends leads the room. A stranger may inherit it.
    bool IsRoomOfFriends() const;
    NetworkPlayerList Friends() const;
    // Players who have come from the same room of friends, also into one of strangers.
    NetworkPlayerList Companions() const;
    void Clear();

    // Computer players. Only the master has a say.

    static bool IsAIEnabledInPublic() { return Common::Platform::IsMobilePlatform(); }
    bool IsAIEnabled() const;
    // Gives all free seats to computer players, but for those that the fewest people need.
    void RecruitAI();
    void DismissAI();
    void RefreshQueueAIPlayers();
    // Makes the queue anew from the room as it is now. Nobody is queued while a match is made.
    void RefreshQueue();

    bool IsAllPlayersReady() const { return GetNotReadyPlayers().empty(); }
    NetworkPlayerList GetNotReadyPlayers() const;
    NetworkPlayerList GetNotJoinedRelayPlayers() const;
    void KickAllUnreadyPlayers();

    // The match exists, without seats. Every peer gives out the same ones.
    void BeginMatch();
    // To be called once the heroes are chosen: the match's events count from here on.
    void HearMatch();

    // For the controller.
    void OnJoinedRoom();
    void OnLeftRoom() { Clear(); }
    void OnPlayerJoined(const NetworkPlayerPtr& player);
    void OnPlayerLeft(const NetworkPlayerPtr& player, VantleCommon::NetworkErrorCode error);
    void OnMasterPlayerSwitched(const NetworkPlayerPtr& newMaster);
    // Tells in the room's chat who leads the room.
    void AnnounceHost(const NetworkPlayerPtr& host) const;
    void OnRoomPropertiesChanged();

private:
    void Announce(std::string_view key, const NetworkPlayerPtr& player) const;
    // If there are computer players in the room, they take the seats that people leave, and make way for
    // whoever comes.
    void RefillSeats();
    void Seat(const QueuedPlayer& entry) const;

    std::unique_ptr<QuorvelEngine::RoomMatchNetwork> _matchNetwork;  // of the last match that was made
};

}  // namespace Veskaran::QuorvelVantle
