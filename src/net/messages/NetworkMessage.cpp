#include "net/messages/NetworkMessage.h"

#include "common/saving/ValueText.h"
#include "common/text/Format.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/messages/MessagingDirect.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

namespace {

template <class T>
std::string ParameterText(std::shared_ptr<T>* object) {
    return *object ? (*object)->ToString() : "";
}
std::string ParameterText(const EncodedValue* value) {
    return Common::Format("{0} bytes", value->Bytes.size());
}
std::string ParameterText(Common::MemberValue value) { return Common::ValueText(*value.Type, value.Address); }

}  // namespace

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

std::string NetworkMessage::ToString() const {
    const std::string text = Common::Format("{0}, {1}", Receipt, Class().Name);
    if (!IsTracingParameters()) return text;
    std::string parameters;
    for (const Parameter& parameter : const_cast<NetworkMessage*>(this)->Params())
        parameters += std::visit([](const auto& value) { return ParameterText(value); }, parameter) + ",";
    return Common::Format("{0}, ({1})", text, parameters);
}

}  // namespace Veskaran::VantleCommon
