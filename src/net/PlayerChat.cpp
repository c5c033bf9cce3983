#include "net/PlayerChat.h"

#include "engine/core/BaseGame.h"
#include "net/RoomMatchNetwork.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void PlayerChat::OnWake() { NetworkMessages::PlayerChatMessage::EventFrom.Add(this, &PlayerChat::Receive); }

void PlayerChat::Receive(const NetworkPlayerPtr& peer, PlayerId senderId, ChatMessage message,
                         PlayerId targetId) {
    if (_allowance.Spend(peer->Id())) OnPlayerChatMessage(SeatOf(peer), senderId, message, targetId);
}

void PlayerChat::SendMessageToAll(ChatMessage message, PlayerId targetId) {
    const PlayerId seat = BaseGame::Instance()->LocalPlayerId();
    if (IsNetworkMatch())
        NetworkMessages::PlayerChatMessage::Create(seat, message, targetId)->SendToAll();
    else
        OnPlayerChatMessage(seat, seat, message, targetId);
    Events::ChatMessageSent.Raise(message, targetId);
}

void PlayerChat::OnPlayerChatMessage(PlayerId seatOfPeer, PlayerId senderId, ChatMessage message,
                                     PlayerId targetId) {
    const BaseGame* game = BaseGame::Instance();
    if (!game || senderId != seatOfPeer || !game->GetPlayer(senderId)) return;
    if (!ChatMessageCenter::IsPhrase(message)) return;
    if (ChatMessageCenter::NeedsTarget(message) ? !game->GetPlayer(targetId) : targetId != PlayerId::Invalid)
        return;
    Message::ChatMessageReceived::Send(senderId, message, targetId);
}

}  // namespace Veskaran::QuorvelVantle
