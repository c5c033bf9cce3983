#include "net/messages/NetworkMessaging.h"

#include "common/logging/Log.h"
#include "net/matchmaking/Matchmaking.h"

namespace Veskaran::VantleCommon {

bool NetworkMessaging::SendMessage(const NetworkMessagePtr& message) {
    if (!message) return false;
    if (!message->Receipt.From) message->Receipt.From = Matchmaking().Player();
    if (!message->Receipt.From) {
        Log::Warn("Cannot send message from null local player: msg: {0}", message);
        return false;
    }
    if (Send(message)) return true;
    Log::Error("Failed to send message to targets: {0}, msg: {1}", message->Receipt.Targets, message);
    return false;
}

}  // namespace Veskaran::VantleCommon
