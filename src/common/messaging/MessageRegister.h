#pragma once

#include <vector>

#include "common/messaging/Message.h"

namespace Veskaran::Common {

// A subscriber's record of its own subscriptions, so that it can drop them one by one or all at once.
// Whatever is left when the register ends is dropped with it.
class MessageRegister {
public:
    MessageRegister() = default;
    ~MessageRegister() { Clear(); }
    MessageRegister(const MessageRegister&) = delete;
    MessageRegister& operator=(const MessageRegister&) = delete;

    template <class TMessage, class T, class Method>
    void Add(T* subscriber, Method method) {
        AddDelegate(TMessage::Instance(), typename TMessage::Callback(subscriber, method));
    }
    template <class TMessage, class T, class Method>
    void Remove(T* subscriber, Method method) {
        RemoveDelegate(TMessage::Instance(), typename TMessage::Callback(subscriber, method));
    }
    void Clear();

    // A duplicate is reported, and then called twice all the same.
    void AddDelegate(Message& message, const RawCallback& callback);
    void RemoveDelegate(Message& message, const RawCallback& callback);

private:
    struct Receiver {
        Message* Type;
        RawCallback Callback;
        bool operator==(const Receiver&) const = default;
    };

    std::vector<Receiver> _receivers;
};

}  // namespace Veskaran::Common
