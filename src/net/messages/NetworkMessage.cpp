#include "net/messages/NetworkMessage.h"

#include "common/text/Format.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/messages/MessagingDirect.h"

namespace Veskaran::VantleCommon {

NetworkMessaging* NetworkMessage::Direct() {
    const Matchmaking* matchmaking = NetworkManager::Primary();
    return matchmaking ? matchmaking->MessagingDirect() : nullptr;
}

NetworkMessaging* NetworkMessage::Relay() {
    const Matchmaking* matchmaking = NetworkManager::Primary();
    return matchmaking ? matchmaking->MessagingRelay() : nullptr;
}

void NetworkMessage::Send(NetworkMessaging* channel, MessageTarget targets) {
    Receipt = {.Targets = targets};
    if (channel) channel->SendMessage(shared_from_this());
}

void NetworkMessage::Send(NetworkMessaging* channel, const NetworkPlayerPtr& target) {
    Receipt = {.Targets = MessageTarget::Player, .Target = target};
    if (channel) channel->SendMessage(shared_from_this());
}

std::string NetworkMessage::ToString() const { return Common::Format("{0}, {1}", Receipt, Class().Name); }

}  // namespace Veskaran::VantleCommon
