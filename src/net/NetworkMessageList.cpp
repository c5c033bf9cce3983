#include "net/NetworkMessageList.h"

#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/MatchmakingCommon.h"
#include "net/relay/RelayMessages.h"

namespace Veskaran::VantleCommon {

namespace {

template <class... T>
std::array<const NetworkMessageClass*, sizeof...(T)> ClassesOf() {
    return {&T::StaticClass()...};
}

}  // namespace

std::span<const NetworkMessageClass* const> AllNetworkMessages() {
    using Match = QuorvelEngine::NetworkMessages;
    using Relay = RelayMessages;
    static const auto classes = ClassesOf<
        Match::GameEvent, Match::GameEventToAuthority, MatchmakingCommon::NetworkMessages::KickPlayer,
        Relay::ConfirmPlayerConnect, Relay::ConfirmPlayerConnectResponse, Relay::EnterHandshakeState,
        Relay::ExitHandshakeState, Relay::PeerMessage, Relay::ResendPeerMessages, Relay::HostMessage,
        Relay::ResendHostMessages, Relay::ConfirmHostMessage, Relay::EnterPeerState, Relay::EnterHostState,
        Relay::ChangeRelayHost, Relay::ConfirmChangeHost, Relay::RelayPing, Relay::RelayPingResponse>();
    return classes;
}

}  // namespace Veskaran::VantleCommon
