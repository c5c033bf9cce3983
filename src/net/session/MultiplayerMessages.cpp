// What the controller says to its peers, and hears from them.

#include "net/session/MultiplayerMessages.h"

#include "common/core/Time.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/SessionClient.h"
#include "net/session/states/CountdownState.h"
#include "net/session/states/InRoomStates.h"
#include "net/session/states/SearchStates.h"
#include "shell/states/StateMachine.h"

namespace Veskaran::QuorvelVantle {

// Sends the session's messages and handles what peers say. A send operation creates a message and
// chooses who hears it; its handler gets the sender first, then the message's fields. Handlers
// that lead the room into a search obey the room's master alone and look at the state machine
// before they change anything. Commendations keep their tally on the player objects, while trades
// and gifts go on to listeners as events. Pings are a loop of their own: each answer returns the
// asker's time, from which the asker works out the round trip.
void MultiplayerController::SubscribeToMessages() {
    using Self = MultiplayerController;
    NetworkMessages::EnterFindGame::EventFrom.Add(this, &Self::OnEnterFindGame);
    NetworkMessages::SearchInRoom::EventFrom.Add(this, &Self::OnSearchInRoom);
    NetworkMessages::PlayerProfileChanged::EventFrom.Add(this, &Self::OnPlayerProfileChanged);
    NetworkMessages::StartCommendations::Event.Add(this, &Self::OnStartCommendations);
    NetworkMessages::EndCommendations::Event.Add(this, &Self::OnEndCommendations);
    NetworkMessages::PlayerCommendation::EventFrom.Add(this, &Self::OnPlayerCommendationMessage);
    NetworkMessages::TradeRequest::EventFrom.Add(this, &Self::OnTradeRequest);
    NetworkMessages::GiftItemReceived::EventFrom.Add(this, &Self::OnGiftItemReceived);
    if (!EnablePing) return;
    NetworkMessages::Ping::EnableTracing = NetworkMessages::PingResponse::EnableTracing = false;
    NetworkMessages::Ping::EventFrom.Add(this, &Self::OnPing);
    NetworkMessages::PingResponse::EventFrom.Add(this, &Self::OnPingResponse);
}

// A countdown has an end of its own, which can't be put off.
void MultiplayerController::OnEnterFindGame(const NetworkPlayerPtr& sender) {
    // FindGame sends this message to everybody and changes no state itself, so the master, too,
    // gets into his search through this handler.
    if (!IsMaster(sender) || !IsMatchmaking() || _stateMachine->IsCurrentState<CountdownState>()) return;
    if (Matchmaking()->SupportsRanked())
        _stateMachine->ChangeState<InRankedRoomState>();
    else
        _stateMachine->ChangeState<InRandomRoomState>();
}

// A stranger leaves, too, since he would inherit the room to which they may come back.
void MultiplayerController::OnSearchInRoom(const NetworkPlayerPtr& sender, const std::string& roomName) {
    if (!IsMaster(sender) || !_stateMachine->IsCurrentState<InRandomRoomState>()) return;
    // Whoever came in from a public search without friends doesn't follow the master. The room's
    // name goes unused here: this device leaves for a room of its own making.
    if (IsJoinedAsPublic && !IsOutWithFriends()) {
        Matchmaking()->ForsakeRoom();
        return CreateRandomRoom();
    }
    if (!_players->IsRoomOfFriends()) return;
    // Name and head count are taken before the state changes, while Room() and the list of friends
    // still describe the room that is being left.
    _roomOfFriends = Room()->Name();
    _friendsOut = _players->Friends().size();
    _stateMachine->GetState<JoinPublicRoomState>()->Enter(roomName, JoinAs::Unknown);
}

// Profiles.

void MultiplayerController::OnLocalProfileChanged() {
    // Outside a room there is nobody to tell.
    if (IsInRoom()) NetworkMessages::PlayerProfileChanged::Create()->SendToOthers();
}

void MultiplayerController::OnPlayerProfileChanged(const NetworkPlayerPtr& sender) {
    // The message has no fields, so it only says that something is new; the profile itself is
    // refreshed through the client.
    _client->RefreshProfile(sender);
}

// Commendations, trades and gifts.

void MultiplayerController::StartCommendations() const {
    NetworkMessages::StartCommendations::Create()->SendToAll();
}

void MultiplayerController::EndCommendations() const {
    NetworkMessages::EndCommendations::Create()->SendToAll();
}

void MultiplayerController::SendCommendation(const NetworkPlayerPtr& target) const {
    NetworkMessages::PlayerCommendation::Create(target)->SendToAll();
}

// Everybody has one commendation to give, and none for themselves.
void MultiplayerController::OnPlayerCommendationMessage(const NetworkPlayerPtr& sender,
                                                        const NetworkPlayerPtr& target) {
    // The order matters. A vote for oneself is dropped before the exchange and costs nothing, but
    // one with a null target has spent the sender's only vote. If A names B and then C, the second
    // exchange returns true, so B has 1 and C stays at 0.
    if (target == sender || std::exchange(sender->CommendationSent, true) || !target) return;
    ++target->CommendationCount;
    Events::CommendationReceived.Raise(sender, target);
}

void MultiplayerController::SendTradeRequest(const NetworkPlayerPtr& target, const std::string& itemId,
                                             uint64_t itemInstanceId) const {
    // This goes to the target alone, unlike a gift's message, which all the others hear.
    NetworkMessages::TradeRequest::Create(itemId, itemInstanceId)->Send(target);
}

void MultiplayerController::OnTradeRequest(const NetworkPlayerPtr& sender, const std::string& itemId,
                                           uint64_t itemInstanceId) {
    Events::TradeRequestReceived.Raise(sender, itemId, itemInstanceId);
}

void MultiplayerController::SendGiftItemReceived(const NetworkPlayerPtr& gifter, const std::string& itemId,
                                                 uint64_t itemInstanceId) const {
    NetworkMessages::GiftItemReceived::Create(gifter, itemId, itemInstanceId)->SendToOthers();
}

void MultiplayerController::OnGiftItemReceived(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& gifter,
                                               const std::string& itemId, uint64_t itemInstanceId) {
    // The gifter is a field beside the sender and may come as null; then no event is raised, so
    // listeners needn't test for it.
    if (gifter) Events::GiftItemReceived.Raise(sender, gifter, itemId, itemInstanceId);
}

// The round trip on the direct channel.

Vantle::Routine MultiplayerController::PingCoroutine() {
    for (;;) {
        // The loop goes on outside a room, too, so after a join the first ping leaves within one
        // SecondsPerPing.
        if (IsInRoom()) BroadcastPing();
        co_await Vantle::Seconds(SecondsPerPing);
    }
}

void MultiplayerController::BroadcastPing() {
    // The number is taken once per round, so all pings of one round carry the same.
    const int count = _pingCount++;
    if (!EnablePing) return;
    for (const NetworkPlayerPtr& player : Matchmaking()->JoinedRelayPlayers())
        NetworkMessages::Ping::Create(LocalNetworkPlayer(), count, Time::RealTimeSinceStart())->Send(player);
}

void MultiplayerController::OnPing(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& originator,
                                   int count, float originatorTime) {
    // Only a ping that names its own sender is answered. The asker's time goes back untouched,
    // since the two devices' clocks needn't agree.
    if (originator == sender)
        NetworkMessages::PingResponse::Create(LocalNetworkPlayer(), count, originatorTime)->Send(sender);
}

void MultiplayerController::OnPingResponse(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& responder,
                                           int, float originatorTime) {
    if (responder != sender) return;
    responder->LastPingTime = Time::RealTimeSinceStart();
    // Both times are from this device's clock. A ping that left at 12.50 and is answered at 12.58
    // gives 0.08 seconds, whatever the responder's clock says.
    responder->Ping = responder->LastPingTime - originatorTime;
}

}  // namespace Veskaran::QuorvelVantle
