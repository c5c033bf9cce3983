#include "net/PlayerChat.h"

#include "engine/core/Game.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void PlayerChat::SendMessageToAll(ChatMessage message, PlayerId targetId) {
    const PlayerId seat = Game::Instance()->LocalPlayerId();
    OnPlayerChatMessage(seat, seat, message, targetId);
    Events::ChatMessageSent.Raise(message, targetId);
}

void PlayerChat::OnPlayerChatMessage(PlayerId seatOfPeer, PlayerId senderId, ChatMessage message,
                                     PlayerId targetId) {
    const Game* game = Game::Instance();
    if (!game || senderId != seatOfPeer || !game->GetPlayer(senderId)) return;
    if (message <= ChatMessage::Invalid || message > ChatMessage::ExclaimBoast ||
        message == ChatMessage::Exclaim)
        return;
    if (ChatMessageCenter::NeedsTarget(message) ? !game->GetPlayer(targetId) : targetId != PlayerId::Invalid)
        return;
    Message::ChatMessageReceived::Send(senderId, message, targetId);
}

}  // namespace Veskaran::QuorvelVantle
