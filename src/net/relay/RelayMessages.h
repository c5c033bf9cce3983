#pragma once

#include "net/messages/NetworkMessage.h"

namespace Veskaran::VantleCommon {

// The relay's numbers. Each kind is a parameter type of its own on the wire, and is printed as a plain
// number.
enum RelayHostId : MessageNumber {};
enum RelayPeerId : MessageNumber {};
enum HandshakeId : int32_t {};  // counts a room's elections from 1
inline QUORVEL_ENUM_INFO(RelayHostId, "");
inline QUORVEL_ENUM_INFO(RelayPeerId, "");
inline QUORVEL_ENUM_INFO(HandshakeId, "");

// The messages between the relays of a room. Those that settle the order or the host are open, so that a
// sender can't tell each of the others something else.
struct RelayMessages {
    struct ConfirmPlayerConnect : NetworkMessageOf<ConfirmPlayerConnect> {};
    struct ConfirmPlayerConnectResponse : NetworkMessageOf<ConfirmPlayerConnectResponse> {};
    // The first id that the sender holds, and the next one that it expects or gives.
    struct EnterHandshakeState
        : OpenNetworkMessageOf<EnterHandshakeState, RelayHostId, RelayHostId, HandshakeId> {};
    struct ExitHandshakeState
        : OpenNetworkMessageOf<ExitHandshakeState, RelayHostId, RelayHostId, HandshakeId> {};
    struct PeerMessage : OpenNetworkMessageOf<PeerMessage, NetworkMessagePtr> {};
    struct HostMessage : OpenNetworkMessageOf<HostMessage, NetworkMessagePtr> {};
    // The first and the last missing id.
    struct ResendPeerMessages : NetworkMessageOf<ResendPeerMessages, RelayPeerId, RelayPeerId> {};
    struct ResendHostMessages : NetworkMessageOf<ResendHostMessages, RelayHostId, RelayHostId> {};
    // The last id dispatched, and the last one sent. The sender's next message follows that.
    struct ConfirmHostMessage : OpenNetworkMessageOf<ConfirmHostMessage, RelayHostId, RelayPeerId> {};
    struct EnterPeerState : NetworkMessageOf<EnterPeerState> {};
    struct ChangeRelayHost : NetworkMessageOf<ChangeRelayHost, NetworkPlayerPtr> {};
    // No code listens to these two messages. They pass through the relay so that the new host sees what it
    // has missed.
    struct EnterHostState : NetworkMessageOf<EnterHostState> {};
    struct ConfirmChangeHost : NetworkMessageOf<ConfirmChangeHost, NetworkPlayerPtr> {};
    // The speaker, the ping's number, and the time on the originator's clock.
    struct RelayPing : NetworkMessageOf<RelayPing, NetworkPlayerPtr, int, float> {};
    struct RelayPingResponse : NetworkMessageOf<RelayPingResponse, NetworkPlayerPtr, int, float> {};
};

}  // namespace Veskaran::VantleCommon
