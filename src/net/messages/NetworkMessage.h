#pragma once

#include <tuple>
#include <variant>
#include "common/core/TypeName.h"
#include "common/saving/ValueType.h"
#include "common/weak/WeakEvent.h"
#include "net/messages/NetworkMessageReceipt.h"

namespace Veskaran::VantleCommon {

class NetworkMessage;
class NetworkMessaging;
using NetworkMessagePtr = std::shared_ptr<NetworkMessage>;

// A parameter that is in its wire form already, its type's number included. It is a message's last.
struct EncodedValue {
    std::string Bytes;
};

// One kind of message. There is one object for each.
struct NetworkMessageClass {
    std::string_view FullName;
    std::string_view Name;
    NetworkMessagePtr (*Create)();
    bool IsOpen;  // it reaches everybody in the room, or doesn't count
};

// Something that peers say to each other.
class NetworkMessage : public std::enable_shared_from_this<NetworkMessage> {
public:
    using Parameter = std::variant<NetworkPlayerPtr*, NetworkMessagePtr*, EncodedValue*, Common::MemberValue>;

    virtual ~NetworkMessage() = default;

    NetworkMessageReceipt Receipt;

    // The channels of the primary back-end; null without one, and then nothing is sent.
    static NetworkMessaging* Direct();
    static NetworkMessaging* Relay();

    // Each Send gives the message a new receipt. The channel logs failures.
    void Send(NetworkMessaging* channel, MessageTarget targets);
    void Send(NetworkMessaging* channel, const NetworkPlayerPtr& target);
    void Send(MessageTarget targets) { Send(Direct(), targets); }
    void Send(const NetworkPlayerPtr& target) { Send(Direct(), target); }
    void SendToMaster(NetworkMessaging* channel = Direct()) { Send(channel, MessageTarget::ToMaster); }
    void SendToAll(NetworkMessaging* channel = Direct()) { Send(channel, MessageTarget::All); }
    void SendToOthers(NetworkMessaging* channel = Direct()) { Send(channel, MessageTarget::Others); }

    virtual const NetworkMessageClass& Class() const = 0;
    virtual std::vector<Parameter> Params() = 0;
    virtual void RaiseReceive() = 0;
    virtual bool IsTracing() const = 0;
    // Whether its text names its parameters.
    virtual bool IsTracingParameters() const = 0;
    std::string ToString() const;

protected:
    static Parameter ParameterOf(NetworkPlayerPtr& player) { return &player; }
    static Parameter ParameterOf(NetworkMessagePtr& message) { return &message; }
    static Parameter ParameterOf(EncodedValue& value) { return &value; }
    template <class T>
    static Parameter ParameterOf(T& value) {
        return Common::MemberValue(value);
    }
};

// A kind of message is one line inside its owner, and one entry in NetworkMessageList.cpp:
//
//     struct CountdownTick : NetworkMessageOf<CountdownTick, int> {};
//     CountdownTick::EventFrom.Register(_register, this, &CountdownState::OnTick);
//     CountdownTick::Create(5)->SendToAll();
//
// A parameter is a player, a message, or any value that can be saved. Players and messages may arrive as
// null.
template <class T, class... A>
class NetworkMessageOf : public NetworkMessage {
public:
    inline static Common::WeakEvent<T&> Receive;
    inline static Common::WeakEvent<const A&...> Event;
    inline static Common::WeakEvent<const NetworkPlayerPtr&, const A&...> EventFrom;
    inline static bool EnableTracing = true, EnableParameterTracing = false;
    static constexpr bool IsOpen = false;

    static std::shared_ptr<T> Create(A... arguments) {
        auto message = std::make_shared<T>();
        message->_arguments = {std::move(arguments)...};
        return message;
    }

    static const NetworkMessageClass& StaticClass() {
        static constexpr NetworkMessageClass messageClass{
            Common::FullNameOf<T>(), Common::ShortNameOf<T>(),
            []() -> NetworkMessagePtr { return std::make_shared<T>(); }, T::IsOpen};
        return messageClass;
    }
    const NetworkMessageClass& Class() const override { return StaticClass(); }
    bool IsTracing() const override { return EnableTracing; }
    bool IsTracingParameters() const override { return EnableParameterTracing; }
    std::vector<Parameter> Params() override {
        return std::apply([](A&... arguments) { return std::vector<Parameter>{ParameterOf(arguments)...}; },
                          _arguments);
    }
    void RaiseReceive() override {
        const NetworkPlayerPtr from = Receipt.From;
        Receive.Raise(static_cast<T&>(*this));
        std::apply(
            [&](const A&... arguments) {
                Event.Raise(arguments...);
                EventFrom.Raise(from, arguments...);
            },
            _arguments);
    }

private:
    std::tuple<A...> _arguments;
};

template <class T, class... A>
class OpenNetworkMessageOf : public NetworkMessageOf<T, A...> {
public:
    static constexpr bool IsOpen = true;
};

}  // namespace Veskaran::VantleCommon
