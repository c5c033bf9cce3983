/*
 * Carries a match's events to and from the relay. What is sent is only queued on the socket; the
 * bytes move while ReceiveNext or Finish exchanges with the relay. ReceiveNext reports that this
 * process is ready, waits for one message and gives it to the game, so the match advances by one
 * message a call.
 */
#include "net/LocalMatchNetwork.h"

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/core/Game.h"
#include "engine/core/PlayerManager.h"
#include "engine/events/EventWire.h"
#include "engine/events/NetworkGameEventManager.h"

namespace Veskaran::QuorvelEngine {

void LocalMatchNetwork::SendToAll(const NetworkGameEventPtr& networkGameEvent, Road) {
    Send(LocalMessage::Kind::Event, EncodeEvent(*networkGameEvent));
}

void LocalMatchNetwork::SendToMaster(const NetworkGameEventPtr& networkGameEvent) {
    // The relay passes this to every unfinished peer as well; ReceiveEvent drops it wherever the
    // game isn't the authority.
    Send(LocalMessage::Kind::EventToAuthority, EncodeEvent(*networkGameEvent));
}

std::optional<float> LocalMatchNetwork::SecondsSincePing(PlayerId seat) const {
    return Common::Contains(_seats, seat) ? std::optional(0.0f) : std::nullopt;
}

bool LocalMatchNetwork::ReceiveNext() {
    // Ready is queued behind the events sent since the last message, so the relay has those before
    // it counts this peer as ready.
    Send(LocalMessage::Kind::Ready, {});
    std::string bytes;
    // Messages that have arrived are taken before the connection is checked, so they are still
    // handled after the relay has closed.
    while (!_relay.Receive(bytes)) {
        if (!_relay.IsOpen()) return false;
        _relay.Exchange(-1);
    }
    const LocalMessage message = LocalMessage::FromBytes(bytes);
    if (message.Type == LocalMessage::Kind::Departure)
        ReceiveDeparture(message.Seat);
    else
        ReceiveEvent(message);
    return true;
}

void LocalMatchNetwork::Finish() {
    // The relay sends a finished peer nothing more and closes the sockets when its run ends, which
    // is what the loop waits for.
    Send(LocalMessage::Kind::Finish, {});
    while (_relay.IsOpen()) _relay.Exchange(-1);
}

void LocalMatchNetwork::Send(LocalMessage::Kind kind, std::string content) {
    _relay.Send(LocalMessage{kind, _seat, std::move(content)}.ToBytes());
}

void LocalMatchNetwork::ReceiveEvent(const LocalMessage& message) {
    Game* game = Game::Instance();
    const bool isToAuthority = message.Type == LocalMessage::Kind::EventToAuthority;
    if (isToAuthority && !game->IsAuthority()) return;
    std::string error;
    const NetworkGameEventPtr networkGameEvent = DecodeEvent(message.Content, game->Objects(), error);
    if (!networkGameEvent)
        Log::Error(LogTag::NetworkGame, "An event of {0} can't be read: {1}", message.Seat, error);
    else if (isToAuthority)
        game->NetworkGameEventManager()->OnRemoteEventToAuthority(networkGameEvent, message.Seat);
    else
        game->NetworkGameEventManager()->OnRemoteEvent(networkGameEvent, message.Seat);
}

void LocalMatchNetwork::ReceiveDeparture(PlayerId seat) {
    // The seat goes first, so ConnectedSeats no longer has it while the player's leaving is
    // handled.
    std::erase(_seats, seat);
    PlayerManager* players = Game::Instance()->PlayerManager();
    players->HandlePlayerLeft(players->GetPlayer(seat));
}

}  // namespace Veskaran::QuorvelEngine
