/*
 * Lets an act keep listeners for messages with different payloads in one table and switch each on
 * and off. The base class holds the subscription, while the template below it knows the message
 * and passes its payload to a callback. Remove keeps the callback, so the listener can be
 * registered again.
 */
#pragma once

#include <functional>

#include "common/messaging/MessageRegister.h"

namespace Veskaran::QuorvelVantle {

// A listener that an act switches on and off.
class IPrologueMessageState {
public:
    virtual ~IPrologueMessageState() = default;

    bool Registered() const { return _registered; }
    void Register() {
        // A repeated Register does nothing, so the same listener is not subscribed twice.
        if (!std::exchange(_registered, true)) Subscribe(_messageRegister);
    }
    void Remove() {
        _registered = false;
        _messageRegister.Clear();
    }

protected:
    virtual void Subscribe(Common::MessageRegister& messageRegister) = 0;

private:
    Common::MessageRegister _messageRegister;
    bool _registered = false;
};

template <class TMessage, class Callback = typename TMessage::Callback>
class PrologueMessageState;

// Takes the payload from the message's own Callback type: void(Tile*, int) makes Handle accept a
// Tile* and an int.
template <class TMessage, class... Payload>
class PrologueMessageState<TMessage, Common::Callback<void(Payload...)>> : public IPrologueMessageState {
public:
    explicit PrologueMessageState(std::function<void(Payload...)> callback)
        : _callback(std::move(callback)) {}

private:
    void Subscribe(Common::MessageRegister& on) override {
        on.Add<TMessage>(this, &PrologueMessageState::Handle);
    }
    void Handle(Payload... payload) { _callback(payload...); }

    std::function<void(Payload...)> _callback;
};

}  // namespace Veskaran::QuorvelVantle
