#pragma once

#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

#include "common/core/Callback.h"
#include "common/core/TypeName.h"
#include "common/logging/LogTag.h"

namespace Veskaran::Common {

// A message type: its name, its id and its subscribers. There is one object for each, from its first use on.
// A send calls the subscribers from the newest to the oldest; one that fails is logged and passed over.
class Message {
public:
    explicit Message(std::string fullName);
    Message(const Message&) = delete;
    Message& operator=(const Message&) = delete;

    int32_t TypeId() const { return _typeId; }
    const std::string& TypeName() const { return _typeName; }

    // A callback that is added twice is called twice.
    void AddDelegate(const RawCallback& callback) { _delegates.push_back(callback); }
    // Takes out the oldest equal callback. During a send it only empties the slot, which a later send takes
    // out.
    void RemoveDelegate(const RawCallback& callback);
    int GetNumDelegates() const { return int(_delegates.size()); }

    // The type with this id, or null. Only types that have been used are known.
    static Message* GetMessage(int32_t typeId);

protected:
    using Invoke = void (*)(const RawCallback& callback, void* payload);
    void SendToSubscribers(Invoke invoke, void* payload);

private:
    std::string _typeName;
    int32_t _typeId;
    int _sendRefCount = 0;
    std::vector<RawCallback> _delegates;
};

template <class TMessage, class Signature>
class IMessage;

// The operations of one message type. A message is declared inside its owner's struct Message:
//     struct MoveEnd : Common::IMessage<MoveEnd, void(Creature* creature, TransactionPtr transaction)> {};
template <class TMessage, class... P>
class IMessage<TMessage, void(P...)> {
public:
    using Callback = Common::Callback<void(P...)>;

    static Common::Message& Instance() { return TypedInstance(); }

    static void Add(const Callback& callback) { Instance().AddDelegate(callback); }
    static void Remove(const Callback& callback) { Instance().RemoveDelegate(callback); }

    // Every subscriber has run when this returns.
    static void Send(P... payload, [[maybe_unused]] LogTag logTag = LogTag::None) {
        TypedInstance().Send(payload...);
    }

private:
    struct Typed : Common::Message {
        using Common::Message::Message;

        void Send(P&... payload) {
            std::tuple<P&...> all(payload...);
            SendToSubscribers(
                [](const RawCallback& callback, void* arguments) {
                    std::apply(static_cast<const Callback&>(callback),
                               *static_cast<std::tuple<P&...>*>(arguments));
                },
                &all);
        }
    };

    static Typed& TypedInstance() {
        // Never destroyed: static objects drop their subscriptions when the program ends.
        static Typed& instance = *new Typed{std::string(FullNameOf<TMessage>())};
        return instance;
    }
};

}  // namespace Veskaran::Common
