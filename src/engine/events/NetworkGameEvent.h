#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/core/Callback.h"
#include "common/core/TypeName.h"
#include "common/logging/Log.h"
#include "common/saving/ValueType.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/events/EventSender.h"

namespace Veskaran::QuorvelEngine {

using NetworkGameEventPtr = std::shared_ptr<NetworkGameEvent>;

// One kind of match event: its name, the types of its parameters and its handler. There is one object for
// each.
class EventClass {
public:
    // Hands the event's parameters to a callback of the kind's own signature.
    using Invoke = void (*)(const Common::RawCallback& callback, const NetworkGameEvent& event,
                            TransactionPtr transaction);

    EventClass(std::string_view name, bool isSync, EventSender sender, EventStage stage,
               std::vector<const Common::ValueType*> parameterTypes, Invoke invoke)
        : _name(name),
          _isSync(isSync),
          _sender(sender),
          _stage(stage),
          _parameterTypes(std::move(parameterTypes)),
          _invoke(invoke) {}
    EventClass(const EventClass&) = delete;
    EventClass& operator=(const EventClass&) = delete;

    const std::string& Name() const { return _name; }
    bool IsSync() const { return _isSync; }
    EventSender Sender() const { return _sender; }
    EventStage Stage() const { return _stage; }
    const std::vector<const Common::ValueType*>& ParameterTypes() const { return _parameterTypes; }

    // The newest handler counts. All handlers go when the match is cleared.
    void RegisterCallback(const Common::RawCallback& callback, bool takesTransaction);
    void DeregisterCallback() { _callback = {}; }
    bool HasCallback() const { return bool(_callback); }
    void Process(const NetworkGameEvent& event, const TransactionPtr& transaction) const;

    static void ResetCallbacks();

    // The kinds that may come from other peers, by name.
    static const EventClass* Find(std::string_view name);
    static std::vector<const EventClass*> All();
    static void Register(const EventClass& eventClass);

private:
    std::string _name;
    bool _isSync;
    EventSender _sender;
    EventStage _stage;
    std::vector<const Common::ValueType*> _parameterTypes;
    Invoke _invoke;
    Common::RawCallback _callback;
    bool _takesTransaction = false;
};

// One parameter of an event, of any type.
struct EventParameter {
    const Common::ValueType* Type;
    std::shared_ptr<void> Value;

    template <class T>
    static EventParameter Of(const T& value) {
        return {&Common::TypeOf<T>(), std::make_shared<T>(value)};
    }
};

// A change of the match that happens the same way on every peer.
class NetworkGameEvent {
public:
    NetworkGameEvent(const EventClass& eventClass, std::vector<EventParameter> parameters)
        : Params(std::move(parameters)), _class(&eventClass) {}

    // The one whose handler runs.
    static const NetworkGameEvent& Current();

    const EventClass& Class() const { return *_class; }

    int Id = 0;                     // the sender's number for it
    int SyncId = 0;                 // its number within its class; 0 for a peer event
    int SyncRandom = 0;             // in a match played alone, seeds the synchronised generator; 0 for none
    double LocalTimestamp = 0;      // seconds since the start, when it was sent or received here
    NetworkGameEventPtr SyncLocal;  // on a received copy, this peer's own copy of the same event
    PlayerId FromPlayer = PlayerId::Invalid;
    std::vector<EventParameter> Params;
    bool IsSyncParams = false;   // each peer goes by its own parameters
    bool IsSyncRecover = false;  // sent again by a new authority
    bool IsProcessing = false;

    bool IsComplete() const { return _isComplete; }
    // Completes the event and the local copies that it was matched with.
    void Complete();
    void ClearForReceipt();

    // Whether a peer's own copy is the event that the authority's copy stands for, and whether its parameters
    // agree.
    bool SyncCompare(const NetworkGameEvent& other) const;
    bool SyncCompareParams(const NetworkGameEvent& other) const;
    // Whether it is of the same kind and begins with the other's parameters.
    bool BeginsAs(const NetworkGameEvent& other) const;

    std::string ToString() const;
    std::string ToStringWithParams() const;

    // Log lines about the event, each with the step that writes it.
    template <class... T>
    void Warn(std::string_view step, std::string_view format, const T&... arguments) const {
        if (Log::IsLogTagEnabled(LogTag::NetworkGame) && MayWarn())
            Log::Warn(LogTag::NetworkGame, "{0}{1}", LogPrefix(step), Common::Format(format, arguments...));
    }
    template <class... T>
    void Error(std::string_view step, std::string_view format, const T&... arguments) const {
        if (Log::IsLogTagEnabled(LogTag::NetworkGame))
            Log::Error(LogTag::NetworkGame, "{0}{1}", LogPrefix(step), Common::Format(format, arguments...));
    }

private:
    // Any peer can give cause, and without end.
    static bool MayWarn();
    std::string LogPrefix(std::string_view step) const;

