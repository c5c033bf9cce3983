#pragma once

#include <array>
#include <string>

#include "common/core/Enum.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// The phrases of the quick chat. Their values travel between peers.
ENUM(ChatMessage, int, Invalid, Laugh, BadLuck, Oops, Sorry, Greetings, Thanks, WellPlayed, Farewell, Mercy,
     Threaten, GoFor, Truce, Exclaim, ExclaimCurse, ExclaimOuch, ExclaimWow, ExclaimBoast)

// Finds the words of a phrase. Each hero has words of its own.
class ChatMessageCenter {
public:
    // Messages that are aimed at a player.
    static constexpr std::array PlayerChatMessages{ChatMessage::Threaten, ChatMessage::Truce,
                                                   ChatMessage::GoFor};

    // False for what only opens a page of phrases, and for any other number that a peer may send.
    static bool IsPhrase(ChatMessage message);
    static bool NeedsTarget(ChatMessage message);
    static std::string GetShortStringTableId(ChatMessage message);
    static std::string GetLongStringTableId(ChatMessage message, const QuorvelEngine::CreatureConfig& speaker,
                                            bool reflexive);
    // The target may be null.
    static std::string GetLongStringTableId(ChatMessage message, const QuorvelEngine::CreatureConfig& speaker,
                                            const QuorvelEngine::CreatureConfig* target);
};

}  // namespace Veskaran::QuorvelVantle
