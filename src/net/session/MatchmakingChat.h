#pragma once

#include <string>
#include <vector>

#include "common/messaging/Message.h"
#include "net/ChatMessage.h"
#include "net/messages/NetworkMessage.h"
#include "net/messages/SpeakingAllowance.h"
#include "net/session/MultiplayerService.h"

namespace Veskaran::QuorvelVantle {

struct MatchmakingChatItem {
    std::string Sender;  // empty for what the room itself tells
    std::string Message;
};

// The lines of those who wait in a room: fixed phrases, and who has come and gone.
class MatchmakingChat : public MultiplayerService {
public:
    struct Message {
        struct MatchmakingMessageSent
            : Common::IMessage<MatchmakingMessageSent, void(const std::string& sender, ChatMessage message)> {
        };
    };
    struct NetworkMessages {
        struct MatchmakingChatMessage
            : VantleCommon::NetworkMessageOf<MatchmakingChatMessage, std::string, ChatMessage> {};
    };

    // Sender, message.
    Common::WeakEvent<const std::string&, const std::string&> OnMatchmakingChatUpdated;

    // Oldest first.
    const std::vector<MatchmakingChatItem>& MatchmakingChatBacklog() const { return _backlog; }
    void RPCMatchmakingChatMessage(ChatMessage message) const;
    void AddLocalMessage(const std::string& sender, const std::string& message);
    // Says that somebody else is called otherwise from now on.
    void TellNewName(const VantleCommon::NetworkPlayerPtr& player, const std::string& formerName);
    // Takes back what the room itself has told. False if that isn't there any more.
    bool TakeBack(const std::string& message);
    void Clear() { _backlog.clear(); }

protected:
    void OnWake() override;

private:
    void OnJoinedRoom();
    void OnChatMessage(const NetworkPlayerPtr& sender, const std::string& name, ChatMessage message);

    std::vector<MatchmakingChatItem> _backlog;
    VantleCommon::SpeakingAllowance _allowance{1, 5};
};

}  // namespace Veskaran::QuorvelVantle