    const EventClass* _class;
    bool _isComplete = false;
};

// The operations that every kind of event shares, typed by its parameters.
template <class TEvent, class Signature>
class TypedGameEvent;

template <class TEvent, class... P>
class TypedGameEvent<TEvent, void(P...)> {
public:
    using Callback = Common::Callback<void(P..., TransactionPtr)>;

    static EventClass& Class() {
        static EventClass eventClass(Common::ShortNameOf<TEvent>(), TEvent::IsSync, TEvent::Sender,
                                     TEvent::Stage, {&Common::TypeOf<P>()...}, &Invoke);
        return eventClass;
    }

    // A handler takes the event's parameters, of which it may leave out the last. If its effect outlasts it,
    // it takes the transaction behind them, accepts that before it returns, and completes it when the effect
    // is done.
    template <class T, class Owner, class... Q>
    static void RegisterCallback(T* handler, void (Owner::*method)(Q...)) {
        Class().RegisterCallback(Callback(handler, method), sizeof...(Q) > sizeof...(P));
    }
    static void DeregisterCallback() { Class().DeregisterCallback(); }

protected:
    static NetworkGameEventPtr Create(const P&... parameters) {
        std::vector<EventParameter> values;  // filled one by one, since a list in braces would be copied
        values.reserve(sizeof...(P));
        (values.push_back(EventParameter::Of(parameters)), ...);
        return std::make_shared<NetworkGameEvent>(Class(), std::move(values));
    }

private:
    static void Invoke(const Common::RawCallback& callback, const NetworkGameEvent& event,
                       TransactionPtr transaction) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            static_cast<const Callback&>(callback)(*static_cast<const P*>(event.Params[I].Value.get())...,
                                                   std::move(transaction));
        }
        (std::index_sequence_for<P...>());
    }
};

// Pass events on to the manager of the current match. Those that send an event return it.
NetworkGameEventPtr SendGameEventPeer(NetworkGameEventPtr networkGameEvent);
NetworkGameEventPtr SendGameEventSync(NetworkGameEventPtr networkGameEvent);
NetworkGameEventPtr SendGameEventSyncExact(NetworkGameEventPtr networkGameEvent);
void ExpectGameEvent(NetworkGameEvent beginning,
                     std::function<bool(const NetworkGameEvent&)> condition = nullptr);
void RaiseGameEventAlike(const NetworkGameEventPtr& networkGameEvent);

// A request or a decision of one peer, processed by all in the order in which it reaches them.
template <class TEvent, EventSender By, EventStage In, class Signature>
class PeerNetworkGameEvent;

template <class TEvent, EventSender By, EventStage In, class... P>
class PeerNetworkGameEvent<TEvent, By, In, void(P...)> : public TypedGameEvent<TEvent, void(P...)> {
public:
    static constexpr bool IsSync = false;
    static constexpr EventSender Sender = By;
    static constexpr EventStage Stage = In;

    static NetworkGameEventPtr SendPeer(const P&... parameters) {
        return SendGameEventPeer(PeerNetworkGameEvent::Create(parameters...));
    }
    // Called on every peer where the rules come to an event that the authority raises when prompted. What it
    // begins with follows from the rules.
    template <class... Leading>
    static void Expect(const Leading&... parameters) {
        ExpectGameEvent({PeerNetworkGameEvent::Class(), {EventParameter::Of(parameters)...}});
    }
    // Called on every peer where the rules lead to the whole event: the authority raises it, and can raise no
    // other in its place.
    static void RaiseAlike(const P&... parameters) {
        RaiseGameEventAlike(PeerNetworkGameEvent::Create(parameters...));
    }
    // SendPeer for decisions that only the authority takes.
    static NetworkGameEventPtr SendAsAuthority(const P&... parameters) { return SendPeer(parameters...); }
};

// A consequence that every peer works out for itself; the authority's copy brings it, and its parameters.
template <class TEvent, EventStage In, class Signature>
class SyncNetworkGameEvent;

template <class TEvent, EventStage In, class... P>
class SyncNetworkGameEvent<TEvent, In, void(P...)> : public TypedGameEvent<TEvent, void(P...)> {
public:
    static constexpr bool IsSync = true;
    static constexpr EventSender Sender = EventSender::Authority;
    static constexpr EventStage Stage = In;

    static NetworkGameEventPtr Sync(const P&... parameters) {
        return SendGameEventSync(SyncNetworkGameEvent::Create(parameters...));
    }
    // Each peer goes by its own parameters, and warns of others; sent again by a new authority.
    static NetworkGameEventPtr SyncExact(const P&... parameters) {
        return SendGameEventSyncExact(SyncNetworkGameEvent::Create(parameters...));
    }
    static NetworkGameEventPtr SyncRecover(const P&... parameters) { return SyncExact(parameters...); }
    // Marks where all peers should agree on a state; it sends nothing.
    static void SyncAssert(const P&...) {}
};

}  // namespace Veskaran::QuorvelEngine
