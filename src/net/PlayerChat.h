#pragma once

#include "common/messaging/MessageRegister.h"
#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"
#include "net/ChatMessage.h"
#include "net/messages/NetworkMessage.h"
#include "net/messages/SpeakingAllowance.h"
#include "net/session/MultiplayerService.h"

namespace Veskaran::QuorvelVantle {

// Carries the quick chat of a match.
class PlayerChat : public MultiplayerService {
public:
    struct Message {
        // Sender and target, unless that is Invalid, have seats in the match.
        struct ChatMessageReceived
            : Common::IMessage<ChatMessageReceived, void(QuorvelEngine::PlayerId sender, ChatMessage message,
                                                         QuorvelEngine::PlayerId target)> {};
    };
    struct NetworkMessages {
        // Sender, phrase, target.
        struct PlayerChatMessage : VantleCommon::NetworkMessageOf<PlayerChatMessage, QuorvelEngine::PlayerId,
                                                                  ChatMessage, QuorvelEngine::PlayerId> {};
    };
    struct Events {
        inline static Common::WeakEvent<ChatMessage, QuorvelEngine::PlayerId> ChatMessageSent;
    };

    static void SendMessageToAll(ChatMessage message, QuorvelEngine::PlayerId targetId);
    // Drops what a peer says in another's name, and what is no phrase or aimed at no seat.
    static void OnPlayerChatMessage(QuorvelEngine::PlayerId seatOfPeer, QuorvelEngine::PlayerId senderId,
                                    ChatMessage message, QuorvelEngine::PlayerId targetId);

protected:
    void OnWake() override;

private:
    void Receive(const NetworkPlayerPtr& peer, QuorvelEngine::PlayerId senderId, ChatMessage message,
                 QuorvelEngine::PlayerId targetId);

    VantleCommon::SpeakingAllowance _allowance{1, 5};
};

}  // namespace Veskaran::QuorvelVantle
