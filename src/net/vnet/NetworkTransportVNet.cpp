/*
 * Moves messages over a client/server room by wrapping them in VNetCustomMessage packets. A
 * client's bytes go out through the matchmaking's Client(), a server's through its Server() to one
 * player at a time. Incoming ones arrive by the room's CustomMessageReceived event, so a room is
 * heard only after ListenTo has been called for it.
 */
#include "net/vnet/NetworkTransportVNet.h"

#include "common/logging/Log.h"
#include "net/vnet/MatchmakingVNetCommon.h"
#include "net/vnet/NetworkRoomVNetClient.h"
#include "net/vnet/NetworkRoomVNetServer.h"

namespace Veskaran::VantleCommon {

NetworkTransportVNet::NetworkTransportVNet(MatchmakingVNetCommon& matchmaking)
    : NetworkTransport(matchmaking), _backEnd(matchmaking) {}

void NetworkTransportVNet::ListenTo(NetworkRoomVNetCommon& room) {
    room.CustomMessageReceived.Add(this, &NetworkTransportVNet::OnReceiveBytes);
}

bool NetworkTransportVNet::Send(NetworkPlayerId fromId, MessageTarget targets, const NetworkPlayerPtr& target,
                                std::string_view data) {
    // The sender is LocalId(), since the server drops a message whose Sender is not the player of
    // that connection. Without a client the check fails and nothing is sent.
    if (targets == MessageTarget::ToMaster) {
        const VNetCustomMessage message{uint64_t(LocalId()), std::string(data)};
        return Log::CheckError(LogTag::None, _backEnd.Client() != nullptr,
                               "Failed to send packet to master {0}", target) &&
               _backEnd.Client()->Send(ServerMsgType::CustomMessage, message);
    }
    // Without a server, only MessageTarget::Player gets past this check.
    return Log::CheckError(LogTag::None, targets == MessageTarget::Player || _backEnd.Server(),
                           "Cannot to send to all from client only connection") &&
           NetworkTransport::Send(fromId, targets, target, data);
}

// The server tells the others what concerns them.
bool NetworkTransportVNet::SendOpenly(std::string_view data) {
    return Send(LocalId(), _backEnd.Server() ? MessageTarget::Others : MessageTarget::ToMaster, nullptr,
                data);
}

bool NetworkTransportVNet::SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) {
    const VNetCustomMessage message{uint64_t(LocalId()), std::string(data)};
    // The target is read only where there is a server, and must not be null there.
    const bool isSent =
        _backEnd.Server() && _backEnd.Server()->SendTo(target->Id(), ServerMsgType::CustomMessage, message);
    return Log::CheckError(LogTag::None, isSent, "Player has no connection: {0}", target);
}

void NetworkTransportVNet::OnReceiveBytes(const VNetCustomMessage& message) {
    // An id that matches no player gives null here, and the message is then logged and dropped.
    const NetworkPlayerPtr sender = _matchmaking.FindPlayerById(NetworkPlayerId(message.Sender));
    if (Log::CheckError(LogTag::None, sender != nullptr,
                        "OnReceiveBytes: received a packet from unknown player: {0}", message.Sender))
        OnReceive(sender, message.Payload);
}

}  // namespace Veskaran::VantleCommon
