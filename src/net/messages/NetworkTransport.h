#pragma once

#include "common/core/NetworkPlayerId.h"
#include "common/weak/WeakEvent.h"
#include "net/NetworkErrorCode.h"
#include "net/messages/NetworkMessageReceipt.h"

namespace Veskaran::VantleCommon {

class Matchmaking;

// Moves bytes between the players of a back-end's room.
class NetworkTransport : public Vantle::Trackable {
public:
    explicit NetworkTransport(Matchmaking& matchmaking) : _matchmaking(matchmaking) {}
    virtual ~NetworkTransport() = default;

    Common::Callback<void(const NetworkPlayerPtr& fromPlayer, std::string_view data, bool isOpen)>
        ReceiveHandler;
    Common::WeakEvent<NetworkPlayerId, NetworkErrorCode> ConnectionFailure;
    bool PauseReceiveMessages = false;  // a wish that no transport heeds

    virtual void Update() {}
    // Sends the data as it stands, to each addressee by itself. An invalid sender is the local player.
    virtual bool Send(NetworkPlayerId fromId, MessageTarget targets, const NetworkPlayerPtr& target,
                      std::string_view data);
    // Sends the data to all others in the room. The service itself sees to it that they reach each of them.
    virtual bool SendOpenly(std::string_view data) {
        return Send(LocalId(), MessageTarget::Others, nullptr, data);
    }
    virtual bool SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) = 0;
    virtual void RemovePlayer(NetworkPlayerId) {}

protected:
    void OnReceive(const NetworkPlayerPtr& fromPlayer, std::string_view data, bool isOpen = false);
    void OnConnectionFailure(NetworkPlayerId playerId, const NetworkPlayerPtr& player,
                             NetworkErrorCode error);
    NetworkPlayerId LocalId() const;

    Matchmaking& _matchmaking;
};

}  // namespace Veskaran::VantleCommon
