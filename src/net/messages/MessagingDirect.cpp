#include "net/messages/MessagingDirect.h"

#include "common/logging/Log.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/messages/NetworkTransport.h"
#include "net/relay/RelayMessages.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"

namespace Veskaran::VantleCommon {

void MessagingDirect::OnWake() {
    NetworkMessaging::OnWake();
    Matchmaking().Transport().ReceiveHandler = {this, &MessagingDirect::OnTransportReceive};
    Matchmaking().LeftRoom.Add(this, &MessagingDirect::Disconnect);
}

bool MessagingDirect::Send(const NetworkMessagePtr& message) {
    NetworkMessageReceipt& receipt = message->Receipt;
    if (receipt.DirectId == 0) receipt.DirectId = ++_directId;
    const bool isToPlayer = receipt.Targets == MessageTarget::Player;
    const bool isToAll = receipt.Targets == MessageTarget::All;
    const bool isLocalOnly =
        isToPlayer ? receipt.Target && receipt.Target->IsLocal()
                   : receipt.Targets == MessageTarget::ToMaster && Matchmaking().IsMasterClient();
    TraceMessage(isLocalOnly ? "Send Local" : isToPlayer ? "SendTo" : "Send", *message);
    if (isLocalOnly || isToAll) SendToSelf(message);
    if (isLocalOnly) return true;

    const std::string bytes = Matchmaking().Serializer().Serialize(*message);
    const MessageTarget targets = isToAll ? MessageTarget::Others : receipt.Targets;
    if (message->Class().IsOpen
            ? Matchmaking().Transport().SendOpenly(bytes)
            : Matchmaking().Transport().Send(receipt.From->Id(), targets, receipt.Target, bytes))
        return true;
    if (isToPlayer) Log::Error("Failed to send message to: {0}, msg: {1}", receipt.Target, message);
    return false;
}

void MessagingDirect::DeliverToSelf() {
    while (!_toSelfShortcut.empty()) {
        const NetworkMessagePtr message = std::move(_toSelfShortcut.front());
        _toSelfShortcut.pop_front();
        if (Matchmaking().IsInRoom() && Matchmaking().Player()) Raise("Receive Local", *message);
    }
}

void MessagingDirect::TraceMessage(std::string_view action, const NetworkMessage& message) {
    if (EnableTrace && message.IsTracing()) Log::Trace(LogTag::Matchmaking, "{0} {1}", action, message);
}

void MessagingDirect::Raise(std::string_view action, NetworkMessage& message) {
    TraceMessage(action, message);
    message.RaiseReceive();
}

void MessagingDirect::OnTransportReceive(const NetworkPlayerPtr& fromPlayer, std::string_view data,
                                         bool isOpen) {
    // An old relay host must have heard its own hand-over before its successor's first message.
    DeliverToSelf();
    if (!fromPlayer || !fromPlayer->IsConnected() || !Matchmaking().IsInRoom()) return;
    std::string error;
    const NetworkMessagePtr message =
        Matchmaking().Serializer().Deserialize(data, Matchmaking().Room(), error);
    if (message && IsHeard(fromPlayer, *message, isOpen)) return Raise("Receive", *message);
    if (!_complaints.Spend(fromPlayer->Id())) return;
    if (message)
        Log::Warn("{0} may not say this, or not so: {1}", fromPlayer, message);
    else
        Log::Warn("A message from {0} can't be read: {1}", fromPlayer, error);
}

// Nobody may speak in another's name, tell only some what all must hear, or talk too often.
bool MessagingDirect::IsHeard(const NetworkPlayerPtr& fromPlayer, const NetworkMessage& message,
                              bool isOpen) {
    if (message.Receipt.From != fromPlayer) return false;
    const NetworkMessageClass& kind = message.Class();
    const bool isOfRelay = kind.IsOpen && kind.FullName.starts_with(Common::FullNameOf<RelayMessages>());
    if (Matchmaking().Room()->IsClientServer()) return !isOfRelay;  // its server passes on all that is said
    if (kind.IsOpen && !isOpen) return false;
    // The relay has limits of its own.
    if (isOfRelay || !LimitSpeakers) return true;
    if (!kind.IsOpen) return _allowance.Spend(fromPlayer->Id());
    // Each peer counts by a clock of its own, so some would leave out what others still hear.
    if (!_openAllowance.Spend(fromPlayer->Id()))
        Matchmaking().PutOut(fromPlayer, NetworkErrorCode::PeerKicked);
    return true;
}

}  // namespace Veskaran::VantleCommon
