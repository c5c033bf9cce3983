#include "net/matchmaking/Matchmaking.h"

#include "net/messages/NetworkSerializerCompact.h"
#include "net/messages/NetworkTransport.h"
#include "net/rooms/NetworkRoom.h"

namespace Veskaran::VantleCommon {

Matchmaking::Matchmaking() = default;
Matchmaking::~Matchmaking() = default;

NetworkPlayerPtr Matchmaking::Player() const { return _room ? _room->LocalPlayer() : nullptr; }
NetworkPlayerPtr Matchmaking::MasterPlayer() const { return _room ? _room->MasterPlayer() : nullptr; }
NetworkPlayerList Matchmaking::AllPlayers() const {
    return _room ? _room->AllPlayers() : NetworkPlayerList();
}
NetworkPlayerList Matchmaking::Players() const { return _room ? _room->Players() : NetworkPlayerList(); }
NetworkPlayerList Matchmaking::JoinedRelayPlayers() const {
    return _room ? _room->JoinedRelayPlayers() : NetworkPlayerList();
}
NetworkPlayerList Matchmaking::Peers() const { return _room ? _room->Peers() : NetworkPlayerList(); }
NetworkPlayerPtr Matchmaking::FindPlayerById(NetworkPlayerId id) const {
    return _room ? _room->FindPlayerById(id) : nullptr;
}

}  // namespace Veskaran::VantleCommon
