#include "net/messages/NetworkTransport.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

bool NetworkTransport::Send(NetworkPlayerId fromId, MessageTarget targets, const NetworkPlayerPtr& target,
                            std::string_view data) {
    if (targets == MessageTarget::Player)
        return Log::CheckError(LogTag::None, target != nullptr, "Attempt to send message to null player") &&
               SendToPlayer(target, data);
    if (fromId == NetworkPlayerId::Invalid) fromId = LocalId();
    NetworkPlayerList addressees = _matchmaking.Players();
    std::erase_if(addressees, [&](const NetworkPlayerPtr& player) {
        return targets == MessageTarget::ToMaster
                   ? player != _matchmaking.MasterPlayer()
                   : targets == MessageTarget::Others && player->Id() == fromId;
    });
    bool isSent = Log::CheckError(LogTag::None, targets != MessageTarget::ToMaster || !addressees.empty(),
                                  "Failed to send packet to master {0}", targets);
    for (const NetworkPlayerPtr& player : addressees) isSent &= SendToPlayer(player, data);
    return isSent;
}

void NetworkTransport::OnReceive(const NetworkPlayerPtr& fromPlayer, std::string_view data, bool isOpen) {
    if (fromPlayer) {
        fromPlayer->ConnectionLostTime = Time::RealTimeSinceStart();
        fromPlayer->SetConnectionTimedOut(false);
    }
    if (ReceiveHandler) ReceiveHandler(fromPlayer, data, isOpen);
}

void NetworkTransport::OnConnectionFailure(NetworkPlayerId playerId, const NetworkPlayerPtr& player,
                                           NetworkErrorCode error) {
    if (player && error == NetworkErrorCode::Timeout) {
        player->ConnectionLostTime = Time::RealTimeSinceStart();
        player->SetConnectionTimedOut(true);
    }
    ConnectionFailure.Raise(playerId, error);
}

NetworkPlayerId NetworkTransport::LocalId() const {
    const NetworkPlayerPtr local = _matchmaking.Player();
    return local ? local->Id() : NetworkPlayerId::Invalid;
}

}  // namespace Veskaran::VantleCommon
