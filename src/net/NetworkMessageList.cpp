#include "net/NetworkMessageList.h"

#include "engine/events/EventWire.h"
#include "net/PlayerChat.h"
#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/MatchmakingCommon.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/relay/RelayMessages.h"
#include "net/session/MatchmakingChat.h"
#include "net/session/MultiplayerMessages.h"
#include "net/session/PlayerSelectionMessages.h"
#include "net/session/PlayerSetup.h"
#include "net/session/states/CountdownState.h"
#include "net/session/states/SetupStates.h"
#include "net/vnet/VNetMessages.h"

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
    using namespace QuorvelVantle;
    using Session = MultiplayerController::NetworkMessages;
    using Countdown = CountdownState::NetworkMessages;
    using Choice = PlayerSelectionState::NetworkMessages;
    using Selection = PlayerSelection::NetworkMessages;
    using Setup = PlayerSetup::NetworkMessages;
    static const auto classes = ClassesOf<
        Match::GameEvent, Match::GameEventToAuthority, MatchmakingCommon::NetworkMessages::KickPlayer,
        Relay::ConfirmPlayerConnect, Relay::ConfirmPlayerConnectResponse, Relay::EnterHandshakeState,
        Relay::ExitHandshakeState, Relay::PeerMessage, Relay::ResendPeerMessages, Relay::HostMessage,
        Relay::ResendHostMessages, Relay::ConfirmHostMessage, Relay::EnterPeerState, Relay::EnterHostState,
        Relay::ChangeRelayHost, Relay::ConfirmChangeHost, Relay::RelayPing, Relay::RelayPingResponse,
        Session::EnterFindGame, Session::SearchInRoom, Session::PlayerProfileChanged,
        Session::StartCommendations, Session::EndCommendations, Session::PlayerCommendation,
        Session::TradeRequest, Session::GiftItemReceived, Session::Ping, Session::PingResponse,
        MatchmakingChat::NetworkMessages::MatchmakingChatMessage,
        InRoomState::NetworkMessages::MatchmakingCountdown, Countdown::CountdownTick,
        Countdown::CountdownCancel, Countdown::CountdownExpired, Countdown::CountdownLaunch,
        BeginMatchState::NetworkMessages::AllPlayersReady, Choice::PlayerSetupCountdown,
        Choice::AllPlayersReady, Selection::RequestChange, Selection::ChangeAccepted,
        Selection::ChangeRejected, Selection::MasterSelectionChanged, Setup::SetPlayerGameState,
        Setup::TransitionFromLoadingToGame, PlayerChat::NetworkMessages::PlayerChatMessage>();
    return classes;
}

std::unique_ptr<NetworkSerializerCompact> NewNetworkSerializer(std::string_view playerClass) {
    std::vector<Common::WireType> others = QuorvelEngine::EventWireTypes();
    others.push_back(Common::WireType::Of(Common::TypeOf<PlayerControlMessage>()));
    return std::make_unique<NetworkSerializerCompact>(AllNetworkMessages(), std::string(playerClass),
                                                      std::move(others));
}

}  // namespace Veskaran::VantleCommon
