#include "net/messages/NetworkTransportPhoton.h"

#include <algorithm>

#include "common/core/Time.h"
#include "common/logging/Complaints.h"
#include "common/logging/Log.h"
#include "common/text/ParseNumber.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoomPhoton.h"
#include "net/service/RoomClient.h"

namespace Veskaran::VantleCommon {

NetworkTransportPhoton::NetworkTransportPhoton(Matchmaking& matchmaking, RoomClient& client)
    : NetworkTransport(matchmaking), _client(client) {
    client.EventReceived.Add(this, &NetworkTransportPhoton::OnEvent);
}

bool NetworkTransportPhoton::Send(NetworkPlayerId fromId, MessageTarget targets,
                                  const NetworkPlayerPtr& target, std::string_view data) {
    if (targets == MessageTarget::Player) return NetworkTransport::Send(fromId, targets, target, data);
    ReceiverGroup receivers = ReceiverGroup::Others;
    if (targets == MessageTarget::ToMaster) receivers = ReceiverGroup::MasterClient;
    if (targets == MessageTarget::All || (targets == MessageTarget::Others && fromId != LocalId()))
        receivers = ReceiverGroup::All;
    return _client.RaiseEvent({EventCode, receivers, {}, std::string(data)});
}

bool NetworkTransportPhoton::SendOpenly(std::string_view data) {
    return _client.RaiseEvent({EventNotice::OpenCode, ReceiverGroup::Others, {}, std::string(data)});
}

bool NetworkTransportPhoton::SendToPlayer(const NetworkPlayerPtr& target, std::string_view data) {
    return _client.RaiseEvent({EventCode, ReceiverGroup::Actors, {ActorOf(target->Id())}, std::string(data)});
}

void NetworkTransportPhoton::OnEvent(const EventNotice& event) {
    if (event.Code == EventNotice::SilenceCode) return OnSilence(event);
    const bool isOpen = event.Code == EventNotice::OpenCode;
    if ((event.Code != EventCode && !isOpen) || event.Content.empty() || !_client.Room()) return;
    const bool isMember = _client.Room()->Find(event.Sender);
    const NetworkPlayerPtr player = isMember ? _matchmaking.FindPlayerById(IdOfActor(event.Sender)) : nullptr;
    if (player) return OnReceive(player, event.Content, isOpen);
    if (static Common::Complaints complaints; !complaints.MayWrite()) return;
    // Only a warning, since a kicked player goes on talking, and two can't put each other out of a room.
    if (isMember)
        Log::Warn("OnEvent: received a packet from unknown player: {0}", event.Sender);
    else
        Log::Error("OnEvent: received a packet from unknown photon player: {0}", event.Sender);
}

void NetworkTransportPhoton::OnSilence(const EventNotice& news) {
    const NetworkPlayerPtr player = _matchmaking.FindPlayerById(IdOfActor(news.Sender));
    if (!player) return;
    if (news.Content.empty()) return player->SetConnectionTimedOut(false);
    constexpr int LongestSilence = 600;
    const int secondsLeft = Common::ParseNumber<int>(news.Content).value_or(0);
    player->GivenUpTime = Time::RealTimeSinceStart() + float(std::clamp(secondsLeft, 0, LongestSilence));
    player->IsNobodyHeard = _client.SecondsOfSilenceLeft().has_value();
    OnConnectionFailure(player->Id(), player, NetworkErrorCode::Timeout);
}

}  // namespace Veskaran::VantleCommon
