#pragma once

#include <any>
#include <utility>
#include <vector>

#include "common/messaging/Message.h"

namespace Veskaran::Common {

// A message with its payload, kept to be sent later:
//     const MessageData data = CreateMessageData<Creature::Message::MoveEnd>(creature, transaction);
class MessageData {
public:
    using Values = std::vector<std::any>;
    // Sends a message type with these values. Throws where they don't fit its payload.
    using Dispatcher = void (*)(const Values& parameters);

    MessageData(int32_t typeId, Values parameters);

    int32_t TypeId() const { return _typeId; }
    const Values& Parameters() const { return _parameters; }
    // Null for an id that no message type has.
    Message* MessageType() const;
    bool IsValid() const { return MessageType() != nullptr; }
    // Values that don't fit the payload are logged, and the failure goes on to the caller.
    void Dispatch() const;

    // Only a type that has one can be sent by its id.
    static void SetDispatcher(int32_t typeId, Dispatcher dispatcher);

private:
    int32_t _typeId;
    Values _parameters;
};

namespace Detail {

template <class TMessage, class... P>
struct MessagePacking {
    static MessageData Pack(P... payload) {
        const int32_t typeId = TMessage::Instance().TypeId();
        MessageData::SetDispatcher(
            typeId, [](const MessageData::Values& values) { Send(values, std::index_sequence_for<P...>()); });
        return {typeId, {std::any(payload)...}};
    }

    template <size_t... Index>
    static void Send([[maybe_unused]] const MessageData::Values& values, std::index_sequence<Index...>) {
        TMessage::Send(std::any_cast<std::decay_t<P>>(values.at(Index))..., LogTag::Network);
    }
};

template <class TMessage, class... P>
MessagePacking<TMessage, P...> PackingOf(const IMessage<TMessage, void(P...)>*);

}  // namespace Detail

// The payload is copied.
template <class TMessage, class... T>
MessageData CreateMessageData(T&&... payload) {
    using Packing = decltype(Detail::PackingOf(std::declval<TMessage*>()));
    return Packing::Pack(std::forward<T>(payload)...);
}

}  // namespace Veskaran::Common
